import {getRoleNames, type RoleRecord} from '@/model/roles/roles';
import {createSelector} from '@/store/selectors/create_selector';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUser,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {byId, putAll} from '@/utils/records';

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

export const getRolesById = createSelector(
    [getRoles],
    (roles): Record<string, RoleRecord> => putAll({}, Object.values(roles), byId),
);

const getMyTeamMemberships = (state: GlobalState) => state.entities.teams.myMembers;

const toRoleSets = (members: Record<string, {roles?: string}>): Record<string, Set<string>> =>
    Object.fromEntries(
        Object.entries(members).flatMap(([id, {roles}]) => (roles ? [[id, new Set(getRoleNames([{roles}]))]] : [])),
    );

/** The names of the roles that the user has on the whole server. */
export const getMySystemRoles = createSelector(
    [getCurrentUser],
    (user): Set<string> => new Set(user && getRoleNames([user])),
);
/** The names of the user's roles in each team, by team id. */
export const getMyTeamRoles = createSelector([getMyTeamMemberships], toRoleSets);
/** The names of the user's roles in each channel, by channel id. */
export const getMyChannelRoles = createSelector([getMyChannelMemberships], toRoleSets);
export const getMyRoles = createSelector(
    [getMySystemRoles, getMyTeamRoles, getMyChannelRoles],
    (system, team, channel) => ({system, team, channel}),
);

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
export const getMyTeamPermissions = (state: GlobalState, {team = ''}: PermissionQuestion): PermissionSet =>
    getTeamPermissions(state, team);
export const getMyCurrentTeamPermissions = (state: GlobalState): PermissionSet =>
    getTeamPermissions(state, getCurrentTeamId(state));
/** The permissions in a channel, including those that the user has in the team and on the whole server. */
export const getMyChannelPermissions = (
    state: GlobalState,
    {team = '', channel = ''}: PermissionQuestion,
): PermissionSet => getChannelPermissions(state, team, channel);
export const getMyCurrentChannelPermissions = (state: GlobalState): PermissionSet =>
    getChannelPermissions(state, getCurrentTeamId(state), getCurrentChannelId(state));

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
export const haveICurrentTeamPermission = decideBy(getMyCurrentTeamPermissions);
export const haveIChannelPermission = decideBy(getMyChannelPermissions);
export const haveICurrentChannelPermission = decideBy(getMyCurrentChannelPermissions);
