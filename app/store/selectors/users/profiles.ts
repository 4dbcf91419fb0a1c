import type {UserRecord} from '@/model/users/types';
import {sortByUsername} from '@/model/users/users';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId, getCurrentTeamId, getUsers} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {SetsById} from '@/utils/sets';
import {getUserIdsInChannels, getUserIdsInTeams, getUserIdsNotInChannels, getUsersByUsername} from './users';

/*
 * Lists of users, as far as their profiles and memberships are loaded. Those of a channel or team are sorted by
 * username.
 */

type Profiles = ReturnType<typeof getUsers>;
type Ids = readonly string[] | undefined;

export const findUsers = (users: Profiles, ids: Iterable<string> = []): UserRecord[] =>
    [...ids].flatMap(id => users.get(id) ?? []);

export const findSortedUsers = (users: Profiles, ids?: Iterable<string>): UserRecord[] =>
    findUsers(users, ids).sort(sortByUsername);

/** The ids of the known members of the current channel. Undefined if none are known. */
export const getProfileSetInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetNotInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInTeams(state)[getCurrentTeamId(state)];

export const getProfilesNotInCurrentChannel = createIdsSelector(
    [getUsers, getProfileSetNotInCurrentChannel],
    findSortedUsers,
);
export const getProfilesInCurrentTeam = createIdsSelector([getUsers, getProfileSetInCurrentTeam], findSortedUsers);

const profilesByChannel = (getSets: (state: GlobalState) => SetsById) => () =>
    createIdsSelector(
        [
            getUsers,
            (state: GlobalState, channelId: string) => getSets(state)[channelId],
            (_state: GlobalState, _channelId: string, skipInactive = false) => skipInactive,
        ],
        (users, ids, skipInactive) => findSortedUsers(users, ids).filter(user => !(skipInactive && user.delete_at)),
    );

/** Creates a selector for the known members of a channel. Its third argument leaves out deactivated users. */
export const makeGetProfilesInChannel = profilesByChannel(getUserIdsInChannels);
/** Like `makeGetProfilesInChannel`, but for users who are known not to be members. */
export const makeGetProfilesNotInChannel = profilesByChannel(getUserIdsNotInChannels);

export const makeGetProfilesByIds = () =>
    createIdsSelector([getUsers, (_state: GlobalState, userIds: Ids) => userIds], findUsers);

const pickByUsername = (users: Record<string, UserRecord>, usernames: Ids = []): UserRecord[] =>
    usernames.flatMap(username => users[username] ?? []);

/** The usernames of known users by user id. Users given by name are included only when there are ids as well. */
export const getUsernamesByUserId = createSelector(
    [
        getUsers,
        getUsersByUsername,
        (_state: GlobalState, userIds?: Ids) => userIds,
        (_state: GlobalState, _userIds?: Ids, usernames?: Ids) => usernames,
    ],
    (users, byUsername, userIds = [], usernames = []): Record<string, string> => {
        const found = userIds.length ? [...findUsers(users, userIds), ...pickByUsername(byUsername, usernames)] : [];
        return Object.fromEntries(found.map(user => [user.id, user.username]));
    },
);
