import type {Load} from '@/actions/loads';
import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {Query} from '@/client/query';
import type {UserSuggestions} from '@/client/users';
import {General} from '@/model/general';
import type {RemoteClusterRecord} from '@/model/server';
import type {BotRecord, UserRecord} from '@/model/users/types';
import {getMissingUserIds} from '@/model/users/users';
import {type Action, batchActions} from '@/store/actions';
import {getChannelStats} from '@/store/selectors/channels/channels';
import {getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getUserIdsInChannels, getUsersByUsername} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {getStatusesByIds} from './statuses';

/*
 * This folder handles users: profiles, statuses, roles and preferences. This file requests profiles from the server and
 * stores them, together with the lists of users who are in a team or channel, and who are not.
 */

const {PROFILE_CHUNK_SIZE, MAX_GROUP_CHANNELS_FOR_PROFILES, AUTOCOMPLETE_LIMIT_DEFAULT} = General;

type UserList =
    | {type: 'RECEIVED_PROFILES_LIST_WITHOUT_TEAM'}
    | {type: `RECEIVED_PROFILES_LIST_${'NOT_' | ''}IN_${'TEAM' | 'CHANNEL'}${'_AND_REPLACE' | ''}`; id: string};

/** The list of a team or channel, or none without an id. */
const listOf = (type: Extract<UserList, {id: string}>['type'], id?: string): UserList[] => (id ? [{type, id}] : []);

/**
 * The actions that store users and the lists they belong to. Lists hold the public profile of the signed-in user, which
 * must not replace the user's own record.
 */
const toActions = (state: GlobalState, users: UserRecord[], ...lists: UserList[]): Action[] => [
    ...lists.map(list => ({...list, data: users}) as Action),
    {type: 'RECEIVED_PROFILES_LIST', data: users.filter(({id}) => id !== getCurrentUserId(state))},
];

/** Loads users, and stores them with the lists that they belong to. */
export const fetchList =
    (call: (client: Client) => Promise<UserRecord[]>, ...lists: UserList[]): AsyncAction<UserRecord[]> =>
    async (dispatch, getState) => {
        const result = await dispatch(callServer(call));
        if (result.data) {
            dispatch(batchActions(toActions(getState(), result.data, ...lists)));
        }
        return result;
    };

export const getProfiles = (page = 0, perPage = PROFILE_CHUNK_SIZE, options: Query = {}) =>
    fetchList(client => client.getProfiles(page, perPage, options));

export const getProfilesByIds = (userIds: string[], options: Query = {}) =>
    fetchList(client => client.getProfilesByIds(userIds, options));

export const getProfilesByUsernames = (usernames: string[]) =>
    fetchList(client => client.getProfilesByUsernames(usernames));

export const getProfilesInTeam = (
    teamId: string,
    page: number,
    {perPage = PROFILE_CHUNK_SIZE, ...options}: Query & {perPage?: number; sort?: string} = {},
) =>
    fetchList(
        client => client.getProfilesInTeam(teamId, {...options, page, per_page: perPage}),
        ...listOf('RECEIVED_PROFILES_LIST_IN_TEAM', teamId),
    );

export const getProfilesInChannel = (channelId: string, page: number, perPage = PROFILE_CHUNK_SIZE, sort = '') =>
    fetchList(
        client => client.getProfilesInChannel(channelId, page, perPage, sort),
        ...listOf('RECEIVED_PROFILES_LIST_IN_CHANNEL', channelId),
    );

/** Describes the load of a channel's first members, for suggestions. Sends no request if they are stored. */
export const firstMembers = (channelId: string): Load => ({
    key: `first members of channel ${channelId}`,
    run: async (dispatch, getState) => {
        const stored = getUserIdsInChannels(getState())[channelId]?.size ?? 0;
        const count = getChannelStats(getState(), channelId)?.member_count ?? 1;
        return stored < Math.min(count, PROFILE_CHUNK_SIZE)
            ? dispatch(getProfilesInChannel(channelId, 0))
            : {data: true};
    },
});

/**
 * Loads a page of the team members who are not in the channel. For a group-constrained channel, the server sends
 * everyone who can be added in a single page.
 */
export const getProfilesNotInChannel = (
    {teamId, channelId, groupConstrained}: {teamId: string; channelId: string; groupConstrained: boolean},
    page: number,
    perPage = PROFILE_CHUNK_SIZE,
) =>
    fetchList(
        client =>
            client.getProfilesNotInChannel(
                {team_id: teamId, channel_id: channelId, group_constrained: groupConstrained},
                page,
                perPage,
            ),
        ...listOf(`RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL${groupConstrained ? '_AND_REPLACE' : ''}`, channelId),
    );

interface SearchOptions {
    in_channel_id?: string;
    not_in_channel_id?: string;
    team_id?: string;
    not_in_team_id?: string;
    allow_inactive?: boolean;
    group_constrained?: boolean;
    limit?: number;
}

