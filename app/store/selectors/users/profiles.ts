import type {UserRecord} from '@/model/users/types';
import {filterProfilesMatchingTerm, sortByUsername} from '@/model/users/users';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {createIdsSelector, createSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';
import type {SetsById} from '@/utils/sets';
import {getUserIdsInChannels, getUserIdsInTeams, getUserIdsNotInChannels, getUserIdsWithoutTeam} from './users';

/* Lists of users: of a channel, of a team, by their ids, or found by a term. */

export interface ProfileFilter {
    /** Part of a role's name. */
    role?: string;
    /** Only deactivated users. */
    inactive?: boolean;
}

type Profiles = ReturnType<typeof getUsers>;

const known = (users: Profiles, ids: Iterable<string> = []): UserRecord[] =>
    [...ids].flatMap(id => users.get(id) ?? []);

const sorted = (users: Profiles, ids?: Iterable<string>): UserRecord[] => known(users, ids).sort(sortByUsername);

const filterProfiles = (users: UserRecord[], {role = '', inactive = false}: ProfileFilter = {}): UserRecord[] =>
    role || inactive ? users.filter(user => user.roles.includes(role) && (!inactive || user.delete_at)) : users;

export const getProfileSetNotInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInTeams(state)[getCurrentTeamId(state)];

export const getProfilesNotInCurrentChannel = createIdsSelector([getUsers, getProfileSetNotInCurrentChannel], sorted);
export const getProfilesInCurrentTeam = createIdsSelector([getUsers, getProfileSetInCurrentTeam], sorted);

export const getProfiles = createIdsSelector(
    [
        createSelector([getUsers], users => users.values().sort(sortByUsername)),
        (_state: GlobalState, filter?: ProfileFilter) => filter,
    ],
    filterProfiles,
);

export const getProfilesInTeam = createIdsSelector(
    [
        createSelector([getUsers, (state: GlobalState, teamId: string) => getUserIdsInTeams(state)[teamId]], sorted),
        (_state: GlobalState, _teamId: string, filter?: ProfileFilter) => filter,
    ],
    filterProfiles,
);

export const getProfilesWithoutTeam = createIdsSelector(
    [
        createSelector([getUsers, getUserIdsWithoutTeam], sorted),
        (_state: GlobalState, filter?: ProfileFilter) => filter,
    ],
    filterProfiles,
);

const profilesByChannel = (getSets: (state: GlobalState) => SetsById) => () =>
    createIdsSelector(
        [
            getUsers,
            (state: GlobalState, channelId: string) => getSets(state)[channelId],
            (_state: GlobalState, _channelId: string, skipInactive = false) => skipInactive,
        ],
        (users, ids, skipInactive) => sorted(users, ids).filter(user => !(skipInactive && user.delete_at)),
    );

export const makeGetProfilesInChannel = profilesByChannel(getUserIdsInChannels);
export const makeGetProfilesNotInChannel = profilesByChannel(getUserIdsNotInChannels);

type Ids = readonly string[] | undefined;

export const makeGetProfilesByIds = () =>
    createIdsSelector([getUsers, (_state: GlobalState, userIds: Ids) => userIds], known);

function search(state: GlobalState, users: UserRecord[], term: string, skipCurrentUser = false): UserRecord[] {
    const currentUserId = getCurrentUserId(state);
    return filterProfilesMatchingTerm(users, term).filter(user => !(skipCurrentUser && user.id === currentUserId));
}

export const searchProfiles = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => filterProfiles(search(state, getUsers(state).values(), term, skipCurrentUser), filter);
