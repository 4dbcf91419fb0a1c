/*
 * Moves the user from one channel to another. The functions that pick a channel go through
 * `handleSelectChannel`, which starts loading the posts, collects the actions that mark both
 * channels and select the new one, and dispatches these as one batch. The marking actions come
 * from the state before the switch, which still names the channel being left. They can also be
 * dispatched without a switch, as after a reconnect.
 */
import type {AsyncAction} from '@/actions/frame';
import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/channel_posts';
import {isShownInTeam} from '@/actions/sidebar/channel_visibility';
import {handleNotViewingGlobalThreadsScreen} from '@/actions/threads/threads';
import {fetchAppBindings} from '@/apps/fetch_bindings';
import {getMsgCountInChannel, isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {type Action, batchActions} from '@/store/actions';
import {appsEnabled} from '@/store/selectors/apps';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getRedirectChannelForTeam} from '@/store/selectors/default_channel';
import {getRecentPostsChunkInChannel} from '@/store/selectors/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {isManuallyUnread} from '@/store/selectors/unreads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {lastChannelIdForTeam} from './channel_records';
import {setChannelRetryFailed, setLoadMorePostsVisible} from './channel_view';
import {readOnLeaving, readRecords, viewedRecords} from './reading_records';

/**
 * What the store learns when the user comes to a channel from another. Unless it knows already, the server is told, and
 * nobody waits for it. A channel that the user marked as unread stays so when it is left.
 */
export const markAsViewedAndReadBatch =
    (channelId: string, previousChannelId?: string, markOnServer = true): Thunk<Action[]> =>
    (_dispatch, getState, {client}) => {
        const state = getState();
        // The server and the records below both get `left` instead of `previousChannelId`, so they
        // agree on whether the channel left behind counts as read.
        const left = readOnLeaving(state, previousChannelId);
        if (markOnServer) {
            // Not awaited, and a failure is dropped: the actions are returned at once and don't
            // depend on the answer.
            client.viewMyChannel(channelId, left).catch(() => undefined);
        }
        const channel = getAllChannels(state)[channelId];
        const member = getMyChannelMember(state, channelId);
        const counts: Action[] = [];
        // Counted from the state in which the read records below are not applied yet. Afterwards,
        // the number of messages that were new on arrival could not be worked out from the store.
        if (channel && member) {
            const count = getMsgCountInChannel(isCollapsedThreadsEnabled(state), channel, member);
            counts.push({type: 'SET_UNREAD_MSG_COUNT', data: {channelId, count}});
        }
        return [
            ...viewedRecords(state, channelId),
            ...counts,
            ...readRecords(state, channelId),
            ...viewedRecords(state, left),
            ...readRecords(state, left),
        ];
    };

/**
 * Applies the batch at once instead of returning it. An omitted `markOnServer` is passed on as
 * undefined, which the default parameter there turns into true.
 */
export const markChannelViewedAndRead =
    (channelId: string, previousChannelId?: string, markOnServer?: boolean): AsyncAction =>
    async dispatch => {
        const actions = dispatch(markAsViewedAndReadBatch(channelId, previousChannelId, markOnServer));
        dispatch(batchActions(actions, 'BATCH_MARK_CHANNEL_VIEWED_AND_READ'));
        return {data: true};
    };

export const markChannelViewedAndReadOnReconnect =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        // Marking the channel as read here would undo the user's own choice to keep it unread.
        if (!isManuallyUnread(getState(), channelId)) {
            dispatch(markChannelViewedAndRead(channelId));
        }
    };

/**
 * With an empty display name, a channel named "garden" gives "Channel: garden", but a direct one
 * gives "Channel: Direct Channel", without its name.
 */
const describe = ({display_name, name, type}: ChannelRecord) =>
    `Channel: ${display_name || (isDirectChannel({type}) ? 'Direct Channel' : name)}`;

/** Puts a channel on the screen. What the screen was told of the one before holds no longer. */
export function selectRecords(state: GlobalState, channel: ChannelRecord): Action[] {
    const member = getMyChannelMember(state, channel.id);
    // A channel with an empty `team_id` opens within the current team.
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
        // An id that the store does not know changes nothing and still counts as success. The
        // functions below rely on this when they have no channel to offer.
        if (!channel) {
            return {data: true};
        }
        PerfMarkerRecorder.start([PERF_MARKERS.CHANNEL_RENDER], Date.now(), [describe(channel)]);
        // Not awaited, so the result says nothing about whether the posts have loaded.
        dispatch(loadPostsIfNecessaryWithRetry(channelId));

        const current = getCurrentChannelId(state);
        // Opening the current channel again must not treat it as left, too. From "a" to "b", the
        // previous channel is "a"; from "a" to "a", it is empty.
        const actions = dispatch(markAsViewedAndReadBatch(channelId, current === channelId ? '' : current));
        actions.push(...selectRecords(state, channel));
        if (getViewingGlobalThreads(state)) {
            // Joins the batch so that the threads screen and the channel change in the same store
            // update.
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
        // With collapsed threads on and the global threads on the screen, opening a channel would
        // take the user away from there.
        if (!(isCollapsedThreadsEnabled(state) && getViewingGlobalThreads(state))) {
            await dispatch(handleSelectChannel(lastChannelIdForTeam(state, teamId)));
        }
    };

/**
 * Without a redirect channel, the id is empty and `handleSelectChannel` opens nothing.
 */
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
        // Takes the second entry: from `['b', 'a']`, it is "a". A shorter or missing list leads to
        // the default channel.
        const channelId = state.views.team.lastChannelForTeam[teamId]?.[1] ?? '';
        const channel = getAllChannels(state)[channelId];
        if (channel && !isArchivedChannel(channel) && isShownInTeam(state, teamId, channelId)) {
            await dispatch(handleSelectChannel(channelId));
        } else {
            await dispatch(selectDefaultChannel(teamId));
        }
    };
