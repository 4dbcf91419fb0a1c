import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {markAsViewedAndReadBatch} from '@/actions/channels/mark_channel_read';
import {selectRecords, setOut} from '@/actions/channels/switch_channel';
import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {selectPost} from '@/actions/posts/select_post';
import type {AsyncAction} from '@/actions/server_call';
import {loadChannelsForTeam} from '@/actions/teams/load_team_channels';
import {getMyTeamMembers, getMyTeams, getMyTeamUnreads} from '@/actions/teams/load_teams';
import {selectTeam} from '@/actions/teams/select_team';
import {handleNotViewingGlobalThreadsScreen} from '@/actions/threads/threads';
import {fetchAppBindings} from '@/apps/fetch_bindings';
import type {PushNotification} from '@/model/notifications';
import {batchActions} from '@/store/actions';
import {appsEnabled} from '@/store/selectors/apps';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUserId,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getTeam, getTeamMemberships} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

const isMyTeam = (state: GlobalState, teamId: string): boolean =>
    Boolean(getTeam(state, teamId) && getTeamMemberships(state)[teamId]);

const isMyChannel = (state: GlobalState, channelId: string): boolean =>
    Boolean(getAllChannels(state)[channelId] && getMyChannelMemberships(state)[channelId]);

/** Opens the team, channel and thread of a notification, loading first what the store lacks. */
export const loadFromPushNotification =
    ({payload}: PushNotification, reloadTeamData = false, skipSelect = false): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const teamId = payload?.team_id || getCurrentTeamId(state);
        const loading: Array<Promise<unknown>> = [];
        if (teamId && !isMyTeam(state, teamId)) {
            loading.push(dispatch(getMyTeams()), dispatch(getMyTeamMembers()));
        }
        if (reloadTeamData) {
            loading.push(dispatch(getMyTeamUnreads()), dispatch(loadChannelsForTeam(teamId)));
        }
        await Promise.all(loading);

        if (!skipSelect) {
            const arriving = dispatch(handleSelectTeamAndChannel(teamId, payload?.channel_id ?? ''));
            dispatch(selectPost(''));
            if (payload?.root_id && isCollapsedThreadsEnabled(state)) {
                // Whoever opens the thread takes the current channel for its own.
                await arriving;
                dispatch(selectPost(payload.root_id));
            }
        }
        return {data: true};
    };

export const handleSelectTeamAndChannel =
    (teamId: string, channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const isAwaited = dispatch(setOut());
        if (channelId && !isMyChannel(getState(), channelId)) {
            await dispatch(getChannelAndMyMember(channelId));
        }

        const state = getState();
        const currentTeamId = getCurrentTeamId(state);
        // In a team that could not be loaded, the user would have nowhere to go.
        if (!isAwaited() || (teamId !== currentTeamId && !isMyTeam(state, teamId))) {
            return;
        }
        const channel = getAllChannels(state)[channelId];
        const actions = channelId ? dispatch(markAsViewedAndReadBatch(channelId)) : [];
        if (getViewingGlobalThreads(state)) {
            actions.push(handleNotViewingGlobalThreadsScreen());
        }
        if (teamId !== currentTeamId) {
            actions.push(selectTeam(teamId));
        }
        if (channel && channelId !== getCurrentChannelId(state)) {
            actions.push(...selectRecords(state, channel));
            dispatch(loadPostsIfNecessaryWithRetry(channelId));
            if (appsEnabled(state)) {
                dispatch(fetchAppBindings(getCurrentUserId(state), channelId));
            }
        }
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_SELECT_TEAM_AND_CHANNEL'));
        }
    };
