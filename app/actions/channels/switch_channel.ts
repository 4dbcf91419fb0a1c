import {isOnline} from '@platform/network';
import {watchWriting} from '@/actions/drafts/watch_writing';
import {ensureLoaded, startLoad} from '@/actions/loads';
import {getChannelSinceValue} from '@/actions/posts/loading/channel_since';
import {channelPosts} from '@/actions/posts/loading/load_channel_posts';
import type {AsyncAction} from '@/actions/server_call';
import {handleNotViewingGlobalThreadsScreen} from '@/actions/threads/threads_screen';
import {appBindings} from '@/apps/fetch_bindings';
import {isArchivedChannel, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {isGuestUser} from '@/model/roles/roles';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {perServices} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {appsEnabled} from '@/store/selectors/apps';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {
    getRedirectChannelForTeam,
    isChannelShownInTeam,
    lastChannelIdForTeam,
} from '@/store/selectors/channels/default_channel';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {getPostIdsInChannel, getRecentPostsChunkInChannel} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';
import {selectChannel, setChannelDisplayName, setChannelRetryFailed, setLoadMorePostsVisible} from './channel_view';
import {keepUnseen} from './keep_unseen';
import {loadedTeamsOf} from './loaded_teams';
import {markAsViewedAndReadBatch, readVisibleChannel} from './mark_channel_read';
import {openedChannelOf, seesNewestPosts} from './opened_channel';
import {saveViewTime} from './save_view_time';

/*
 * This folder holds everything the user does with channels. This file opens a channel: `handleSelectChannel` is the
 * only way to do that. Loading, joining, reading and editing channels are in files of their own.
 */

const getMarkerText = ({display_name, name, type}: ChannelRecord) =>
    `Channel: ${display_name || (isDirectChannel({type}) ? 'Direct Channel' : name)}`;

interface Destination {
    /** Defaults to the channel's team, or the current team for direct and group channels. */
    teamId?: string;
    /** Leaves the global threads screen open in front of the channel, which is not marked as read then. */
    keepsThreadsOpen?: boolean;
    /** Keeps the channel unread if the user has marked it as unread. */
    keepsUnread?: boolean;
    /** A thread opens in front of the channel, which is marked as read when the thread closes. */
    opensThread?: boolean;
}

const showChannel = (state: GlobalState, channel: ChannelRecord, teamId: string): Action[] => [
    ...(teamId === getCurrentTeamId(state) ? [] : [{type: 'SELECT_TEAM', data: teamId} as const]),
    selectChannel(channel.id, {
        channel,
        member: getMyChannelMember(state, channel.id),
        teamId,
        collapsedThreads: isCollapsedThreadsEnabled(state),
    }),
    setLoadMorePostsVisible(!getRecentPostsChunkInChannel(state, channel.id)?.oldest),
    setChannelRetryFailed(false),
];

/**
 * Whether the store has all posts of a channel, as far as the app knows. False while it connects, for example after a tap
 * on a notification of a new post, and until the time of the channel's last post is up to date.
 */
const hasNewestPosts =
    ({id, last_post_at}: ChannelRecord, teamId: string): Thunk<boolean> =>
    (_dispatch, getState, services) => {
        const state = getState();
        const ids = getPostIdsInChannel(state, id);
        const isUpToDate = state.websocket.connected && loadedTeamsOf(services).has(teamId);
        return (isUpToDate || !isOnline()) && ids !== null && getChannelSinceValue(state, id, ids) >= last_post_at;
    };

/**
 * Opens a channel, and its team if another one is open, in place of the global threads screen. Shows the stored posts at
 * once, and marks the channel as read. If posts are missing or the app is in the background, it is read once these are
 * loaded and the user returns. Does nothing if the store lacks the channel.
 */
export const handleSelectChannel =
    (channelId: string, destination: Destination = {}): AsyncAction =>
    async (dispatch, getState, services) => {
        const {teamId = '', keepsThreadsOpen = false, opensThread = false, keepsUnread = opensThread} = destination;
        const state = getState();
        const channel = getAllChannels(state)[channelId];
        if (!channel) {
            return {data: true};
        }
        PerfMarkerRecorder.start([PERF_MARKERS.CHANNEL_RENDER], Date.now(), [getMarkerText(channel)]);
        // Events keep the posts of the current channel up to date once its screen has loaded them.
        const load = channelId === getCurrentChannelId(state) ? ensureLoaded : startLoad;
        dispatch(load(channelPosts(channelId)));

        const nextTeamId = teamId || channel.team_id || getCurrentTeamId(state);
        const isViewingThreads = getViewingGlobalThreads(state);
        const isCurrent = !isViewingThreads && channelId === getCurrentChannelId(state);
        const opened = openedChannelOf(services);
        const isMarked = isManuallyUnread(state, channelId);
        if (channelId !== opened.loadedId) {
            opened.loadedId = dispatch(hasNewestPosts(channel, nextTeamId)) ? channelId : '';
        }
        if (isCurrent && channelId === opened.id && nextTeamId === getCurrentTeamId(state)) {
            dispatch(setChannelDisplayName());
            if (!keepsUnread && isMarked) {
                dispatch({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
            }
            dispatch(readVisibleChannel());
            return {data: true};
        }

        // Another channel opens at its newest end.
        opened.isAtEnd ||= !isCurrent;
        const actions = showChannel(state, channel, nextTeamId);
        if (!(isViewingThreads && keepsThreadsOpen)) {
            opened.id = channelId;
            actions.push(handleNotViewingGlobalThreadsScreen());
            if (isMarked && !keepsUnread) {
                actions.push({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
            }
            if (!opensThread && !(isMarked && keepsUnread) && dispatch(seesNewestPosts(channelId))) {
                actions.push(...dispatch(markAsViewedAndReadBatch(channelId)));
            }
        }
        dispatch(batchActions(actions, 'BATCH_SWITCH_CHANNEL'));
        dispatch(keepUnseen(getCurrentChannelId(state)));
        if (isConversation(channel)) {
            dispatch(saveViewTime(channelId));
        }
        if (appsEnabled(state)) {
            dispatch(load(appBindings(getCurrentUserId(state), channelId)));
        }
        return {data: true};
    };

/**
 * Opens a channel. If the id is empty, closes the current channel of a guest, who may have no channel left. All other
 * users have a default channel, which is only not loaded yet.
 */
const openOrClose =
    (channelId: string, destination?: Destination): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        if (channelId) {
            await dispatch(handleSelectChannel(channelId, destination));
        } else if (isGuestUser(getCurrentUser(getState()))) {
            dispatch(selectChannel(''));
        }
    };

/**
 * Opens the channel that the user last viewed in a team, or else its default channel. One that the user has marked as
 * unread stays so. Does nothing on the global threads screen.
 */
export const selectInitialChannel =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        if (!(isCollapsedThreadsEnabled(state) && getViewingGlobalThreads(state))) {
            await dispatch(openOrClose(lastChannelIdForTeam(state, teamId), {keepsUnread: true}));
        }
    };

/** Opens the default channel of a team, or another one if that is closed to the user or not stored. */
export const selectDefaultChannel =
    (teamId: string, keepsThreadsOpen = false): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const channelId = getRedirectChannelForTeam(getState(), teamId)?.id ?? '';
        await dispatch(openOrClose(channelId, {keepsThreadsOpen}));
    };

/**
 * Call this when the user leaves a channel or can no longer read it. Opens the default channel if this one is open, or
 * with `reset`. The team no longer reopens the channel as the last one viewed.
 */
export const replaceChannel =
    (channelId: string, reset = false): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const teamId = getCurrentTeamId(getState());
        dispatch({type: 'REMOVE_LAST_CHANNEL_FOR_TEAM', data: {teamId, channelId}});
        if (reset || channelId === getCurrentChannelId(getState())) {
            await dispatch(selectDefaultChannel(teamId, true));
        }
    };

/** Goes back to the channel before the current one, or to the default channel if that one is archived or left. */
export const selectPenultimateChannel =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        const channelId = state.views.team.lastChannelForTeam[teamId]?.[1] ?? '';
        const channel = getAllChannels(state)[channelId];
        if (channel && !isArchivedChannel(channel) && isChannelShownInTeam(state, teamId, channelId)) {
            await dispatch(handleSelectChannel(channelId));
        } else if (getRedirectChannelForTeam(state, teamId)?.delete_at) {
            // A guest may have only archived channels.
            await dispatch(openOrClose(''));
        } else {
            await dispatch(selectDefaultChannel(teamId));
        }
    };

/**
 * Returns a function that tells whether the user has stayed in the current channel, or on the global threads screen.
 * True if no channel is open yet.
 */
export const watchPlace = (): Thunk<() => boolean> => (_dispatch, getState) => {
    const before = getState();
    const isSame = (get: (state: GlobalState) => unknown) => get(before) === get(getState());
    return () => !getCurrentChannelId(before) || (isSame(getCurrentChannelId) && isSame(getViewingGlobalThreads));
};

const latestNavigationOf = perServices('latest navigation', latestOnly);

/**
 * Call this before requests that end in opening a channel. The returned function tells whether to open it: not if the
 * user has opened another channel or the global threads screen, followed another link, or gone on writing since: the rest
 * of the sentence would be lost, or go to other people. Screens that the user can close meanwhile pass `isWanted`.
 */
export const startNavigation =
    (isWanted = () => true): Thunk<() => boolean> =>
    (dispatch, _getState, services) => {
        const isLatest = latestNavigationOf(services)();
        const isInPlace = dispatch(watchPlace());
        const isWriting = dispatch(watchWriting());
        return () => isWanted() && isLatest() && isInPlace() && !isWriting();
    };
