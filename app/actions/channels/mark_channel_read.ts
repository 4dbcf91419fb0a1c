import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import {untilAnswered} from '@/actions/until_answered';
import type {Client} from '@/client/client';
import type {PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {countUnseen, getNewMessages, isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {newMessagesLineRemoved, resetUnreadMessageCount} from './channel_view';
import {keepUnseen, watchReadRequest} from './keep_unseen';
import {fetchMyChannelMember} from './load_channel';
import {getUnreadInThread, isChannelBeingRead, openedChannelOf} from './opened_channel';
import {newPostsCounted} from './update_unread_counts';
import {getMarkedReadAt, recordReading, runningReportsOf} from './view_reports';

/*
 * The membership in a channel says until when the user has seen its posts, on any device. New posts stay unread until the
 * user sees the newest end of the channel's list: in a visible app, with no screen or menu above the list. Then the app
 * marks the channel as read. While the user stays there, it does so with each new post.
 *
 * Without collapsed threads, replies are posts of the channel, too. An open thread marks the channel as read if it shows all
 * unread posts.
 *
 * When a message of the user reaches the server, the server counts the whole channel as read. Posts that the user has not
 * seen become unread again: see `keepUnseen`.
 *
 * The line "New Messages" stands where the membership stood before, until the user has seen it and the end of the list.
 * After that, the next unread post moves the line, and a message of the user removes it: see `getNewMessages`.
 */

/** Whether the user has posts or mentions in the channel that they have not seen. */
const hasUnseen = (state: GlobalState, channelId: string): boolean => {
    const {messages, mentions} = countUnseen(state, channelId);
    return messages > 0 || mentions > 0;
};

/** Reports the channel as viewed. Views during a running request are merged into one follow-up request. */
const reportView =
    (channelId: string): Thunk =>
    (dispatch, getState, services) => {
        const reports = runningReportsOf(services);
        const running = reports.get(channelId);
        if (running) {
            running.isOutdated = true;
            return;
        }
        const isUnread = () => hasUnseen(getState(), channelId) || isManuallyUnread(getState(), channelId);
        const getSeenUntil = () => getMyChannelMember(getState(), channelId)?.last_viewed_at ?? 0;
        const report = {isOutdated: false, done: Promise.resolve()};
        const send = async () => {
            do {
                report.isOutdated = false;
                let isRetry = false;
                const view = async (client: Client): Promise<unknown> => {
                    // A retry would also mark posts as read that have arrived since the first attempt. It is not needed if
                    // the user has read the channel on another device.
                    const isWanted =
                        !isRetry ||
                        (!isUnread() && (await client.getMyChannelMember(channelId)).last_viewed_at < getSeenUntil());
                    isRetry = true;
                    if (isWanted) {
                        const endRequest = dispatch(watchReadRequest(channelId));
                        await client.viewMyChannel(channelId, '').finally(endRequest);
                    }
                    return true;
                };
                dispatch(recordReading(channelId));
                await dispatch(withRetry(callServer(view, {report: false}), untilAnswered()));
                dispatch(recountTeamOf(channelId));
            } while (report.isOutdated && !isUnread());
            reports.delete(channelId);
        };
        reports.set(channelId, report);
        report.done = send();
    };

/**
 * Returns the actions that mark a channel as viewed and read, and reports that to the server without waiting. The line above
 * its unread posts and their number stay until the user has seen them all.
 */
export const markAsViewedAndReadBatch =
    (channelId: string): Thunk<Action[]> =>
    (dispatch, getState) => {
        dispatch(reportView(channelId));
        return [
            {type: 'SET_UNREAD_MSG_COUNT', data: {channelId, ...getNewMessages(getState(), channelId)}},
            {type: 'CHANNEL_READ', data: {channelId}},
        ];
    };

/** Marks a channel as viewed and read, and reports that to the server without waiting. */
export const markChannelViewedAndRead =
    (channelId: string): AsyncAction =>
    async dispatch => {
        const actions = dispatch(markAsViewedAndReadBatch(channelId));
        dispatch(batchActions(actions, 'BATCH_MARK_CHANNEL_VIEWED_AND_READ'));
        return {data: true};
    };

/** Marks a channel as viewed and read if the user is reading it. */
export const markChannelViewedAndReadOnReconnect =
    (channelId: string): Thunk =>
    dispatch => {
        if (dispatch(isChannelBeingRead(channelId))) {
            dispatch(markChannelViewedAndRead(channelId));
        }
    };

/**
 * Marks a channel as read if an open thread shows all its unread posts. The line above them stays in the channel, because some
 * may be above the thread's view. Posts that have just arrived need no line: the thread scrolls to them.
 */
export const readChannelInThread =
    (channelId: string, {haveJustArrived = false} = {}): Thunk =>
    (dispatch, getState, {client}) => {
        const unread = hasUnseen(getState(), channelId) ? dispatch(getUnreadInThread(channelId)) : [];
        if (!unread.length) {
            return;
        }
        // After an outage, the missed posts arrive all at once.
        const connectedAt = client.getLatestTime(getState().websocket.lastConnectAt);
        if (haveJustArrived && unread.every(post => post.create_at > connectedAt)) {
            dispatch(reportView(channelId));
            dispatch({type: 'CHANNEL_READ', data: {channelId}});
        } else {
            dispatch(markChannelViewedAndRead(channelId));
        }
        dispatch(clearChannelNotifications(channelId));
    };

/** Call this whenever the user may see the newest posts of the open channel. Marks it as read if some are unread. */
export const readVisibleChannel = (): Thunk => (dispatch, getState) => {
    const channelId = getCurrentChannelId(getState());
    if (hasUnseen(getState(), channelId)) {
        dispatch(markChannelViewedAndReadOnReconnect(channelId));
        dispatch(readChannelInThread(channelId));
    }
};

/** Call this when the user sees the newest replies of a thread, or no longer does. */
export const setThreadInView =
    (rootId: string, isInView: boolean): Thunk =>
    (dispatch, _getState, services) => {
        const {threadsInView} = openedChannelOf(services);
        if (isInView) {
            threadsInView.add(rootId);
            dispatch(readVisibleChannel());
        } else {
            threadsInView.delete(rootId);
        }
    };

/**
 * Call this when the newest posts of the current channel are loaded. Counts those that no event has reported. Returns the
 * actions that mark the channel as read if it has just opened.
 */
export const readLoadedChannel =
    (channelId: string, posts: PostRecord[]): Thunk<Action[]> =>
    (dispatch, getState, services) => {
        const opened = openedChannelOf(services);
        const hasOpened = opened.loadedId !== channelId;
        opened.loadedId = channelId;
        const loaded = posts.filter(post => !post.delete_at).map(post => ({post}));
        const counted = newPostsCounted(getState(), channelId, loaded);
        dispatch(batchActions(counted, 'BATCH_COUNT_LOADED_POSTS', true));
        return hasOpened && dispatch(isChannelBeingRead(channelId))
            ? dispatch(markAsViewedAndReadBatch(channelId))
            : [];
    };

/** Where the list of a channel or thread is. */
export interface ListPlace {
    /** Whether the list is at its newest end, where it follows new posts. */
    isAtEnd: boolean;
    /** Whether the user has seen the line above the new posts. Also true without one. */
    isLineSeen: boolean;
}

/** Call this when the user scrolls the list of the open channel, or its posts change. */
export const handleListMoved =
    (channelId: string, {isAtEnd, isLineSeen}: ListPlace): Thunk =>
    (dispatch, getState, services) => {
        if (channelId !== getCurrentChannelId(getState())) {
            return;
        }
        openedChannelOf(services).isAtEnd = isAtEnd;
        dispatch(readVisibleChannel());
        if (isLineSeen && getState().views.channel.unreadMessageCount[channelId] && !hasUnseen(getState(), channelId)) {
            dispatch(resetUnreadMessageCount(channelId));
        }
    };

/** Returns the actions that mark a channel as read that the user has read on another device. */
export const readElsewhere = (state: GlobalState, channelId: string): Action[] =>
    // If nothing is unread here, the event may be about this device. Posts that it has missed stay unread then.
    hasUnseen(state, channelId) ? [newMessagesLineRemoved(channelId), {type: 'CHANNEL_READ', data: {channelId}}] : [];

/** Marks a channel as read up to the last view on another device, which this one may have missed during an outage. */
export const catchUpWithOtherDevices =
    (channelId: string): AsyncAction =>
    async (dispatch, getState, services) => {
        const {data: member, error} = await dispatch(fetchMyChannelMember(channelId));
        if (!member) {
            return {error};
        }
        const {last_viewed_at: until} = member;
        const seenUntil = getMyChannelMember(getState(), channelId)?.last_viewed_at ?? 0;
        if (until > Math.max(seenUntil, getMarkedReadAt(services, channelId))) {
            if (hasUnseen(getState(), channelId)) {
                dispatch(newMessagesLineRemoved(channelId));
            }
            dispatch({type: 'CHANNEL_READ', data: {channelId, until}});
        }
        return {data: true};
    };

/** Call this when another screen or a drawer covers the current channel, or no longer does. */
export const setChannelCovered =
    (isCovered: boolean): Thunk =>
    (dispatch, getState) => {
        dispatch({type: 'SET_CHANNEL_COVERED', data: isCovered});
        dispatch(readVisibleChannel());
        dispatch(keepUnseen(getCurrentChannelId(getState())));
    };
