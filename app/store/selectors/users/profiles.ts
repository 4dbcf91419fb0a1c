import type {ReactionRecord} from '@/model/posts/types';
import type {UserRecord} from '@/model/users/types';
import {filterProfilesMatchingTerm, sortByUsername} from '@/model/users/users';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {createIdsSelector, createSelector} from '@/store/selectors/memoize/create';
import {getVisibleTeammate} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {SetsById} from '@/utils/sets';
import {
    getUserIdsInChannels,
    getUserIdsInTeams,
    getUserIdsNotInChannels,
    getUserIdsNotInTeams,
    getUserIdsWithoutTeam,
    getUsersByUsername,
} from './users';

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

export const getProfileSetInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetNotInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInTeams(state)[getCurrentTeamId(state)];
export const getProfileSetNotInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInTeams(state)[getCurrentTeamId(state)];

export const getProfilesInCurrentChannel = createIdsSelector([getUsers, getProfileSetInCurrentChannel], sorted);
export const getProfilesNotInCurrentChannel = createIdsSelector([getUsers, getProfileSetNotInCurrentChannel], sorted);
export const getProfilesInCurrentTeam = createIdsSelector([getUsers, getProfileSetInCurrentTeam], sorted);
export const getProfilesNotInCurrentTeam = createIdsSelector([getUsers, getProfileSetNotInCurrentTeam], sorted);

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

/** The teammates whose direct channels the sidebar shows. */
export const getUsersInVisibleDMs = createIdsSelector([getUsers, getVisibleTeammate], known);

type Ids = readonly string[] | undefined;

export const makeGetProfilesByIds = () =>
    createIdsSelector([getUsers, (_state: GlobalState, userIds: Ids) => userIds], known);

export const makeGetProfilesByIdsAndUsernames = () =>
    createIdsSelector(
        [
            getUsers,
            getUsersByUsername,
            (_state: GlobalState, userIds: Ids) => userIds,
            (_state: GlobalState, _userIds: Ids, usernames: Ids) => usernames,
        ],
        (users, byUsername, userIds, usernames = []) => [
            ...known(users, userIds),
            ...usernames.flatMap(username => byUsername[username] ?? []),
        ],
    );

export const makeGetProfilesForReactions = () =>
    createIdsSelector(
        [getUsers, (_state: GlobalState, reactions: readonly ReactionRecord[]) => reactions],
        (users, reactions) =>
            known(
                users,
                reactions.map(reaction => reaction.user_id),
            ),
    );

export const getUsernamesByUserId = createSelector(
    [
        getUsers,
        getUsersByUsername,
        (_state: GlobalState, userIds: Ids) => userIds,
        (_state: GlobalState, _userIds: Ids, usernames: Ids) => usernames,
    ],
    (users, byUsername, userIds = [], usernames = []): Record<string, string> => {
        const named = userIds.length ? usernames.flatMap(username => byUsername[username] ?? []) : [];
        return Object.fromEntries([...known(users, userIds), ...named].map(user => [user.id, user.username]));
    },
);

function search(state: GlobalState, users: UserRecord[], term: string, skipCurrentUser = false): UserRecord[] {
    const currentUserId = getCurrentUserId(state);
    return filterProfilesMatchingTerm(users, term).filter(user => !(skipCurrentUser && user.id === currentUserId));
}

const searchIn =
    (getList: (state: GlobalState) => UserRecord[]) =>
    (state: GlobalState, term: string, skipCurrentUser?: boolean): UserRecord[] =>
        search(state, getList(state), term, skipCurrentUser);

export const searchProfilesInCurrentChannel = searchIn(getProfilesInCurrentChannel);
export const searchProfilesNotInCurrentChannel = searchIn(getProfilesNotInCurrentChannel);
export const searchProfilesInCurrentTeam = searchIn(getProfilesInCurrentTeam);
export const searchProfilesNotInCurrentTeam = searchIn(getProfilesNotInCurrentTeam);

export const searchProfiles = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => filterProfiles(search(state, getUsers(state).values(), term, skipCurrentUser), filter);

export const searchProfilesInTeam = (
    state: GlobalState,
    teamId: string,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => filterProfiles(search(state, getProfilesInTeam(state, teamId), term, skipCurrentUser), filter);

export const searchProfilesWithoutTeam = (
    state: GlobalState,
    term: string,
    skipCurrentUser?: boolean,
    filter?: ProfileFilter,
): UserRecord[] => search(state, getProfilesWithoutTeam(state, filter), term, skipCurrentUser);
