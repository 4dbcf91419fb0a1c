/*
 * Runs the reducers of groups and teams on plain actions and compares the links and associations
 * that result. The table cases start from one group with two linked teams and one channel, apply
 * one more action, and compare both lists as short strings. The last two tests check that
 * unlinking an unknown group keeps the same state object, and that pages of a team's groups
 * accumulate.
 */
import {expect, it} from 'vitest';
import type {GroupsState, TeamsState} from '@/store/state';
import type {Action} from '../actions';
import {groups} from './groups';
import {teams} from './teams';

const link = (team_id: string, fields = {}) => ({group_id: 'g', team_id, ...fields});

const unlink = (type: 'UNLINKED_GROUP_TEAM' | 'UNLINKED_GROUP_CHANNEL', syncable_id: string): Action => ({
    type,
    data: {group_id: 'g', syncable_id},
});

const linked: Action[] = [
    {type: 'RECEIVED_GROUP_TEAMS', group_id: 'g', data: [link('t'), link('u')]},
    {type: 'RECEIVED_GROUP_CHANNELS', group_id: 'g', data: [link('t', {channel_id: 'c'}) as never]},
];

it.each<[string, Action, string, string]>([
    ['replaces a patched link', {type: 'PATCHED_GROUP_TEAM', data: link('t', {auto_add: true})}, 't+ u', 'c'],
    ['appends a new link', {type: 'LINKED_GROUP_TEAM', data: link('v')}, 't u v', 'c'],
    [
        'keeps other channels of the same team',
        {type: 'LINKED_GROUP_CHANNEL', data: {...link('t'), channel_id: 'd'}},
        't u',
        'c d',
    ],
    ['removes a team', unlink('UNLINKED_GROUP_TEAM', 'u'), 't', 'c'],
    ['removes a channel', unlink('UNLINKED_GROUP_CHANNEL', 'c'), 't u', ''],
])('%s of a group', (_, action, teamIds, channelIds) => {
    // Starting from `undefined` runs both loads in `linked` first, so each case also shows that
    // storing channels keeps the teams.
    const state = [...linked, action].reduce<GroupsState | undefined>(groups, undefined);
    const {teams: toTeams = [], channels = []} = state?.syncables.g ?? {};
    // A plus sign marks `auto_add`: 't+ u' means that the patched link kept its place and was not
    // appended.
    expect(toTeams.map(({team_id, auto_add}) => team_id + (auto_add ? '+' : '')).join(' ')).toBe(teamIds);
    expect(channels.map(({channel_id}) => channel_id).join(' ')).toBe(channelIds);
});

it('changes nothing when a group without links is unlinked', () => {
    const state = groups(undefined, {type: 'RECEIVED_GROUPS', data: []});
    // `toBe` compares identity, so an equal copy of the state would fail.
    expect(groups(state, unlink('UNLINKED_GROUP_TEAM', 't'))).toBe(state);
});

it("collects the pages of a team's groups, and removes groups that are not its own", () => {
    const page = (ids: string[]) => ({teamID: 't', groups: ids.map(id => ({id, name: id, display_name: id}))});
    const loaded = [page(['a', 'b']), page(['b', 'c'])].reduce<TeamsState | undefined>(
        (state, data) =>
            teams(state, {type: 'RECEIVED_GROUPS_ASSOCIATED_TO_TEAM', data: {...data, totalGroupCount: 9}}),
        undefined,
    );
    // 'b' is in both pages but is stored once. The count is the 9 of the action, not the 3 stored
    // ids.
    expect(loaded?.groupsAssociatedToTeam.t).toEqual({ids: ['a', 'b', 'c'], totalCount: 9});
    const state = teams(loaded, {type: 'RECEIVED_GROUPS_NOT_ASSOCIATED_TO_TEAM', data: page(['b'])});
    // This page carries no total, so the count becomes that of the ids left, 2, and not 9 minus 1.
    expect(state.groupsAssociatedToTeam.t).toEqual({ids: ['a', 'c'], totalCount: 2});
});
