/*
 * Runs channel actions against a store state built from test helpers, and compares the unread
 * totals of a team that is not the current one after each reading.
 */
import {expect, test} from 'vitest';
import {getTeamUnread} from '@/store/selectors/teams';
import {channel, member, run, signedIn} from '../../../test/support/channels';
import {channelRead} from './update_unread_counts';

test('reading a channel of another team up to a time keeps its newer posts unread in the team', () => {
    const newer = {id: 'newer', time: 30, isRoot: true, mentionsUser: true};
    const unread = {team_id: 't', msg_count: 0, msg_count_root: 0, mention_count: 0, mention_count_root: 0};
    let state = signedIn(
        [channel('read'), channel('unread')],
        [member('read', 2, 1), member('unread', 4)],
        {type: 'RECEIVED_MY_TEAM_UNREADS', data: [unread]},
        {type: 'POSTS_COUNTED', data: {channelId: 'read', posts: [newer]}},
        {type: 'SELECT_TEAM', data: 'other'},
    );
    // The first round reads nothing and gives the starting counts. The repeated 20 checks that a
    // second reading up to the same time subtracts nothing more.
    const counts = [undefined, 20, 20, undefined].map((until, index) => {
        state = index ? run(state, ...channelRead(state, 'read', until)) : state;
        const {msg_count, mention_count} = getTeamUnread(state, 't') ?? {};
        return [msg_count, mention_count];
    });
    // At first 2 + 4 messages and the newer post make 7. Reading up to 20 leaves that post, from
    // time 30, so 4 + 1 = 5 with its mention.
    expect(counts).toEqual([
        [7, 2],
        [5, 1],
        [5, 1],
        [4, 0],
    ]);
});
