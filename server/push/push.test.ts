import {once} from 'node:events';
import {expect, onTestFinished, test} from 'vitest';
import {WebPushError} from 'web-push';
import {WebSocket} from 'ws';
import {byName} from '../chat/by_name';
import {viewChannel} from '../chat/rules/channels/reading';
import {createPost} from '../chat/rules/posts/posts';
import {readThread} from '../chat/rules/threads/threads';
import {createSession} from '../chat/rules/users/sessions';
import {setStatus} from '../chat/rules/users/statuses';
import {startChatServer} from '../chat/server';
import {smallChat} from '../sample/small';
import {type Occasion, wantsPush} from './wants_push';

const usual: Occasion = {user: {}, channel: {}, status: 'offline', isMentioned: true, isInFollowedThread: false};

test.each<[Partial<Occasion>, boolean]>([
    [{}, true],
    [{isMentioned: false}, false],
    [{isMentioned: false, user: {push: 'all'}}, true],
    [{isMentioned: false, user: {push: 'none'}, channel: {push: 'all'}}, true],
    [{channel: {push: 'none'}}, false],
    [{channel: {push: 'default'}, user: {push: 'none'}}, false],
    [{channel: {mark_unread: 'mention'}}, false],
    [{status: 'online'}, false],
    [{status: 'online', user: {push_status: 'online'}}, true],
    [{status: 'away', user: {push_status: 'offline'}}, false],
    [{status: 'dnd', user: {push_status: 'online'}}, false],
    [{isMentioned: false, isInFollowedThread: true}, true],
    [{isMentioned: false, isInFollowedThread: true, user: {push_threads: 'mention'}}, false],
])('wantsPush with %j is %s', (differences, expected) => {
    expect(wantsPush({...usual, ...differences})).toBe(expected);
});

const register = (endpoint: string) =>
    `android_rn:${Buffer.from(JSON.stringify({endpoint, keys: {p256dh: 'p', auth: 'a'}})).toString('base64url')}`;

test('notifies a device of a mention and of reading it, until the subscription has expired', () => {
    const chat = smallChat({siteUrl: 'http://localhost'});
    const {user, channel} = byName(chat);
    const endpointOfAda = 'https://push.example.org/1';
    const session = createSession(chat, user('ada'), register(endpointOfAda));
    createSession(chat, user('ada'), register('https://push.example.org/expired')).expires_at = 0;
    setStatus(chat, user('ada').id, 'offline');
    const sent: unknown[] = [];
    chat.push.deliver = async ({endpoint}, text) => sent.push([endpoint, JSON.parse(text)]);

    const planning = channel('planning');
    const post = createPost(chat, user('ben'), {channel_id: planning.id, message: '@ada are you there?'});
    createPost(chat, user('ben'), {channel_id: planning.id, message: 'Never mind.'});
    viewChannel(chat, user('ada'), planning);
    viewChannel(chat, user('ada'), planning);
    expect(sent).toMatchObject([
        [endpointOfAda, {type: 'message', post_id: post.id, message: 'ben: @ada are you there?'}],
        [endpointOfAda, {type: 'clear', channel_id: planning.id}],
    ]);

    createPost(chat, user('ben'), {channel_id: planning.id, message: `@ada ${'€'.repeat(5000)}`});
    expect(sent).toHaveLength(3);
    expect(Buffer.byteLength(JSON.stringify(sent[2]))).toBeLessThan(4000);

    chat.push.deliver = () => Promise.reject(new WebPushError('Gone', 410, {}, '', endpointOfAda));
    createPost(chat, user('ben'), {channel_id: planning.id, message: '@ada?'});
    return expect.poll(() => session.device_id).toBe('');
});

test('tells the creator of a webhook what its alert says, if a card in it has one of their keywords', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    const ada = user('ada');
    createSession(chat, ada, register('https://push.example.org/1'));
    setStatus(chat, ada.id, 'offline');
    ada.notify_props = {mention_keys: 'disk'};
    const sent: unknown[] = [];
    chat.push.deliver = async (_subscription, text) => sent.push(JSON.parse(text));
    const alert = (text: string) =>
        createPost(chat, ada, {
            channel_id: channel('planning').id,
            message: '',
            props: {from_webhook: 'true', override_username: 'Monitor', attachments: [{title: 'db-7', text}]},
        });

    alert('The disk is full.');
    alert('All is well.');
    expect(sent).toEqual([expect.objectContaining({message: 'Monitor: db-7'})]);
});

test('notifies the author of a thread of its first reply, until the thread is read on another device', () => {
    const chat = smallChat({siteUrl: ''});
    chat.db.config.CollapsedThreads = 'always_on';
    const {user, channel} = byName(chat);
    const {id: channel_id, team_id} = channel('planning');
    const notFollowed = createPost(chat, user('gil'), {channel_id, message: 'Who has the keys?'});
    user('ada').notify_props = {push: 'all'};
    createSession(chat, user('ada'), register('https://push.example.org/1'));
    setStatus(chat, user('ada').id, 'offline');
    const sent: unknown[] = [];
    chat.push.deliver = async (_subscription, text) => sent.push(JSON.parse(text));

    createPost(chat, user('ben'), {channel_id, message: 'Cleo.', root_id: notFollowed.id});
    const root = createPost(chat, user('ada'), {channel_id, message: 'Who brings the cake?'});
    createPost(chat, user('ben'), {channel_id, message: 'Me.', root_id: root.id});
    viewChannel(chat, user('ada'), channel('planning'));
    readThread(chat, user('ada'), team_id, root, chat.now());
    expect(sent).toEqual([
        expect.objectContaining({type: 'message', root_id: root.id}),
        {type: 'clear', channel_id, root_id: root.id},
    ]);
});

test('a device that must show every push gets none that the app would hide', async () => {
    const {chat, url, close} = await startChatServer();
    onTestFinished(close);
    const {user, channel} = byName(chat);
    const {token} = createSession(chat, user('ada'), register('https://web.push.apple.com/1'));
    user('ada').notify_props = {push: 'all', push_status: 'online'};
    const sent: string[] = [];
    chat.push.deliver = async (_subscription, text) => sent.push(JSON.parse(text).type);
    const write = () => createPost(chat, user('ben'), {channel_id: channel('planning').id, message: 'Hello.'});

    write();
    viewChannel(chat, user('ada'), channel('planning'));
    const socket = new WebSocket(`${url.replace('http', 'ws')}/api/v4/websocket`, {
        headers: {authorization: `Bearer ${token}`},
    });
    await once(socket, 'message');
    write();
    socket.close();
    await once(socket, 'close');
    expect(sent).toEqual(['message']);
});
