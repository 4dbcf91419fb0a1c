import {currentAppState} from '@platform/app_state';
import {
    endRestoredUnread,
    leaveVisibleChannel,
    skipReadElsewhere,
    watchReadRequest,
} from '@/actions/posts/restore_unread';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import {untilAnswered} from '@/actions/until_answered';
import type {Client} from '@/client/client';
import {getMsgCountInChannel, getUnread} from '@/model/channels/unread_counts';
import type {PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {marksChannelRead} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {setUnreadMessageCount} from './channel_view';
import {recountChannel} from './load_channel';
import {isChannelBeingRead, openedChannelOf} from './opened_channel';
import {newPostsCounted} from './update_unread_counts';
import {recordReading, runningReportsOf, type ViewReport} from './view_reports';

/**
 * Whether posts have arrived since the user left the channel or the app, or the user has marked it as unread. This is no
 * thunk, because the promise of a thunk doesn't reject when the request fails.
 */
async function isUnreadAgain(id: string, client: Client, getState: () => GlobalState): Promise<boolean> {
    const isOpen = () => id === getVisibleChannelId(getState()) && currentAppState() === 'active';
    if (isManuallyUnread(getState(), id)) {
        return true;
    }
    if (isOpen() || !getMyChannelMember(getState(), id)) {
        return false;
    }
    const {total_msg_count} = await client.getChannel(id);
    const {msg_count = total_msg_count} = getMyChannelMember(getState(), id) ?? {};
    return total_msg_count > msg_count && !isOpen();
}

/** Reports the channel as viewed. Views during a running request are merged into one follow-up request. */
const reportView =
    (channelId: string, previousChannelId: string): Thunk =>
    (dispatch, getState, services) => {
        const reports = runningReportsOf(services);
        const running = [...reports].find(report => report.channelId === channelId);
        if (running && !previousChannelId) {
            running.isOutdated = true;
            return;
        }
        let isFirst = true;
        const view = async (client: Client): Promise<unknown> => {
            if (isFirst) {
                await dispatch(skipReadElsewhere(channelId));
            }
            // A later request would also mark the posts as read that have arrived since the user left a channel.
            const ids = [report.channelId, report.previousChannelId].filter(Boolean);
            const unread = isFirst ? [] : await Promise.all(ids.map(id => isUnreadAgain(id, client, getState)));
            isFirst = false;
            const [id, previousId = ''] = ids.filter((_, index) => !unread[index]);
            for (const unreadId of ids.filter((_, index) => unread[index])) {
                dispatch(recountChannel(unreadId));
            }
            if (!id) {
                return true;
            }
            const endReading = dispatch(watchReadRequest(id));
            return client.viewMyChannel(id, previousId).finally(endReading);
        };
        const send = async () => {
            do {
                report.isOutdated = false;
                dispatch(recordReading(channelId));
                dispatch(recordReading(report.previousChannelId));
                await dispatch(withRetry(callServer(view, {report: false}), untilAnswered()));
                for (const id of [channelId, report.previousChannelId].filter(Boolean)) {
                    dispatch(recountTeamOf(id));
                }
                report.previousChannelId = '';
            } while (report.isOutdated && !isManuallyUnread(getState(), channelId));
            reports.delete(report);
        };
        const report: ViewReport = {channelId, previousChannelId, isOutdated: false, done: Promise.resolve()};
        reports.add(report);
        report.done = send();
    };

/**
 * Returns the id of the previous channel if leaving it marks it as read. Returns "" if the user has marked it as
 * unread, or if it is the same channel.
 */
export const getReadPreviousChannel = (state: GlobalState, channelId: string, previousChannelId: string): string =>
    previousChannelId === channelId || isManuallyUnread(state, previousChannelId) ? '' : previousChannelId;

/** Returns the action that stores the number of unread posts for the button that leads to these, if there are any. */
export function unreadCountStored(state: GlobalState, channelId: string): Action[] {
    const mine = getMyChannelWithMember(state, channelId);
    const count = mine && getMsgCountInChannel(isCollapsedThreadsEnabled(state), mine.channel, mine.member);
    return count ? [setUnreadMessageCount(state, channelId, count)] : [];
}

/**
 * Returns the actions that mark a channel as viewed and read, and the previous one too unless the user has marked it as
 * unread. They also store the number of unread posts for the button that leads to these. Reports the view to the server
 * without waiting, unless `markOnServer` is false.
 */
export const markAsViewedAndReadBatch =
    (channelId: string, previousChannelId = '', markOnServer = true): Thunk<Action[]> =>
    (dispatch, getState) => {
        const state = getState();
        const previousId = getReadPreviousChannel(state, channelId, previousChannelId);
        if (markOnServer) {
            dispatch(reportView(channelId, previousId));
        }
        return [
            // Each new post marks the open channel as read. The count stays, as older posts may not have been in view.
            ...unreadCountStored(state, channelId),
            ...[channelId, previousId]
                .filter(Boolean)
                .map(id => ({type: 'CHANNEL_READ', data: {channelId: id}}) as const),
        ];
    };

/** Marks a channel as viewed and read. The arguments are those of `markAsViewedAndReadBatch`. */
export const markChannelViewedAndRead =
    (channelId: string, previousChannelId?: string, markOnServer?: boolean): AsyncAction =>
    async dispatch => {
        const actions = dispatch(markAsViewedAndReadBatch(channelId, previousChannelId, markOnServer));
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

/** Marks the visible channel as read if posts have arrived while the user did not see it. */
export const readVisibleChannel = (): Thunk => (dispatch, getState) => {
    const state = getState();
    const mine = getMyChannelWithMember(state, getVisibleChannelId(state));
    const hasCollapsedThreads = isCollapsedThreadsEnabled(state);
    if (
        mine &&
        (getMsgCountInChannel(hasCollapsedThreads, mine.channel, mine.member) ||
            getUnread(mine.channel, mine.member, hasCollapsedThreads).mentions)
    ) {
        dispatch(markChannelViewedAndReadOnReconnect(mine.channel.id));
    }
};

/**
 * Call this when the user has opened a channel, or no other screen covers it any more. Marks as read what has arrived
 * meanwhile.
 */
export const returnToVisibleChannel = (): Thunk<Promise<void>> => async dispatch => {
    await dispatch(endRestoredUnread());
    dispatch(readVisibleChannel());
};

/**
 * Call this when another screen covers the current channel, or no longer does. Posts that arrive meanwhile stay unread
 * until the user sees the channel again.
 */
export const setChannelCovered =
    (isCovered: boolean): Thunk =>
    dispatch => {
        if (isCovered) {
            dispatch(leaveVisibleChannel());
        }
        dispatch({type: 'SET_CHANNEL_COVERED', data: isCovered});
        dispatch(returnToVisibleChannel());
    };

/**
 * Call this when the newest posts of the current channel are loaded. Returns the actions that mark it as read if the
 * user has opened it and not seen these posts before.
 */
export const readLoadedChannel =
    (channelId: string, posts: PostRecord[]): Thunk<Action[]> =>
    (dispatch, getState, services) => {
        const opened = openedChannelOf(services);
        const isFirst = opened.loadedId !== channelId;
        opened.loadedId = channelId;
        if (!isFirst || !dispatch(isChannelBeingRead(channelId))) {
            return [];
        }
        // The stored counts may be older than the posts. The user may have answered some of them on another device.
        const state = getState();
        const newPosts = posts.filter(post => !post.delete_at).map(post => ({post}));
        const countedUntil = getStoredChannel(state, channelId)?.last_post_at ?? 0;
        const own = posts.filter(post => post.create_at > countedUntil && marksChannelRead(state, post));
        const until = Math.max(...own.map(post => post.create_at));
        const counted: Action[] = [
            ...newPostsCounted(state, channelId, newPosts),
            ...(own.length ? [{type: 'CHANNEL_READ', data: {channelId, until}} as const] : []),
        ];
        dispatch(batchActions(counted, 'BATCH_COUNT_LOADED_POSTS', true));
        return dispatch(markAsViewedAndReadBatch(channelId));
    };
