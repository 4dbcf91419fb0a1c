/*
 * Gathers the current user's role names and permissions. The role names come from the user record
 * and from the team and channel memberships, and are combined into one object. The permission
 * helpers fill in the current team and channel, so that callers don't have to pass them.
 */
import {getRoleNames, type RoleRecord} from '@/model/roles/roles';
import {createSelector} from '@/store/selectors/create_selector';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUser,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import {
    getMyChannelPermissions,
    getMyTeamPermissions,
    getRoles,
    haveIChannelPermission,
    haveITeamPermission,
    type PermissionQuestion,
    type PermissionSet,
} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';
import {byId, putAll} from '@/utils/records';

/**
 * Uses only the values of `getRoles`, so the keys they are stored under don't matter.
 */
export const getRolesById = createSelector(
    [getRoles],
    (roles): Record<string, RoleRecord> => putAll({}, Object.values(roles), byId),
);

/** The names of the roles that the user has on the whole server. */
export const getMySystemRoles = createSelector(
    [getCurrentUser],
    (user): Set<string> => new Set(user && getRoleNames([user])),
);

/**
 * Leaves out memberships without roles, so looking up such an id gives undefined, not an empty
 * set. The pair is wrapped in a second array because `flatMap` removes one level.
 */
const toRoleSets = (members: Record<string, {roles?: string}>): Record<string, Set<string>> =>
    Object.fromEntries(
        Object.entries(members).flatMap(([id, {roles}]) => (roles ? [[id, new Set(getRoleNames([{roles}]))]] : [])),
    );

/** The names of the user's roles in each team, by team id. */
export const getMyTeamRoles = createSelector([getTeamMemberships], toRoleSets);

/** The names of the user's roles in each channel, by channel id. */
export const getMyChannelRoles = createSelector([getMyChannelMemberships], toRoleSets);

export const getMyRoles = createSelector(
    [getMySystemRoles, getMyTeamRoles, getMyChannelRoles],
    (system, team, channel) => ({system, team, channel}),
);

export const getMyCurrentTeamPermissions = (state: GlobalState): PermissionSet =>
    getMyTeamPermissions(state, {team: getCurrentTeamId(state)});
export const getMyCurrentChannelPermissions = (state: GlobalState): PermissionSet =>
    getMyChannelPermissions(state, {team: getCurrentTeamId(state), channel: getCurrentChannelId(state)});

/**
 * The team comes after the spread, so the current team replaces one given in the question.
 */
export const haveICurrentTeamPermission = (state: GlobalState, question: PermissionQuestion): boolean =>
    haveITeamPermission(state, {...question, team: getCurrentTeamId(state)});
/**
 * As above, the current team and channel override those in the question.
 */
export const haveICurrentChannelPermission = (state: GlobalState, question: PermissionQuestion): boolean =>
    haveIChannelPermission(state, {
        ...question,
        team: getCurrentTeamId(state),
        channel: getCurrentChannelId(state),
    });
