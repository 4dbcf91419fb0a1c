import {loadSidebar} from '@/actions/direct_messages/load_direct_messages';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {sortChannelsByDisplayName} from '@/model/channels/channel_order';
import {isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord, ChannelType, ChannelView} from '@/model/channels/types';
import {getRoleNames} from '@/model/roles/roles';
import {getAllDirectChannels, getChannelsNameMapInTeam} from '@/store/selectors/channels/channel_lists';
import {getAllChannels, getChannelsIdForTeam} from '@/store/selectors/channels/channels';
import {getRedirectChannelNameForTeam} from '@/store/selectors/channels/default_channel';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId, getMyChannelMemberships, getUsers} from '@/store/selectors/current';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {getVisibleGroupIds, getVisibleTeammate} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/**
 * Loads the user's channels of a team, their roles, and the profiles for direct messages. Retries after a failure, and
 * returns the last error.
 */
export const loadTeamChannels =
    (teamId: string): AsyncAction =>
    async (dispatch, getState) => {
        const teamChannels = getChannelsIdForTeam(getState(), teamId);
        if (!teamId || !getCurrentUserId(getState())) {
            return {data: true};
        }
        const request = callServer(
            client => Promise.all([client.getMyChannels(teamId, true), client.getMyChannelMembers(teamId)]),
            {report: false},
        );
        const {data, error} = await dispatch(withRetry(request));
        if (!data) {
            return {error};
        }
        const [channels, channelMembers] = data;
        const loaded = {sync: true as const, teamId, teamChannels, channels, channelMembers};
        dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: loaded});
        dispatch(loadRolesIfNeeded(getRoleNames(channelMembers)));
        dispatch(loadSidebar(loaded));
        return {data: true};
    };

/**
 * The default channel of a team, or the user's first one if that is closed to the user. Undefined if the team's channels
 * are not loaded.
 */
export const findDefaultChannel = (state: GlobalState, teamId: string): ChannelRecord | undefined =>
    getChannelsNameMapInTeam(state, teamId)[getRedirectChannelNameForTeam(state, teamId)];

/** Returns the default channel of a team as `findDefaultChannel` does, or null. */
export const getTeamDefaultChannel =
    (teamId: string): Thunk<ChannelRecord | null> =>
    (_dispatch, getState) =>
        findDefaultChannel(getState(), teamId) ?? null;

const myChannels = (type: ChannelType) =>
    createIdsSelector(
        [
            getAllChannels,
            getMyChannelMemberships,
            (state: GlobalState) => getCurrentUserLocale(state),
            (_state: GlobalState, teamId: string) => teamId,
        ],
        (channels, memberships, locale, teamId): ChannelRecord[] =>
            Object.values(channels)
                .filter(channel => channel.type === type && channel.team_id === teamId && channel.id in memberships)
                .filter(channel => !isArchivedChannel(channel))
                .sort((a, b) => sortChannelsByDisplayName(locale, a, b)),
    );

/** The user's public channels in a team, without archived ones. */
export const getExtensionSortedPublicChannels = myChannels('O');
export const getExtensionSortedPrivateChannels = myChannels('P');

/** The conversations of the sidebar, except direct channels whose other user was deactivated or is not loaded. */
export const getExtensionSortedDirectChannels = createIdsSelector(
    [
        getAllDirectChannels,
        getVisibleTeammate,
        getVisibleGroupIds,
        getUsers,
        (state: GlobalState) => getCurrentUserLocale(state),
    ],
    (channels, teammateIds, groupIds, users, locale): ChannelView[] =>
        channels
            .filter(channel => {
                if (!isDirectChannel(channel)) {
                    return groupIds.includes(channel.id);
                }
                const teammate = users.get(channel.teammate_id ?? '');
                return teammate !== undefined && !teammate.delete_at && teammateIds.includes(teammate.id);
            })
            .sort((a, b) => sortChannelsByDisplayName(locale, a, b)),
);
