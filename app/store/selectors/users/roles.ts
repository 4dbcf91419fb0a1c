import type {RoleRecord} from '@/model/roles/roles';
import {getCurrentUser, getMyChannelMemberships} from '@/store/selectors/current';
import {createSelector, createSharedSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';

type RoleNames = Set<string>;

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

const namesIn = (roles = ''): RoleNames => new Set(roles.split(' ').filter(Boolean));

export const getRoles = (state: GlobalState): Record<string, RoleRecord> => state.entities.roles.roles;

export const getMySystemRoles = createSelector([(state: GlobalState) => getCurrentUser(state)?.roles], namesIn);

/** What the named roles permit, beside what is permitted anyway. */
function permit(roles: Record<string, RoleRecord>, names: RoleNames, granted?: Set<string>): PermissionSet {
    const found = [...names].flatMap(name => roles[name] ?? []);
    return {
        permissions: new Set([...(granted ?? []), ...found.flatMap(role => role.permissions)]),
        roleFound: found.length > 0,
    };
}

export const getMySystemPermissions = createSelector(
    [getRoles, getMySystemRoles],
    (roles, names) => permit(roles, names).permissions,
);

/* The sets depend on the texts of the roles, not on the memberships: those change with every unread message. */

const getTeamPermissions = createSharedSelector(
    [
        getRoles,
        (state: GlobalState, teamId: string) => state.entities.teams.myMembers[teamId]?.roles,
        getMySystemPermissions,
    ],
    (roles, names, granted) => permit(roles, namesIn(names), granted),
);

/** Direct and group channels belong to no team: there the channel's roles alone must be known. */
const getChannelPermissions = createSharedSelector(
    [
        getRoles,
        (state: GlobalState, _teamId: string, channelId: string) => getMyChannelMemberships(state)[channelId]?.roles,
        (state: GlobalState, teamId: string) => getTeamPermissions(state, teamId),
        (_state: GlobalState, teamId: string) => teamId,
    ],
    (roles, names, ofTeam, teamId): PermissionSet => {
        const {permissions, roleFound} = permit(roles, namesIn(names), ofTeam.permissions);
        return {permissions, roleFound: roleFound && (ofTeam.roleFound || !teamId)};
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
