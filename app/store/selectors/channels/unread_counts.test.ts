/*
 * Checks the unread totals and the badge number, starting from one shared state with the teams 't'
 * and 'u'. Each row stores its own memberships, then runs its actions, and expects three numbers:
 * messages, mentions and badge.
 */
import {expect, it} from 'vitest';
import type {ChannelMemberRecord} from '@/model/channels/types';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import type {Action} from '@/store/actions';
import {channel, member, run, signedIn, user} from '../../../../test/support/channels';
import {getBadgeCount, getUnreads} from './unread_counts';

/**
 * The channels 'archived' and 'gone' are there to be left out: one has a deletion time, the other
 * belongs to a deactivated teammate, who is found through the name 'gone__me'.
 */
const state = signedIn(
    [
        channel('current'),
        channel('open'),
        channel('archived', 'O', {delete_at: 5}),
        channel('ann', 'D', {name: 'ann__me'}),
        channel('gone', 'D', {name: 'gone__me'}),
        channel('elsewhere', 'O', {team_id: 'u'}),
    ],
    [],
    {type: 'SELECT_CHANNEL', data: 'current'},
    {type: 'RECEIVED_PROFILES_LIST', data: [user('ann'), user('gone', 5)]},
    {type: 'RECEIVED_TEAMS_LIST', data: [{id: 't'}, {id: 'u'}] as TeamRecord[]},
    {type: 'RECEIVED_MY_TEAM_MEMBERS', data: [{team_id: 't'}, {team_id: 'u'}] as TeamMemberRecord[]},
);

/**
 * Has no root mentions, while the row that uses it has 2 plain ones. With collapsed threads the
 * channel must therefore add nothing.
 */
const repliesOnly = {msg_count_root: 10, mention_count_root: 0};
const collapse: Action = {
    type: 'CLIENT_CONFIG_RECEIVED',
    data: {FeatureFlagCollapsedThreads: 'true', CollapsedThreads: 'always_on'},
};
/**
 * All four counts differ, so that reading the wrong field changes the result.
 */
const inOtherTeam: Action = {
    type: 'RECEIVED_MY_TEAM_UNREADS',
    data: [{team_id: 'u', msg_count: 4, mention_count: 2, msg_count_root: 3, mention_count_root: 1}],
};
const threads: Action = {
    type: 'RECEIVED_THREADS',
    data: {team_id: 't', threads: [], total: 9, total_unread_threads: 2, total_unread_mentions: 1},
};

// In the second row two unread channels without mentions give 2 messages and a badge of -1. In the
// last one, 3 root posts of team 'u' and 2 unread threads make 5, and 1 + 1 mentions make 2.
it.each<[string, ChannelMemberRecord[], Action[], number[]]>([
    ['nothing', [member('open')], [], [0, 0, 0]],
    ['each channel once, however many posts', [member('open', 3), member('ann', 2)], [], [2, 0, -1]],
    ['mentions, also in the current channel', [member('open', 3, 2), member('current', 1, 1)], [], [2, 3, 3]],
    [
        'no archived channels or channels with deactivated users',
        [member('archived', 1, 1), member('gone', 1, 1)],
        [],
        [0, 0, 0],
    ],
    ["the other teams' own counts, not their channels", [member('elsewhere', 9, 9)], [inOtherTeam], [4, 2, 2]],
    [
        'threads in place of replies while they are collapsed',
        [member('open', 2, 2, repliesOnly)],
        [inOtherTeam, threads, collapse],
        [5, 2, 2],
    ],
])('counts %s', (_, memberships, actions, expected) => {
    const now = run(state, {type: 'RECEIVED_MY_CHANNEL_MEMBERS', data: memberships}, ...actions);
    const {messageCount, mentionCount} = getUnreads(now);
    expect([messageCount, mentionCount, getBadgeCount(now)]).toEqual(expected);
});
