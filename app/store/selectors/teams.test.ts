/*
 * Checks the order of the user's teams, the teams open to them and the unread badges. Most tests
 * use a small hand-built state with just the parts that these selectors read. The last one runs
 * real actions instead, because it is about counts that must survive a change of the current team.
 */
import {expect, it} from 'vitest';
import type {ClientConfig} from '@/model/server';
import type {TeamMemberRecord} from '@/model/teams/types';
import type {GlobalState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {channel, member, run, signedIn} from '../../../test/support/channels';
import {getJoinableTeamIds, getListableTeamIds} from './other_teams';
import {getChannelDrawerBadgeCount, getMySortedTeamIds, makeGetBadgeCountForTeamId} from './teams';

const team = (id: string, display_name: string, fields = {}) => ({
    id,
    name: id,
    display_name,
    delete_at: 0,
    allow_open_invite: true,
    ...fields,
});
/**
 * "Team 10" and "team 2" differ in case and in the number of digits. Plain string comparison would
 * put "Team 10" first on both grounds.
 */
const teams = [
    team('t10', 'Team 10'),
    team('t2', 'team 2'),
    team('last', 'Zoo'),
    team('open', 'Open'),
    team('closed', 'Closed', {allow_open_invite: false}),
    team('deleted', 'Deleted', {delete_at: 5}),
];

/**
 * The role may list private teams but not join them, which separates the two lists of other teams.
 * The current team is `t2`.
 */
const state = (
    myMembers: Record<string, Partial<TeamMemberRecord>>,
    config: ClientConfig = {},
    preferences: Record<string, unknown> = {},
) =>
    ({
        entities: {
            general: {config},
            preferences: {myPreferences: preferences},
            users: {currentUserId: 'me', profiles: immutableMap({me: {id: 'me', roles: 'system_user'}})},
            roles: {
                roles: {system_user: {permissions: ['list_public_teams', 'list_private_teams', 'join_public_teams']}},
            },
            teams: {currentTeamId: 't2', teams: Object.fromEntries(teams.map(item => [item.id, item])), myMembers},
        },
    }) as unknown as GlobalState;

/**
 * `deleted` is a membership in an archived team, so the sorted list must leave it out.
 */
const mine = {t10: {}, t2: {}, last: {}, deleted: {}};

it("sorts the user's teams by preference, then by name with numeric order", () => {
    expect(getMySortedTeamIds(state(mine), 'en')).toEqual(['t2', 't10', 'last']);
    // The stored order has an empty entry and the unknown id `gone`, and both are skipped. `t2`
    // isn't in it and therefore follows the chosen teams.
    expect(getMySortedTeamIds(state(mine, {}, {'teams_order--': {value: 'last,,gone,t10'}}), 'en')).toEqual([
        'last',
        't10',
        't2',
    ]);
});

it('lists only the teams that the permissions allow to see and to join', () => {
    expect(getListableTeamIds(state(mine))).toEqual(['open', 'closed']);
    expect(getJoinableTeamIds(state(mine))).toEqual(['open']);
});

// Mentions win over messages, so 3 and 10 give 3, while 0 and 10 give -1. Missing counts are taken
// as 0. In the last row the `_root` counts are used, and both are 0; without collapsed threads the
// badge would be 1.
it.each([
    ['mentions', {mention_count: 3, msg_count: 10}, {}, 3],
    ['messages', {mention_count: 0, msg_count: 10}, {}, -1],
    ['nothing', {}, {}, 0],
    [
        'replies only, which are not counted with collapsed threads',
        {mention_count: 1, msg_count: 2, mention_count_root: 0, msg_count_root: 0},
        {FeatureFlagCollapsedThreads: 'true', CollapsedThreads: 'always_on'},
        0,
    ],
])('badges for %s', (_, counts, config, badge) => {
    // The current team `t2` gets counts of 50 that would show at once if the badge for the other
    // teams included it.
    const now = state(
        {t10: {team_id: 't10', ...counts}, t2: {team_id: 't2', mention_count: 50, msg_count: 50}},
        config,
    );
    expect(makeGetBadgeCountForTeamId()(now, 't10')).toBe(badge);
    expect(getChannelDrawerBadgeCount(now)).toBe(badge);
});

it('keeps the badge of a team when the user switches to another one', () => {
    // The mention in the muted channel counts, and the archived channel's 4 don't: 2 + 1 = 3.
    const muted = member('muted', 5, 1, {notify_props: {mark_unread: 'mention'}});
    const here = signedIn(
        [channel('a'), channel('muted'), channel('archived', 'O', {delete_at: 1})],
        [member('a', 3, 2), muted, member('archived', 4, 4)],
        {
            type: 'RECEIVED_MY_TEAM_MEMBERS',
            data: ['t', 'u'].map(team_id => ({team_id, user_id: 'me', roles: '', delete_at: 0})),
        },
    );
    const away = run(here, {type: 'SELECT_TEAM', data: 'u'});
    // The count for `t` comes from its channels while it is the current team, and from the stored
    // membership afterwards. Both ways must give 3.
    expect([here, away].map(state => makeGetBadgeCountForTeamId()(state, 't'))).toEqual([3, 3]);
    // At first `t` is current and left out, and `u` has nothing unread. After the switch `t` is
    // one of the other teams.
    expect([here, away].map(getChannelDrawerBadgeCount)).toEqual([0, 3]);
});
