/*
 * Selects lists of stored users by channel, team, role or activity, and searches those lists by a
 * term. The list selectors turn a set of user ids into user records sorted by name, and some then
 * narrow the result with a role and activity filter. The search functions take such a list, or all
 * stored users, match the term against it and can leave out the current user. They read everything
 * from the state and request nothing, so a user who is not stored can't be found.
 */
import type {ReactionRecord} from '@/model/posts/types';
import type {UserRecord} from '@/model/users/types';
import {filterProfilesMatchingTerm, sortByUsername} from '@/model/users/users';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentTeamId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getVisibleTeammate} from '@/store/selectors/settings/preferences';
import {
    findSortedUsers,
    findUsers,
    getProfileSetInCurrentChannel,
    getProfilesInCurrentTeam,
    getProfilesNotInCurrentChannel,
} from '@/store/selectors/users/profiles';
import {getUserIdsInTeams, getUsersByUsername} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {getUserIdsNotInTeams, getUserIdsWithoutTeam} from '@/unused/selectors/users';

/**
 * Conditions on a user that add up: with both fields set, a user has to meet both. Leaving both
 * out lets everybody through.
 */
export interface ProfileFilter {
    /** A part of a role name: "admin" finds system admins and team admins. */
    role?: string;
    /** Only deactivated users. */
    inactive?: boolean;
}

type Ids = readonly string[] | undefined;

export const getProfilesInCurrentChannel = createIdsSelector(
    [getUsers, getProfileSetInCurrentChannel],
    findSortedUsers,
);

/**
 * Undefined if there is no entry for the current team, which the selector below passes on to
 * `findSortedUsers` as it is.
 */
export const getProfileSetNotInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInTeams(state)[getCurrentTeamId(state)];

export const getProfilesNotInCurrentTeam = createIdsSelector(
    [getUsers, getProfileSetNotInCurrentTeam],
    findSortedUsers,
);

/**
 * The sorted base list for `getProfiles`. Filtering keeps its order, so the filtered lists need no
 * sorting of their own.
 */
const getAllProfiles = createSelector([getUsers], users => users.values().sort(sortByUsername));

/**
 * Without a condition it returns the very array it was given, so callers must not change the
 * result in place. With only `inactive` set, the role is an empty string, which every `roles`
 * string includes, so just `delete_at` decides; a `delete_at` of 0 counts as active. The role is
 * matched as a substring: "admin" fits "system_user system_admin".
 */
export const filterProfiles = (users: UserRecord[], {role = '', inactive = false}: ProfileFilter = {}): UserRecord[] =>
    role || inactive ? users.filter(user => user.roles.includes(role) && (!inactive || user.delete_at)) : users;

export const getProfiles = createIdsSelector(
    [getAllProfiles, (_state: GlobalState, filter?: ProfileFilter) => filter],
    filterProfiles,
);

/**
 * The filter is the third argument, after the team id. It runs on the sorted list and so keeps the
 * order.
 */
export const getProfilesInTeam = createIdsSelector(
    [
        getUsers,
        (state: GlobalState, teamId: string) => getUserIdsInTeams(state)[teamId],
        (_state: GlobalState, _teamId: string, filter?: ProfileFilter) => filter,
    ],
    (users, ids, filter) => filterProfiles(findSortedUsers(users, ids), filter),
);

export const getProfilesWithoutTeam = createIdsSelector(
    [getUsers, getUserIdsWithoutTeam, (_state: GlobalState, filter?: ProfileFilter) => filter],
    (users, ids, filter) => filterProfiles(findSortedUsers(users, ids), filter),
);

/** The loaded users whose direct channels the preferences show in the sidebar. */
export const getUsersInVisibleDMs = createIdsSelector([getUsers, getVisibleTeammate], findUsers);

/**
 * Creates a selector that lists the users found by id first, then those found by username. Unknown
 * usernames are skipped. Nothing removes duplicates: a user whose id and username are both given
 * appears twice.
 */
export const makeGetProfilesByIdsAndUsernames = () =>
    createIdsSelector(
        [
            getUsers,
            getUsersByUsername,
            (_state: GlobalState, userIds: Ids) => userIds,
            (_state: GlobalState, _userIds: Ids, usernames: Ids) => usernames,
        ],
        (users, byUsername, userIds, usernames = []) => [
            ...findUsers(users, userIds),
            ...usernames.flatMap(username => byUsername[username] ?? []),
        ],
    );

/** Creates a selector for the users who have reacted. It lists a user once for each of their reactions. */
export const makeGetProfilesForReactions = () =>
    createIdsSelector(
        [getUsers, (_state: GlobalState, reactions: readonly ReactionRecord[]) => reactions],
        (users, reactions) =>
            findUsers(
                users,
                reactions.map(reaction => reaction.user_id),
            ),
    );

/**
 * The common last step of every search here. The current user is removed only on request, after
 * the term has been matched.
 */
function search(state: GlobalState, users: UserRecord[], term: string, skipCurrentUser = false): UserRecord[] {
    const currentUserId = getCurrentUserId(state);
    return filterProfilesMatchingTerm(users, term).filter(user => !(skipCurrentUser && user.id === currentUserId));
}

/**
 * Turns a list selector into a search of that list. It calls `getList` with the state alone, so
 * lists that also need a team id or a filter have their own functions below.
 */
const searchIn =
    (getList: (state: GlobalState) => UserRecord[]) =>
    (state: GlobalState, term: string, skipCurrentUser?: boolean): UserRecord[] =>
        search(state, getList(state), term, skipCurrentUser);

/* All of them search only the stored users, by the beginning of a name or email address. */

export const searchProfilesInCurrentChannel = searchIn(getProfilesInCurrentChannel);
export const searchProfilesNotInCurrentChannel = searchIn(getProfilesNotInCurrentChannel);
export const searchProfilesInCurrentTeam = searchIn(getProfilesInCurrentTeam);
export const searchProfilesNotInCurrentTeam = searchIn(getProfilesNotInCurrentTeam);

/**
 * Filters after the search, because it starts from all stored users rather than from a list
 * selector that takes the filter.
 */
export const searchProfiles = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => filterProfiles(search(state, getUsers(state).values(), term, skipCurrentUser), filter);

/**
 * Here the list selector applies the filter, so the term is matched only against users who have
 * already passed it.
 */
export const searchProfilesWithoutTeam = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => search(state, getProfilesWithoutTeam(state, filter), term, skipCurrentUser);

/**
 * Separates `skipCurrentUser` from the other options, so that the rest can go to the list selector
 * as a plain filter.
 */
export const searchProfilesInTeam = (
    state: GlobalState,
    teamId: string,
    term: string,
    {skipCurrentUser, ...filter}: ProfileFilter & {skipCurrentUser?: boolean} = {},
): UserRecord[] => search(state, getProfilesInTeam(state, teamId, filter), term, skipCurrentUser);
