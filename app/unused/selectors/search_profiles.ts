/*
 * Searches stored users by a term, within the current channel or team, within a given team, among
 * users without a team, or among all of them. Each search gets its list from a selector, then
 * shares one function that matches the term and can drop the current user.
 */
import type {UserRecord} from '@/model/users/types';
import {filterProfilesMatchingTerm} from '@/model/users/users';
import {getCurrentUserId, getUsers} from '@/store/selectors/current';
import {
    filterProfiles,
    getProfilesInCurrentChannel,
    getProfilesInCurrentTeam,
    getProfilesInTeam,
    getProfilesNotInCurrentChannel,
    getProfilesNotInCurrentTeam,
    getProfilesWithoutTeam,
    type ProfileFilter,
} from '@/store/selectors/users/profiles';
import type {GlobalState} from '@/store/state';

function search(state: GlobalState, users: UserRecord[], term: string, skipCurrentUser = false): UserRecord[] {
    const currentUserId = getCurrentUserId(state);
    // With `skipCurrentUser` false, the condition holds for every user and nobody is dropped.
    return filterProfilesMatchingTerm(users, term).filter(user => !(skipCurrentUser && user.id === currentUserId));
}

/**
 * Fits only lists that need nothing but the state. Searches with a team id or a filter call
 * `search` themselves.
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
 * Applies the filter to the matches, as the stored users come in unfiltered.
 */
export const searchProfiles = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => filterProfiles(search(state, getUsers(state).values(), term, skipCurrentUser), filter);

export const searchProfilesWithoutTeam = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => search(state, getProfilesWithoutTeam(state, filter), term, skipCurrentUser);

/**
 * The options without `skipCurrentUser` form the filter, which narrows the team's list before the
 * term is matched.
 */
export const searchProfilesInTeam = (
    state: GlobalState,
    teamId: string,
    term: string,
    {skipCurrentUser, ...filter}: ProfileFilter & {skipCurrentUser?: boolean} = {},
): UserRecord[] => search(state, getProfilesInTeam(state, teamId, filter), term, skipCurrentUser);
