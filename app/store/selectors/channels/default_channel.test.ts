/*
 * Replays actions into a store state, then checks which channel name a team opens with and when
 * the read-only setting applies. Each table row supplies what differs: memberships and extra
 * actions for the first selector, channel name, server version and roles for the second.
 */
import {expect, it} from 'vitest';
import type {RoleRecord} from '@/model/roles/roles';
import type {ClientConfig} from '@/model/server';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import type {Action} from '@/store/actions';
import {channel, member, run, signedIn, user} from '../../../../test/support/channels';
import {getRedirectChannelNameForTeam, isChannelReadOnly} from './default_channel';

const DEFAULT = 'town-square';

/**
 * With this permission the default channel counts as open even without a membership, so the
 * fallback to the user's first channel is skipped.
 */
const mayJoin: Action = {
    type: 'RECEIVED_ROLES',
    data: [{id: 'r', name: 'system_user', permissions: ['join_public_channels']} as RoleRecord],
};

// The memberships list 'z' before 'a', so getting 'a' shows that the channels are sorted by name.
// In the last row there is no first channel to fall back to, and the constant name is returned.
it.each<[string, string[], Action[], string]>([
    ['the default channel', [DEFAULT, 'a'], [], DEFAULT],
    ['the default channel that the user can join', ['a'], [mayJoin], DEFAULT],
    ["the first of a guest's by name", ['z', 'a'], [], 'a'],
    [
        "the first of a guest's that is not archived",
        ['z', 'a'],
        [{type: 'RECEIVED_CHANNEL_DELETED', data: {id: 'a', deleteAt: 1}}],
        'z',
    ],
    ['the default channel if the user is in no channel', [], [], DEFAULT],
])('opens %s of a team', (_, mine, actions, expected) => {
    const state = signedIn(
        [channel(DEFAULT), channel('z'), channel('a')],
        mine.map(id => member(id)),
        {type: 'RECEIVED_TEAMS_LIST', data: [{id: 't'} as TeamRecord]},
        {type: 'RECEIVED_MY_TEAM_MEMBERS', data: [{team_id: 't'} as TeamMemberRecord]},
        ...actions,
    );
    expect(getRedirectChannelNameForTeam(state, 't')).toBe(expected);
});

// 5.37.0 lies below the major version 6 at which the setting stops to matter, and 6.0.0 just
// reaches it. Roles are one string, separated by spaces.
it.each([
    ['the default channel is read-only', DEFAULT, '5.37.0', 'system_user', true],
    ['the default channel of a later server is not read-only', DEFAULT, '6.0.0', 'system_user', false],
    ['the default channel is not read-only for administrators', DEFAULT, '5.37.0', 'system_user system_admin', false],
    ['another channel is not read-only', 'a', '5.37.0', 'system_user', false],
])('with the read-only setting, %s', (_, name, version, roles, expected) => {
    const config: ClientConfig = {ExperimentalTownSquareIsReadOnly: 'true'};
    const state = run(
        signedIn([], []),
        {type: 'CLIENT_CONFIG_RECEIVED', data: config},
        {type: 'RECEIVED_SERVER_VERSION', data: version},
        {type: 'RECEIVED_ME', data: {...user('me'), roles}},
    );
    expect(isChannelReadOnly(state, {name})).toBe(expected);
});