export const searchProfiles = (term: string, options: SearchOptions = {}) =>
    fetchList(
        client => client.searchUsers(term, options),
        ...listOf('RECEIVED_PROFILES_LIST_IN_CHANNEL', options.in_channel_id),
        ...listOf('RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL', options.not_in_channel_id),
        ...listOf('RECEIVED_PROFILES_LIST_IN_TEAM', options.team_id),
        ...listOf('RECEIVED_PROFILES_LIST_NOT_IN_TEAM', options.not_in_team_id),
    );

/** Loads the members of up to `MAX_GROUP_CHANNELS_FOR_PROFILES` group channels, and ignores the others. */
export const getProfilesInGroupChannels =
    (channelIds: string[]): AsyncAction<Record<string, UserRecord[]>> =>
    async (dispatch, getState) => {
        const ids = channelIds.slice(0, MAX_GROUP_CHANNELS_FOR_PROFILES);
        const result = await dispatch(callServer(client => client.getProfilesInGroupChannels(ids)));
        if (result.data) {
            const lists = Object.entries(result.data);
            const actions = lists.flatMap(([id, users]) =>
                toActions(getState(), users, ...listOf('RECEIVED_PROFILES_LIST_IN_CHANNEL', id)),
            );
            dispatch(batchActions(actions));
        }
        return result;
    };

/** Describes the load of a group channel's members. Use it with `useLoad`. */
export const groupMembers = (channelId: string): Load => ({
    key: `members of group ${channelId}`,
    run: getProfilesInGroupChannels([channelId]),
});

export const autocompleteUsers =
    (
        term: string,
        teamId = '',
        channelId = '',
        options = {limit: AUTOCOMPLETE_LIMIT_DEFAULT as number},
    ): AsyncAction<UserSuggestions> =>
    async (dispatch, getState) => {
        dispatch({type: 'AUTOCOMPLETE_USERS_REQUEST'});
        const result = await dispatch(
            callServer(client => client.autocompleteUsers(term, teamId, channelId, options), {
                onFailure: 'AUTOCOMPLETE_USERS_FAILURE',
            }),
        );
        if (result.data) {
            const {users, out_of_channel: others = []} = result.data;
            const inTeam = listOf('RECEIVED_PROFILES_LIST_IN_TEAM', teamId);
            const inChannel = listOf('RECEIVED_PROFILES_LIST_IN_CHANNEL', channelId);
            const outOfChannel = listOf('RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL', channelId);
            dispatch(
                batchActions([
                    ...toActions(getState(), users, ...inTeam, ...inChannel),
                    ...toActions(getState(), others, ...inTeam, ...outOfChannel),
                    {type: 'AUTOCOMPLETE_USERS_SUCCESS'},
                ]),
            );
        }
        return result;
    };

/** Loads the profiles and statuses of those users who are not stored yet. Returns only their profiles. */
export const getMissingProfilesByIds =
    (userIds: string[]): AsyncAction<UserRecord[]> =>
    async (dispatch, getState) => {
        const missing = getMissingUserIds(getUsers(getState()), userIds);
        if (!missing.length) {
            return {data: []};
        }
        dispatch(getStatusesByIds(missing));
        return dispatch(getProfilesByIds(missing));
    };

/** Describes the load of the profiles that the store lacks. Use it with `useLoad`. */
export const missingProfiles = (userIds: string[]): Load => ({
    key: `profiles of ${userIds}`,
    run: getMissingProfilesByIds(userIds),
});

export const getMissingProfilesByUsernames =
    (usernames: string[]): AsyncAction<UserRecord[]> =>
    async (dispatch, getState) => {
        const stored = getUsersByUsername(getState());
        const missing = usernames.filter(name => !stored[name]);
        return missing.length ? dispatch(getProfilesByUsernames(missing)) : {data: []};
    };

/** Loads the stored users who have changed since a time, by default since the connection was lost. */
export const checkForModifiedUsers =
    (since?: number): AsyncAction<UserRecord[]> =>
    (dispatch, getState) => {
        const state = getState();
        return dispatch(getProfilesByIds(getUsers(state).keys(), {since: since ?? state.websocket.lastDisconnectAt}));
    };

export const fetchUser = (clientFunc: (client: Client) => Promise<UserRecord>) =>
    bindClientFunc<UserRecord>({clientFunc, onSuccess: 'RECEIVED_PROFILE'});

export const getUser = (userId: string) => fetchUser(client => client.getUser(userId));

export const getUserByUsername = (username: string) => fetchUser(client => client.getUserByUsername(username));

export const loadBot = (userId: string) =>
    bindClientFunc<BotRecord>({clientFunc: client => client.getBot(userId), onSuccess: 'RECEIVED_BOT_ACCOUNT'});

/** Loads the organisation of a user from another server. */
export const getRemoteClusterInfo = (remoteId: string) =>
    bindClientFunc<RemoteClusterRecord>({
        clientFunc: client => client.getRemoteClusterInfo(remoteId),
        onSuccess: 'REMOTE_CLUSTER_INFO_RECEIVED',
    });
