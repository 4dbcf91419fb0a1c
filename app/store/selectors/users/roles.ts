import type {RoleRecord} from '@/model/roles/roles';
import {createSelector} from '@/store/selectors/create_selector';
import {getCurrentUser, getMyChannelMemberships} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

export interface PermissionSet {
    permissions: Set<string>;
    /** False until the user's roles in the team or channel are loaded. Permissions may be missing then. */
    roleFound: boolean;
}

export interface PermissionQuestion {
    permission: string;
    /** The answer while the user's roles are not loaded yet. */
    default?: boolean;
    team?: string;
    /** Pass its team as well, because roles in the team also grant permissions in the channel. */
    channel?: string;
}

/** The stored roles by name. */
export const getRoles = (state: GlobalState): Record<string, RoleRecord> => state.entities.roles.roles;

const getMyTeamMemberships = (state: GlobalState) => state.entities.teams.myMembers;

/** Adds the permissions of the named roles to those that are granted already. */
function permit(roles: Record<string, RoleRecord>, names = '', granted?: PermissionSet): PermissionSet {
    const found = names.split(' ').flatMap(name => roles[name] ?? []);
    return {
        permissions: new Set([...(granted?.permissions ?? []), ...found.flatMap(role => role.permissions)]),
        roleFound: found.length > 0,
    };
}

/*
 * Permissions are memoised on the role texts and not on the memberships, which change with every unread message.
 */

const readSystemRoles = (state: GlobalState) => getCurrentUser(state)?.roles;
const readTeamRoles = (state: GlobalState, teamId: string) => getMyTeamMemberships(state)[teamId]?.roles;
const readChannelRoles = (state: GlobalState, _teamId: string, channelId: string) =>
    getMyChannelMemberships(state)[channelId]?.roles;

export const getMySystemPermissions = createSelector(
    [getRoles, readSystemRoles],
    (roles, names): Set<string> => permit(roles, names).permissions,
);

/** A system role grants its permissions in every team. */
const permitInTeam = (roles: Record<string, RoleRecord>, systemRoles?: string, teamRoles?: string) =>
    permit(roles, teamRoles, permit(roles, systemRoles));

const getTeamPermissions = createSelector([getRoles, readSystemRoles, readTeamRoles], permitInTeam);

/** Direct and group channels have no team, so only the channel roles must be loaded. */
const getChannelPermissions = createSelector(
    [getRoles, readSystemRoles, readTeamRoles, readChannelRoles, (_state: GlobalState, teamId: string) => teamId],
    (roles, systemRoles, teamRoles, channelRoles, teamId): PermissionSet => {
        const inTeam = permitInTeam(roles, systemRoles, teamRoles);
        const {permissions, roleFound} = permit(roles, channelRoles, inTeam);
        return {permissions, roleFound: roleFound && (inTeam.roleFound || !teamId)};
    },
);

/** The permissions in a team, including those that the user has on the whole server. */
export const getMyTeamPermissions = (
    state: GlobalState,
    {team = ''}: Pick<PermissionQuestion, 'team'>,
): PermissionSet => getTeamPermissions(state, team);

/** The permissions in a channel, including those that the user has in the team and on the whole server. */
export const getMyChannelPermissions = (
    state: GlobalState,
    {team = '', channel = ''}: Pick<PermissionQuestion, 'team' | 'channel'>,
): PermissionSet => getChannelPermissions(state, team, channel);

/** Whether the user has a permission on the whole server. Unlike the functions below, ignores `default`. */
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
