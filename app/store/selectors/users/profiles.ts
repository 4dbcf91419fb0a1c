import type {UserRecord} from '@/model/users/types';
import {sortByUsername} from '@/model/users/users';
import {getCurrentChannelId, getCurrentTeamId, getUsers} from '@/store/selectors/current';
import {createIdsSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';
import type {SetsById} from '@/utils/sets';
import {getUserIdsInChannels, getUserIdsInTeams, getUserIdsNotInChannels} from './users';

/* Lists of users: of a channel, of a team, or by their ids. */

type Profiles = ReturnType<typeof getUsers>;

const known = (users: Profiles, ids: Iterable<string> = []): UserRecord[] =>
    [...ids].flatMap(id => users.get(id) ?? []);

const sorted = (users: Profiles, ids?: Iterable<string>): UserRecord[] => known(users, ids).sort(sortByUsername);

export const getProfileSetNotInCurrentChannel = (state: GlobalState): Set<string> | undefined =>
    getUserIdsNotInChannels(state)[getCurrentChannelId(state)];
export const getProfileSetInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getUserIdsInTeams(state)[getCurrentTeamId(state)];

export const getProfilesNotInCurrentChannel = createIdsSelector([getUsers, getProfileSetNotInCurrentChannel], sorted);
export const getProfilesInCurrentTeam = createIdsSelector([getUsers, getProfileSetInCurrentTeam], sorted);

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
