import type {RoleRecord} from '@/model/roles/roles';
import {getCurrentUser, getMyChannelMemberships} from '@/store/selectors/current';
import {createSelector, createSharedSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';

export interface PermissionSet {
    permissions: Set<string>;
    /** Whether the roles that grant them are known to the store. */
    roleFound: boolean;
}

export interface PermissionQuestion {
    permission: string;
    /** The answer while the user's roles are not known yet. */
    default?: boolean;
    team?: string;
    channel?: string;
}

export const getRoles = (state: GlobalState): Record<string, RoleRecord> => state.entities.roles.roles;

/** What the named roles permit, beside what is permitted anyway. */
function permit(roles: Record<string, RoleRecord>, names = '', granted?: PermissionSet): PermissionSet {
    const found = names.split(' ').flatMap(name => roles[name] ?? []);
    return {
        permissions: new Set([...(granted?.permissions ?? []), ...found.flatMap(role => role.permissions)]),
        roleFound: found.length > 0,
    };
}

/*
 * The sets depend on the texts of the roles, not on the memberships, which change with every unread message. They are
 * asked for so often that each goes by plain fields of the store alone.
 */

const getMySystemRoles = (state: GlobalState) => getCurrentUser(state)?.roles;
const getMyTeamRoles = (state: GlobalState, teamId: string) => state.entities.teams.myMembers[teamId]?.roles;
const getMyChannelRoles = (state: GlobalState, _teamId: string, channelId: string) =>
    getMyChannelMemberships(state)[channelId]?.roles;

export const getMySystemPermissions = createSelector(
    [getRoles, getMySystemRoles],
    (roles, names) => permit(roles, names).permissions,
);

/** A role on the server counts in each team, too. */
const permitInTeam = (roles: Record<string, RoleRecord>, own?: string, ofTeam?: string) =>
    permit(roles, ofTeam, permit(roles, own));

const getTeamPermissions = createSharedSelector([getRoles, getMySystemRoles, getMyTeamRoles], permitInTeam);

/** Direct and group channels belong to no team: there the channel's roles alone must be known. */
const getChannelPermissions = createSharedSelector(
    [getRoles, getMySystemRoles, getMyTeamRoles, getMyChannelRoles, (_state: GlobalState, teamId: string) => teamId],
    (roles, own, ofTeam, ofChannel, teamId): PermissionSet => {
        const inTeam = permitInTeam(roles, own, ofTeam);
        const {permissions, roleFound} = permit(roles, ofChannel, inTeam);
        return {permissions, roleFound: roleFound && (inTeam.roleFound || !teamId)};
    },
);

export const getMyTeamPermissions = (state: GlobalState, {team = ''}: PermissionQuestion): PermissionSet =>
    getTeamPermissions(state, team);
export const getMyChannelPermissions = (
    state: GlobalState,
    {team = '', channel = ''}: PermissionQuestion,
): PermissionSet => getChannelPermissions(state, team, channel);

export const haveISystemPermission = (state: GlobalState, {permission}: PermissionQuestion): boolean =>
    getMySystemPermissions(state).has(permission);

const decideBy =
    (getPermissions: (state: GlobalState, question: PermissionQuestion) => PermissionSet) =>
    (state: GlobalState, question: PermissionQuestion): boolean => {
        const {permissions, roleFound} = getPermissions(state, question);
        return permissions.has(question.permission) || (!roleFound && question.default === true);
    };

export const haveITeamPermission = decideBy(getMyTeamPermissions);
export const haveIChannelPermission = decideBy(getMyChannelPermissions);
