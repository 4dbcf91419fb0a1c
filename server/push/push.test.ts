import {expect, test} from 'vitest';
import {WebPushError} from 'web-push';
import {byName} from '../chat/by_name';
import {viewChannel} from '../chat/rules/channels/reading';
import {createPost} from '../chat/rules/posts/posts';
import {createSession} from '../chat/rules/users/sessions';
import {setStatus} from '../chat/rules/users/statuses';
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

test('notifies a device of a mention and of reading it, until the subscription has expired', () => {
    const chat = smallChat({siteUrl: 'http://localhost'});
    const {user, channel} = byName(chat);
    const subscription = {endpoint: 'https://push.example.org/1', keys: {p256dh: 'p', auth: 'a'}};
    const device = `android_rn:${Buffer.from(JSON.stringify(subscription)).toString('base64url')}`;
    const session = createSession(chat, user('ada'), device);
    setStatus(chat, user('ada').id, 'offline');
    const sent: unknown[] = [];
    chat.push.deliver = async ({endpoint}, text) => sent.push([endpoint, JSON.parse(text)]);

    const planning = channel('planning');
    const post = createPost(chat, user('ben'), {channel_id: planning.id, message: '@ada are you there?'});
    createPost(chat, user('ben'), {channel_id: planning.id, message: 'Never mind.'});
    viewChannel(chat, user('ada'), planning);
    viewChannel(chat, user('ada'), planning);
    expect(sent).toMatchObject([
        [subscription.endpoint, {type: 'message', post_id: post.id, message: 'ben: @ada are you there?'}],
        [subscription.endpoint, {type: 'clear', channel_id: planning.id}],
    ]);

    createPost(chat, user('ben'), {channel_id: planning.id, message: `@ada ${'€'.repeat(5000)}`});
    expect(sent).toHaveLength(3);
    expect(Buffer.byteLength(JSON.stringify(sent[2]))).toBeLessThan(4000);

    chat.push.deliver = () => Promise.reject(new WebPushError('Gone', 410, {}, '', subscription.endpoint));
    createPost(chat, user('ben'), {channel_id: planning.id, message: '@ada?'});
    return expect.poll(() => session.device_id).toBe('');
});
