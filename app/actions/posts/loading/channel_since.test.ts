/*
 * Checks from which time on changes in a channel are asked for, given its posts, its last fetch
 * and the last connection. A fetch counts only if it came before the connection, and the newest
 * post limits it: 6 stays 6, but 10 becomes 7.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {channel, run, signedIn} from '../../../../test/support/channels';
import {getChannelSinceValue} from './channel_since';

const post = (id: string, create_at: number, fields: Partial<PostRecord> = {}) =>
    ({id, create_at, update_at: create_at, channel_id: 'c', user_id: 'ben', type: '', ...fields}) as PostRecord;

it.each([
    ['the last fetch before the connection', 6, 20, 6],
    ['the newest post if the last fetch seems to be later', 10, 20, 7],
    ['the newest post after a fetch at the moment of connecting', 20, 20, 7],
    ['the newest post after a fetch while connected', 30, 20, 7],
    ['the newest post without a fetch', undefined, 20, 7],
])('loads changes since %s', (_name, fetchedAt, lastConnectAt, expected) => {
    // Only the posts at 7 and 5 count. The user's own at 9, the pending one at 99 and the local
    // one at 98 are newer, yet must not move the start forward.
    const posts = [
        post('a', 7),
        post('b', 5),
        post('mine', 9, {user_id: 'me'}),
        post('me:99', 99, {pending_post_id: 'me:99'}),
        post('local', 98, {type: 'system_ephemeral'}),
    ];
    const state = run(
        signedIn([channel('c')], []),
        {type: 'RECEIVED_POSTS', data: {posts}},
        {type: 'WEBSOCKET_SUCCESS', timestamp: lastConnectAt},
        ...(fetchedAt ? [{type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME' as const, channelId: 'c', time: fetchedAt}] : []),
    );
    expect(getChannelSinceValue(state, 'c', ['me:99', 'local', 'mine', 'a', 'unknown', 'b'])).toBe(expected);
    // With neither a fetch nor posts, the start is 0.
    expect(getChannelSinceValue(state, 'never seen', [])).toBe(0);
});
