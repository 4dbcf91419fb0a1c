/*
 * Checks how roles on the server, in the team and in the channel combine into one answer. Each row
 * picks a selector, a permission, a team and the answer to assume, and both selectors read the
 * same state. That assumed answer counts only while a needed role record is missing.
 */
import {expect, it} from 'vitest';
import type {GlobalState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {haveIChannelPermission, haveITeamPermission, type PermissionQuestion} from './roles';

const role = (name: string) => ({id: name, name, permissions: [`by_${name}`]});

/**
 * No record is stored for `custom_role`, so `permit` finds nothing for the team `loading` and
 * returns `roleFound: false`.
 */
const state = {
    entities: {
        users: {currentUserId: 'me', profiles: immutableMap({me: {id: 'me', roles: 'system_user'}})},
        roles: {
            roles: {system_user: role('system_user'), team_user: role('team_user'), channel_user: role('channel_user')},
        },
        teams: {myMembers: {known: {roles: 'team_user'}, loading: {roles: 'custom_role'}}},
        channels: {myMembers: {c: {roles: 'channel_user'}}},
    },
} as unknown as GlobalState;

const inTeam = (state: GlobalState, question: PermissionQuestion) => haveITeamPermission(state, question);
const inChannel = (state: GlobalState, question: PermissionQuestion) =>
    haveIChannelPermission(state, {channel: 'c', ...question});

// In the last row no team is given, so `channel_user` alone makes `roleFound` true. The permission
// is then refused although `true` may be assumed.
it.each([
    ['a role of the team grants it', inTeam, 'by_team_user', 'known', undefined, true],
    ['no known role grants it', inTeam, 'other', 'known', true, false],
    ['the roles are not loaded, and it may be assumed', inTeam, 'other', 'loading', true, true],
    ['the roles are not loaded', inTeam, 'other', 'loading', undefined, false],
    ['a role on the server grants it everywhere', inChannel, 'by_system_user', 'loading', undefined, true],
    ['a role in the team grants it in its channels', inChannel, 'by_team_user', 'known', undefined, true],
    ['a role in the channel grants it', inChannel, 'by_channel_user', 'known', undefined, true],
    ["the team's roles are not loaded for its channel", inChannel, 'other', 'loading', true, true],
    ['the channel has no team whose roles must be loaded', inChannel, 'other', undefined, true, false],
])('%s', (_, ask, permission, team, assumed, answer) => {
    expect(ask(state, {permission, team, default: assumed})).toBe(answer);
});
