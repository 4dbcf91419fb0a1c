/*
 * Sends posts through `createPost` and checks what is stored in the channel or what `presentPost`
 * makes of it for clients. It covers repeated sending, files, automatic replies, the time that a
 * hostile text takes, and metadata. All tests share one chat, so posts from earlier tests stay in
 * its channels.
 */
import {describe, expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {createDirectChannel} from '../channels/conversations';
import {addFile} from '../files';
import {updateAccount} from '../users/users';
import {presentPost} from './post_view';
import {createPost} from './posts';

const chat = smallChat({siteUrl: ''});
const {user, channel} = byName(chat);
const planning = channel('planning');
const [ada, ben] = [user('ada'), user('ben')];

test('a message that a device sends twice becomes one post', () => {
    const draft = {channel_id: planning.id, message: 'Hello?', pending_post_id: `${ada.id}:1`};
    const post = createPost(chat, ada, draft);
    expect(createPost(chat, ada, draft)).toBe(post);
    // The same pending id from another author has to give a separate post.
    expect(createPost(chat, ben, draft)).not.toBe(post);
});

test("a post takes only its author's own unused files from the same channel", () => {
    const file = addFile(chat, ada, planning, {name: 'plan.txt', content: new Uint8Array(3)});
    const attach = (author: typeof ada, channelName: string) =>
        createPost(chat, author, {channel_id: channel(channelName).id, message: '', file_ids: [file.id]});
    // The two refused attempts come first, because the successful one uses up the file. They also
    // show that a refused post leaves the file unused.
    expect(() => attach(ben, 'planning')).toThrow('file_ids');
    expect(() => attach(ada, 'budget')).toThrow('file_ids');
    expect(presentPost(chat, attach(ada, 'planning')).metadata?.files).toMatchObject([{id: file.id, name: 'plan.txt'}]);
    expect(() => attach(ada, 'planning')).toThrow('file_ids');
});

test('a direct message to a user who is away gets one automatic reply', () => {
    // Both users get an automatic reply, so that ben's reply could set off one from ada. The last
    // two posts in the direct channel show that it doesn't.
    const away = {auto_responder_active: 'true', auto_responder_message: 'Back on Monday.'};
    for (const person of [ada, ben]) {
        updateAccount(chat, person, {notify_props: {...person.notify_props, ...away}});
    }
    const direct = createDirectChannel(chat, ada, ben);
    createPost(chat, ada, {channel_id: direct.id, message: 'Are you there?'});
    createPost(chat, ada, {channel_id: planning.id, message: 'Is @ben there?'});
    expect(chat.db.channelPosts.get(direct.id)?.slice(-2)).toMatchObject([
        {user_id: ada.id, message: 'Are you there?'},
        {user_id: ben.id, message: 'Back on Monday.', type: 'system_auto_responder'},
    ]);
    // A mention in an ordinary channel sets off no automatic reply, so the message itself is still
    // the newest post.
    expect(chat.db.channelPosts.get(planning.id)?.at(-1)).toMatchObject({message: 'Is @ben there?'});
});

test('a long message with unclosed pictures does not block the server', () => {
    const before = performance.now();
    // These are 8000 characters with 1600 beginnings of a picture and no closing parenthesis. Each
    // attempt to match a picture stops at the next "(", so it reads only a few characters. A
    // pattern that could read on to the end from every beginning would take far longer as the text
    // grows.
    createPost(chat, ada, {channel_id: planning.id, message: '![](a'.repeat(1600)});
    expect(performance.now() - before).toBeLessThan(5000);
});

describe('adds metadata for', () => {
    // The URL of the cover is nested in a list, so it gets into `images` only because the texts of
    // an embed are collected at any depth.
    const page = {title: 'A page', images: [{secure_url: 'https://example.org/cover.png'}]};
    chat.db.pages.set('https://example.org/page', page);
    for (const name of ['cover', 'photo']) {
        chat.db.images.set(`https://example.org/${name}.png`, {width: 4, height: 3});
    }

    // The full stop after the first link is not part of it. In the third row, the picture is
    // removed before the first link is searched for, so the page becomes the embed. Its cover
    // comes second, because pictures in the message are collected before those in the embed. Links
    // in code give no embed at all.
    test.each([
        ['See https://example.org/page.', 'opengraph', ['cover']],
        ['[Look](https://example.org/photo.png)', 'image', ['photo']],
        ['![](https://example.org/photo.png "Photo") at https://example.org/page', 'opengraph', ['photo', 'cover']],
        ['https://example.org/other', 'link', []],
        ['`https://example.org/page`', undefined, []],
    ])('%s', (message, type, pictures) => {
        const {metadata} = presentPost(chat, createPost(chat, ada, {channel_id: planning.id, message}));
        expect(metadata?.embeds?.[0]?.type).toBe(type);
        expect(Object.keys(metadata?.images ?? {})).toEqual(pictures.map(name => `https://example.org/${name}.png`));
    });

    test('attachments instead of links', () => {
        // Attachments are checked before links, so the known page in the message gives no embed.
        // The picture is found by its URL, whatever the name of the field that holds it.
        const attachments = [{image_url: 'https://example.org/photo.png'}];
        const draft = {channel_id: planning.id, message: 'https://example.org/page', props: {attachments}};
        const {metadata} = presentPost(chat, createPost(chat, ada, draft));
        expect(metadata).toMatchObject({
            embeds: [{type: 'message_attachment'}],
            images: {'https://example.org/photo.png': {width: 4, height: 3}},
        });
    });
});
