/*
 * Creates posts in one shared sample chat and compares the users in `chat.db.mentions` with the
 * expected ones. The settings, the status and the group are written into the database before the
 * first post, and both tests depend on them.
 */
import {expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {setStatus} from '../users/statuses';
import {createPost} from './posts';

const chat = smallChat({siteUrl: ''});
const {user, channel} = byName(chat);

// Keys are trimmed and compared after `foldCase`, so " C++ " matches the chunk "C++". "会議" is also
// searched inside words, because its script has no spaces.
Object.assign(user('ada').notify_props ?? {}, {
    mention_keys: 'ada,@ada, C++ ,release,会議,हिन्दी,İzmir',
    comments: 'any',
});
Object.assign(user('gil').notify_props ?? {}, {mention_keys: '', first_name: 'true', channel: 'false'});
setStatus(chat, user('ada').id, 'online');
chat.db.groups.set('g', {id: 'g', name: 'crew', display_name: 'Crew', allow_reference: true, delete_at: 0});
chat.db.groupMembers.set('g', new Set([user('gil').id, user('cleo').id]));

const root = createPost(chat, user('ada'), {channel_id: channel('planning').id, message: 'Any news?'});

test.each([
    ['ben', 'Good morning', []],
    ['ben', 'Hello @ada, and @Gil.', ['ada', 'gil']],
    ['ben', "Was it @ada's?", ['ada']],
    ['ben', '@adam and `@ada` and\n```\n@gil\n```', []],
    ['ben', 'The new C++ release', ['ada']],
    ['ben', '明日の会議です', ['ada']],
    ['ben', 'Ask Adaさん', ['ada']],
    ['ben', 'हिन्दी, please', ['ada']],
    ['ben', "İZMİR'de", ['ada']],
    ['ben', 'Gil knows', ['gil']],
    ['ben', 'gil knows', []],
    ['ben', '@channel lunch!', ['ada']],
    ['ada', '@here lunch!', []],
    ['ben', 'Where is the @crew?', ['gil']],
    ['ada', 'I mean @ada', []],
])('%s: "%s" mentions %j', (author, message, expected) => {
    const post = createPost(chat, user(author), {channel_id: channel('planning').id, message});
    const mentioned = [...(chat.db.mentions.get(post.id) ?? [])].map(id => chat.db.users.get(id)?.username);
    expect(mentioned).toEqual(expected);
});

test('replies notify users who have chosen that, and direct messages always notify', () => {
    const mentionsAda = (channelName: string, root_id = '') => {
        const {id: channel_id} = channel(channelName);
        const post = createPost(chat, user('ben'), {channel_id, root_id, message: 'Yes'});
        // Gives undefined when the post has no entry, so `toBe(false)` below also requires an
        // entry for a post without mentions.
        return chat.db.mentions.get(post.id)?.has(user('ada').id);
    };
    expect(mentionsAda('planning')).toBe(false);
    expect(mentionsAda('planning', root.id)).toBe(true);
    expect(mentionsAda([user('ada').id, user('ben').id].sort().join('__'))).toBe(true);
});
