import type {ReactionRecord} from '@/model/posts/types';
import type {UserRecord} from '@/model/users/types';
import {sortByUsername} from '@/model/users/users';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId, getCurrentTeamId, getUsers} from '@/store/selectors/current';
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

/*
 * Lists of users, as far as their profiles and memberships are loaded. Those of a channel or team are sorted by
 * username.
 */

export interface ProfileFilter {
    /** A part of a role name: "admin" finds system admins and team admins. */
    role?: string;
    /** Only deactivated users. */
    inactive?: boolean;
}

type Profiles = ReturnType<typeof getUsers>;
type Ids = readonly string[] | undefined;

const pick = (users: Profiles, ids: Iterable<string> = []): UserRecord[] => [...ids].flatMap(id => users.get(id) ?? []);

const pickSorted = (users: Profiles, ids?: Iterable<string>): UserRecord[] => pick(users, ids).sort(sortByUsername);

export const filterProfiles = (users: UserRecord[], {role = '', inactive = false}: ProfileFilter = {}): UserRecord[] =>
    role || inactive ? users.filter(user => user.roles.includes(role) && (!inactive || user.delete_at)) : users;

/** The ids of the known members of the current channel. Undefined if none are known. */
export const getProfileSetInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetNotInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInTeams(state)[getCurrentTeamId(state)];
export const getProfileSetNotInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInTeams(state)[getCurrentTeamId(state)];

export const getProfilesInCurrentChannel = createIdsSelector([getUsers, getProfileSetInCurrentChannel], pickSorted);
export const getProfilesNotInCurrentChannel = createIdsSelector(
    [getUsers, getProfileSetNotInCurrentChannel],
    pickSorted,
);
export const getProfilesInCurrentTeam = createIdsSelector([getUsers, getProfileSetInCurrentTeam], pickSorted);
export const getProfilesNotInCurrentTeam = createIdsSelector([getUsers, getProfileSetNotInCurrentTeam], pickSorted);

const getAllProfiles = createSelector([getUsers], users => users.values().sort(sortByUsername));

export const getProfiles = createIdsSelector(
    [getAllProfiles, (_state: GlobalState, filter?: ProfileFilter) => filter],
    filterProfiles,
);

export const getProfilesInTeam = createIdsSelector(
    [
        getUsers,
        (state: GlobalState, teamId: string) => getUserIdsInTeams(state)[teamId],
        (_state: GlobalState, _teamId: string, filter?: ProfileFilter) => filter,
    ],
    (users, ids, filter) => filterProfiles(pickSorted(users, ids), filter),
);

export const getProfilesWithoutTeam = createIdsSelector(
    [getUsers, getUserIdsWithoutTeam, (_state: GlobalState, filter?: ProfileFilter) => filter],
    (users, ids, filter) => filterProfiles(pickSorted(users, ids), filter),
);

const profilesByChannel = (getSets: (state: GlobalState) => SetsById) => () =>
    createIdsSelector(
        [
            getUsers,
            (state: GlobalState, channelId: string) => getSets(state)[channelId],
            (_state: GlobalState, _channelId: string, skipInactive = false) => skipInactive,
        ],
        (users, ids, skipInactive) => pickSorted(users, ids).filter(user => !(skipInactive && user.delete_at)),
    );

/** Creates a selector for the known members of a channel. Its third argument leaves out deactivated users. */
export const makeGetProfilesInChannel = profilesByChannel(getUserIdsInChannels);
/** Like `makeGetProfilesInChannel`, but for users who are known not to be members. */
export const makeGetProfilesNotInChannel = profilesByChannel(getUserIdsNotInChannels);

/** The loaded users whose direct channels the preferences show in the sidebar. */
export const getUsersInVisibleDMs = createIdsSelector([getUsers, getVisibleTeammate], pick);

export const makeGetProfilesByIds = () =>
    createIdsSelector([getUsers, (_state: GlobalState, userIds: Ids) => userIds], pick);

const pickByUsername = (users: Record<string, UserRecord>, usernames: Ids = []): UserRecord[] =>
    usernames.flatMap(username => users[username] ?? []);

export const makeGetProfilesByIdsAndUsernames = () =>
    createIdsSelector(
        [
            getUsers,
            getUsersByUsername,
            (_state: GlobalState, userIds: Ids) => userIds,
            (_state: GlobalState, _userIds: Ids, usernames: Ids) => usernames,
        ],
        (users, byUsername, userIds, usernames) => [...pick(users, userIds), ...pickByUsername(byUsername, usernames)],
    );

/** Creates a selector for the users who have reacted. It lists a user once for each of their reactions. */
export const makeGetProfilesForReactions = () =>
    createIdsSelector(
        [getUsers, (_state: GlobalState, reactions: readonly ReactionRecord[]) => reactions],
        (users, reactions) =>
            pick(
                users,
                reactions.map(reaction => reaction.user_id),
            ),
    );

/** The usernames of known users by user id. Users given by name are included only when there are ids as well. */
export const getUsernamesByUserId = createSelector(
    [
        getUsers,
        getUsersByUsername,
        (_state: GlobalState, userIds?: Ids) => userIds,
        (_state: GlobalState, _userIds?: Ids, usernames?: Ids) => usernames,
    ],
    (users, byUsername, userIds = [], usernames = []): Record<string, string> => {
        const found = userIds.length ? [...pick(users, userIds), ...pickByUsername(byUsername, usernames)] : [];
        return Object.fromEntries(found.map(user => [user.id, user.username]));
    },
);
