import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import type {AsyncAction} from '@/actions/server_call';
import {handleNotViewingGlobalThreadsScreen} from '@/actions/threads/threads';
import {fetchAppBindings} from '@/apps/fetch_bindings';
import {isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {perServices} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {appsEnabled} from '@/store/selectors/apps';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getRedirectChannelForTeam} from '@/store/selectors/channels/default_channel';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getRecentPostsChunkInChannel} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';
import {setChannelRetryFailed, setLoadMorePostsVisible} from './channel_view';
import {isShownInTeam, lastChannelIdForTeam} from './last_channel';
import {markAsViewedAndReadBatch} from './mark_channel_read';

const describe = ({display_name, name, type}: ChannelRecord) =>
    `Channel: ${display_name || (isDirectChannel({type}) ? 'Direct Channel' : name)}`;

/** Puts a channel on the screen. What the screen was told of the one before holds no longer. */
export function selectRecords(state: GlobalState, channel: ChannelRecord): Action[] {
    const member = getMyChannelMember(state, channel.id);
    const teamId = channel.team_id || getCurrentTeamId(state);
    return [
        {type: 'SELECT_CHANNEL', data: channel.id, extra: {channel, member, teamId}},
        setLoadMorePostsVisible(!getRecentPostsChunkInChannel(state, channel.id)?.oldest),
        setChannelRetryFailed(false),
    ];
}

/** Opens a channel: one store update shows it with what the store has, and its posts follow as they arrive. */
export const handleSelectChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const channel = getAllChannels(state)[channelId];
        if (!channel) {
            return {data: true};
        }
        PerfMarkerRecorder.start([PERF_MARKERS.CHANNEL_RENDER], Date.now(), [describe(channel)]);
        dispatch(loadPostsIfNecessaryWithRetry(channelId));

        const current = getCurrentChannelId(state);
        const actions = dispatch(markAsViewedAndReadBatch(channelId, current === channelId ? '' : current));
        actions.push(...selectRecords(state, channel));
        if (getViewingGlobalThreads(state)) {
            actions.push(handleNotViewingGlobalThreadsScreen());
        }
        dispatch(batchActions(actions, 'BATCH_SWITCH_CHANNEL'));
        if (appsEnabled(state)) {
            dispatch(fetchAppBindings(getCurrentUserId(state), channelId));
        }
        return {data: true};
    };

/** Opens the channel that the user was in last. */
export const selectInitialChannel =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        if (!(isCollapsedThreadsEnabled(state) && getViewingGlobalThreads(state))) {
            await dispatch(handleSelectChannel(lastChannelIdForTeam(state, teamId)));
        }
    };

export const selectDefaultChannel =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        await dispatch(handleSelectChannel(getRedirectChannelForTeam(getState(), teamId)?.id ?? ''));
    };

/** Goes back to where the user was before, if there is still something to read. */
export const selectPenultimateChannel =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        const channelId = state.views.team.lastChannelForTeam[teamId]?.[1] ?? '';
        const channel = getAllChannels(state)[channelId];
        if (channel && !isArchivedChannel(channel) && isShownInTeam(state, teamId, channelId)) {
            await dispatch(handleSelectChannel(channelId));
        } else {
            await dispatch(selectDefaultChannel(teamId));
        }
    };

const journeysOf = perServices(latestOnly);

/** For a channel that takes a while to reach. Gives the question whether the user still waits for it. */
export const setOut = (): Thunk<() => boolean> => (_dispatch, getState, services) => {
    const isLatest = journeysOf(services)();
    const place = getCurrentChannelId(getState());
    return () => isLatest() && (!place || place === getCurrentChannelId(getState()));
};
