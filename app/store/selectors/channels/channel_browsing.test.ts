/*
 * Tests which channels can be browsed, joined or reached by a link. The tests for lists and links
 * share one state with two teams, where the user has joined only "mine" and "my old".
 */
import {expect, it} from 'vitest';
import {channel, member, signedIn, user} from '../../../../test/support/channels';
import {
    getChannelMembersForDm,
    getChannelReachable,
    joinablePublicChannels,
    joinableSharedChannels,
    teamArchivedChannels,
} from './channel_browsing';

const team = (id: string) => ({
    id,
    name: `team-${id}`,
    display_name: id,
    type: 'O' as const,
    allow_open_invite: true,
    delete_at: 0,
    update_at: 1,
});

/**
 * The name "twin" occurs twice: archived in one team, under the id "old twin", and active in team
 * "u". A lookup that ignored the team could return the wrong one.
 */
const state = signedIn(
    [
        channel('mine', 'O', {shared: true}),
        channel('open'),
        channel('shared', 'O', {shared: true}),
        channel('private', 'P'),
        channel('old', 'O', {delete_at: 5}),
        channel('my old', 'O', {delete_at: 5}),
        channel('elsewhere', 'O', {team_id: 'u'}),
        channel('old twin', 'O', {name: 'twin', delete_at: 5}),
        channel('twin', 'O', {team_id: 'u'}),
    ],
    [member('mine'), member('my old')],
    {type: 'RECEIVED_TEAMS_LIST', data: [team('t'), team('u')]},
);

it('lists joinable and archived channels', () => {
    const ids = (channels: Array<{id: string}>) => channels.map(({id}) => id);
    // "mine" is already joined, "private" is not public, "old" is archived and "elsewhere" belongs
    // to the other team.
    expect(ids(joinablePublicChannels(state))).toEqual(['open', 'shared']);
    expect(ids(joinableSharedChannels(state))).toEqual(['shared']);
    expect(ids(teamArchivedChannels(state))).toEqual(['my old', 'old', 'old twin']);
});

// "constructor" must not match a property that plain objects inherit. "twin" is reachable in team
// "u" even with archived channels hidden, because that team's channel is active.
it.each([
    ['open', 'team-t', 'false', true],
    ['open', 'team-u', 'false', false],
    ['unknown', 'team-t', 'true', false],
    ['open', 'unknown', 'true', false],
    ['old', 'team-t', 'false', false],
    ['old', 'team-t', 'true', true],
    ['twin', 'team-u', 'false', true],
    ['constructor', 'team-t', 'true', false],
])('finds %s in %s, with archived channels viewable: %s, reachable: %s', (name, teamName, shown, expected) => {
    const {entities} = state;
    // Copies the levels that change, since the other rows use the same state.
    const general = {...entities.general, config: {ExperimentalViewArchivedChannels: shown}};
    expect(getChannelReachable({...state, entities: {...entities, general}}, name, teamName)).toBe(expected);
});

it('gives the other user of a direct channel, or the user in the channel with oneself', () => {
    const users = signedIn([], [], {type: 'RECEIVED_PROFILE', data: user('ben')});
    const names = (name: string) => getChannelMembersForDm(users, {name}).map(({id}) => id);
    // Only the profile of "ben" was added, so "cleo" gives an empty list.
    expect(['ben__me', 'me__me', 'cleo__me'].map(names)).toEqual([['ben'], ['me'], []]);
    expect(getChannelMembersForDm(users)).toEqual([]);
});
