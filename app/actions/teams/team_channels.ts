import {askForMyChannels, fetchMyChannelsAndMembers, reconcile} from '@/actions/channels/channel_lookups';
import * as membership from '@/actions/channels/channel_membership';
import {selectDefaultChannel, selectInitialChannel} from '@/actions/channels/channel_switching';
import {type AsyncAction, quietCall} from '@/actions/frame';
import {loadUnreadChannelPosts} from '@/actions/posts/post_loading';
import {fetchMyCategories, shouldShowLegacySidebar} from '@/actions/sidebar/categories';
import {loadSidebarDirectMessagesProfiles} from '@/actions/sidebar/sidebar_records';
import {buildShowPreferences, savePreferences} from '@/actions/users/preferences';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {RoleRecord} from '@/model/roles/roles';
import {roleNamesOf} from '@/model/roles/roles';
import {Preferences} from '@/model/settings/preferences';
import {type Action, batchActions} from '@/store/actions';
import {getAllChannels, getChannelsIdForTeam, getChannelsInTeam} from '@/store/selectors/channels';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUserId,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import {getTeamByName} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {retry} from '@/utils/retry';
import {loadGroupData} from './team_groups';

interface ChannelsWithMembers {
    channels: ChannelRecord[];
    channelMembers: ChannelMemberRecord[];
}

/** A team as the store takes it. Without a user, there are no channels to tell of. */
export interface TeamChannels extends Partial<ChannelsWithMembers> {
    sync: true;
    teamId: string;
    teamChannels: string[];
    roles?: RoleRecord[];
}

/**
 * Loads the user's channels of a team, and without waiting what the sidebar shows of them. With `skipDispatch`, the
 * caller puts the channels into a store update of its own. Neither data nor an error means that the server is out of
 * reach, but the team known from before.
 */
export const loadChannelsForTeam =
    (teamId: string, skipDispatch = false, isReconnect = false): AsyncAction<TeamChannels> =>
    async (dispatch, getState) => {
        const asked = getState();
        const team: TeamChannels = {sync: true, teamId, teamChannels: getChannelsIdForTeam(asked, teamId)};
        if (!getCurrentUserId(asked)) {
            return {data: team};
        }
        const request = askForMyChannels(asked, teamId);
        const {data, error} = await dispatch(quietCall(client => retry(() => request(client))));
        if (!data) {
            return {error: getChannelsInTeam(getState())[teamId]?.size ? undefined : error};
        }

        const [channels, received] = data;
        const roleNames = skipDispatch ? [] : roleNamesOf(received ?? []);
        const [{data: roles} = {}] = await Promise.all([
            roleNames.length ? dispatch(quietCall(client => client.getRolesByNames(roleNames))) : undefined,
            shouldShowLegacySidebar(asked) ? undefined : dispatch(fetchMyCategories(teamId)),
        ]);
        dispatch(loadGroupData(isReconnect));
        // Servers may say "null" for an empty list.
        if (!channels || !received) {
            return {data: team};
        }

        const {known, ...mine} = reconcile(asked, getState(), teamId, {channels, members: received});
        const loaded = {
            ...team,
            teamChannels: known,
            channels: mine.channels,
            channelMembers: mine.members,
            ...(roles && {roles}),
        };
        if (!skipDispatch) {
            const actions: Action[] = [{type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: loaded}];
            if (roles?.length) {
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_LOAD_CHANNELS_FOR_TEAM'));
        }
        dispatch(loadSidebar(loaded));
        dispatch(loadUnreadChannelPosts(mine.channels, mine.members));
        return {data: loaded};
    };

/** For links: the store must know the team, and gets its channels. */
export const loadChannelsByTeamName =
    (teamName: string, onUnknownTeam?: () => void): AsyncAction =>
    async (dispatch, getState) => {
        const team = getTeamByName(getState(), teamName);
        if (teamName && !team && onUnknownTeam) {
            onUnknownTeam();
            return {error: true};
        }
        if (team && team.id !== getCurrentTeamId(getState())) {
            await dispatch(fetchMyChannelsAndMembers(team.id));
        }
        return {data: true};
    };

/** Loads who the user's direct and group channels are with. */
export const loadSidebar =
    ({channels, channelMembers}: ChannelsWithMembers): AsyncAction =>
    async dispatch => {
        const actions = await dispatch(loadSidebarDirectMessagesProfiles(channels, channelMembers));
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_LOAD_SIDEBAR'));
        }
        return {data: true};
    };

/** Brings hidden conversations with news back into the sidebar. */
export const loadProfilesForDirect = (): AsyncAction => async (dispatch, getState) => {
    const channels = Object.values(getAllChannels(getState()));
    const channelMembers = Object.values(getMyChannelMemberships(getState()));
    dispatch(loadSidebar({channels, channelMembers}));
    return {data: true};
};

/** Leaves a channel. If it is on the screen, another one takes its place first. */
export const leaveChannel =
    (channel: ChannelRecord, reset = false): AsyncAction =>
    async (dispatch, getState) => {
        const teamId = getCurrentTeamId(getState());
        dispatch({type: 'REMOVE_LAST_CHANNEL_FOR_TEAM', data: {teamId, channelId: channel.id}});
        if (reset || channel.id === getCurrentChannelId(getState())) {
            await dispatch(selectDefaultChannel(teamId));
        }
        const leaving = dispatch(membership.leaveChannel(channel.id));
        if (channel.id === getCurrentChannelId(getState())) {
            // It was itself the one to open in its team. Now that is another.
            await dispatch(selectDefaultChannel(teamId));
        }
        return leaving;
    };

export const toggleDMChannel =
    (otherUserId: string, isShown: 'true' | 'false', channelId?: string): AsyncAction =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const category = Preferences.CATEGORY_DIRECT_CHANNEL_SHOW;
        return dispatch(
            savePreferences(userId, buildShowPreferences(category, userId, otherUserId, isShown, channelId)),
        );
    };

export const toggleGMChannel =
    (channelId: string, isShown: 'true' | 'false'): AsyncAction =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const category = Preferences.CATEGORY_GROUP_CHANNEL_SHOW;
        return dispatch(savePreferences(userId, buildShowPreferences(category, userId, channelId, isShown)));
    };

/** Takes a conversation out of the sidebar, and off the screen. */
const close =
    ({id}: ChannelRecord, hide: AsyncAction): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // Hidden from here on, so that it is not chosen again.
        dispatch(hide);
        if (id === getCurrentChannelId(getState())) {
            dispatch(selectInitialChannel(getCurrentTeamId(getState())));
        }
    };

export const closeDMChannel =
    (channel: ChannelRecord): Thunk<Promise<void>> =>
    (dispatch, getState) => {
        const teammateId = getUserIdFromChannelName(getCurrentUserId(getState()), channel.name);
        return dispatch(close(channel, toggleDMChannel(teammateId, 'false')));
    };

export const closeGMChannel = (channel: ChannelRecord): Thunk<Promise<void>> =>
    close(channel, toggleGMChannel(channel.id, 'false'));
