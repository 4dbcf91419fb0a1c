import {joinChannel} from '@/actions/channels/join_channel';
import {fetchChannelAndMyMember, getChannelByName} from '@/actions/channels/load_channel';
import {handleSelectChannel, startNavigation} from '@/actions/channels/switch_channel';
import {type AsyncAction, IF_LOST, withRetry} from '@/actions/server_call';
import {addUserToTeam} from '@/actions/teams/join_team';
import {removeUserFromTeam} from '@/actions/teams/leave_team';
import {getTeamByName} from '@/actions/teams/load_teams';
import {isArchivedChannel, isPrivateChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {batchActions} from '@/store/actions';
import {
    canViewArchivedChannels,
    canViewMyChannel,
    getChannelReachable,
} from '@/store/selectors/channels/channel_browsing';
import {getChannelsNameMapInTeam} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam, getTeamByName as getStoredTeam, getTeamMemberships} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {errorBadChannel} from './link_alerts';

/**
 * Joins a channel unless the user is a member, without opening it. Asks first if it is private; null means that the
 * user declined.
 */
export const joinUnlessMember =
    (channel: ChannelRecord): AsyncAction<ChannelRecord | null> =>
    async (dispatch, getState) => {
        const state = getState();
        if (channel.id === getCurrentChannelId(state) || getMyChannelMember(state, channel.id)) {
            return {data: channel};
        }
        const isPrivate = isPrivateChannel(channel);
        // The store lacks the memberships of teams that have not been open yet. Joining a public channel again does no
        // harm, but nobody can join an archived one.
        if (isPrivate || isArchivedChannel(channel)) {
            const membership = await dispatch(fetchChannelAndMyMember(channel.id));
            if (membership.length) {
                dispatch(batchActions(membership));
                return {data: channel};
            }
            if (isPrivate && !(await dispatch(privateChannelJoinPrompt(channel))).join) {
                return {data: null};
            }
        }
        const {data, error} = await dispatch(joinChannel(getCurrentUserId(state), {channelId: channel.id}));
        return data ? {data: data.channel} : {error};
    };

/**
 * Opens a channel by its name: at once if it is stored and the user is a member. Otherwise, joins the team and the
 * channel if necessary, and leaves the channel closed if the user goes on writing meanwhile. If that fails, tells the
 * user, and leaves a team that was joined here. An empty team name stands for the current team.
 */
export const handleSelectChannelByName =
    (channelName: string, teamName: string): AsyncAction =>
    async (dispatch, getState) => {
        const isLatest = dispatch(startNavigation());
        const before = getState();
        const userId = getCurrentUserId(before);
        const name = teamName || (getCurrentTeam(before)?.name ?? '');
        const teamId = getStoredTeam(before, name)?.id ?? '';
        const stored = getChannelsNameMapInTeam(before, teamId)[channelName];
        if (stored && canViewMyChannel(before, stored.id)) {
            return dispatch(handleSelectChannel(stored.id, {teamId}));
        }

        const {data: team, error} = await dispatch(withRetry(getTeamByName(name), IF_LOST));
        if (!team) {
            dispatch(errorBadChannel(error));
            return {error};
        }
        const isNew = !getTeamMemberships(before)[team.id];
        const hasJoined = isNew && !(await dispatch(withRetry(addUserToTeam(team.id, userId), IF_LOST))).error;

        const find = getChannelByName(team.id, channelName, canViewArchivedChannels(before));
        const found = await dispatch(withRetry(find, IF_LOST));
        const entered = found.data ? await dispatch(joinUnlessMember(found.data)) : found;
        if (entered.error || !getChannelReachable(getState(), channelName, team.name)) {
            dispatch(errorBadChannel(entered.error));
        }
        if (!entered.data) {
            if (hasJoined) {
                await dispatch(removeUserFromTeam(team.id, userId));
            }
            return entered.error ? {error: entered.error} : {data: true};
        }

        if (isLatest()) {
            await dispatch(handleSelectChannel(entered.data.id, {teamId: team.id}));
        }
        return {data: true};
    };

/** Asks before the user joins a private channel without an invitation. */
export const privateChannelJoinPrompt =
    ({display_name}: Pick<ChannelRecord, 'display_name'>): Thunk<Promise<{join: boolean}>> =>
    async (_dispatch, _getState, {ask}) => ({
        join: await ask({
            title: 'permalink.show_dialog_warn.title',
            text: 'permalink.show_dialog_warn.description',
            accept: 'permalink.show_dialog_warn.join',
            decline: 'permalink.show_dialog_warn.cancel',
            values: {channel: display_name},
        }),
    });
