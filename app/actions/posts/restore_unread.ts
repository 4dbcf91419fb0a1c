import {fetchMyChannelMember} from '@/actions/channels/load_channel';
import {openedChannelOf} from '@/actions/channels/opened_channel';
import {callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import {findPosts, isOwnMessage, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel, isReadInThread} from '@/store/selectors/posts/posts';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {Thunk} from '@/store/store';
import {getChannelSinceValue} from './loading/channel_since';
import {markedHereOf, setUnreadInChannel} from './mark_post_unread';

/*
 * Marks posts as unread again that the server counts as read, although the user has not seen them. A request that marks a
 * channel as read, or sends a message to it, counts for all posts until it arrives. On a bad line, the user may have left
 * the channel before the last ones.
 */

/** After this time, a request on a bad line counts as late. */
const LATE_MS = 1000;

interface Seen {
    /** The stored posts. */
    ids: readonly string[];
    /** The time since which others may be missing. */
    since: number;
    /** Set if the app only sends to the channel, which the user has not opened since its start. */
    isUnopened?: boolean;
}

/** The posts that the user may have seen, for each channel that this device has marked as read. */
const seenOf = perServices('seen posts', () => new Map<string, Seen>());

interface Reading {
    /** The latest time by the server's clock. */
    time: number;
    /** `lastConnectAt` at that time. If it has changed since, messages may have been read elsewhere. */
    connectedAt: number;
}

/** When this device has last marked each channel as read. */
const readHereOf = perServices('channels read here', () => new Map<string, Reading>());

/** The ids of the posts that this device has sent. */
const sentHereOf = perServices('posts sent here', () => new Set<string>());

interface Restored {
    /** The first post that became unread again. */
    post: PostRecord;
    isAnswered: Promise<unknown>;
}

/** The posts that this device has marked as unread again without being asked, by channel. */
const restoredOf = perServices('posts marked as unread again', () => new Map<string, Restored>());

const recordSeen =
    (channelId: string): Thunk =>
    (_dispatch, getState, services) => {
        const state = getState();
        const ids = getPostIdsInChannel(state, channelId) ?? [];
        seenOf(services).set(channelId, {ids, since: getChannelSinceValue(state, channelId, ids)});
    };

/**
 * Marks as unread what others wrote after the user had left a channel, if the server counts it as read. Does nothing if
 * the user has read the channel on another device since.
 */
const restoreUnread =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const seen = seenOf(services).get(channelId);
        if (!seen?.since) {
            return;
        }
        const isMissed = () =>
            seen === seenOf(services).get(channelId) && channelId !== getVisibleChannelId(getState());
        const request = callServer(
            async client => ({
                list: await client.getPostsSince(channelId, seen.since),
                member: await client.getMyChannelMember(channelId),
            }),
            {report: false},
        );
        const {data} = await dispatch(withRetry(request, untilAnswered(isMissed)));
        const state = getState();
        const userId = getCurrentUserId(state);
        const missed = Object.values(data?.list.posts ?? {})
            .filter(post => post.create_at > seen.since && !seen.ids.includes(post.id))
            .filter(post => !post.delete_at && !isReadInThread(state, post));
        // The user has read what was there before an own message from another device.
        const answers = missed.filter(post => isOwnMessage(userId, post) && !sentHereOf(services).has(post.id));
        const answeredAt = Math.max(0, ...answers.map(post => post.create_at));
        const [first] = missed
            .filter(post => post.create_at > answeredAt && !isOwnMessage(userId, post) && !shouldIgnorePost(post))
            .sort((a, b) => a.create_at - b.create_at);
        const viewedAt = data?.member.last_viewed_at ?? 0;
        const isOwnView = viewedAt <= (readHereOf(services).get(channelId)?.time ?? 0);
        if (first && first.create_at <= viewedAt && isOwnView && isMissed()) {
            restoredOf(services).set(channelId, {
                post: first,
                isAnswered: dispatch(setUnreadInChannel(userId, first)),
            });
        }
    };

/**
 * Call this before reporting that the user reads a channel. After a reconnect, messages that the user has read on another
 * device meanwhile no longer count as new.
 */
export const skipReadElsewhere =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const last = readHereOf(services).get(channelId);
        if (!last || last.connectedAt >= getState().websocket.lastConnectAt) {
            return;
        }
        const {data: member} = await dispatch(fetchMyChannelMember(channelId));
        const viewedAt = member?.last_viewed_at ?? 0;
        // Messages that this device has sent also count as reading.
        if (viewedAt > last.time) {
            const state = getState();
            const userId = getCurrentUserId(state);
            const {length: count} = findPosts(getAllPosts(state), getPostIdsInChannel(state, channelId) ?? []).filter(
                post => post.create_at > viewedAt && !isOwnMessage(userId, post) && !shouldIgnorePost(post),
            );
            dispatch({type: 'SET_UNREAD_MSG_COUNT', data: {channelId, count: 0, viewedAt}});
            dispatch({type: 'SET_UNREAD_MSG_COUNT', data: {channelId, count}});
        }
    };

/**
 * Call this before a request that makes the server count a channel as read, and the returned function after it, with the id
 * of the post if the request has sent one.
 */
export const watchReadRequest =
    (channelId: string): Thunk<(sentId?: string) => void> =>
    (dispatch, getState, services) => {
        const {client} = services;
        const begunAt = Date.now();
        if (channelId === getVisibleChannelId(getState()) || !seenOf(services).has(channelId)) {
            dispatch(recordSeen(channelId));
        }
        return sentId => {
            if (sentId) {
                sentHereOf(services).add(sentId);
            }
            readHereOf(services).set(channelId, {
                time: client.getLatestTime(client.now()),
                connectedAt: getState().websocket.lastConnectAt,
            });
            const isLate = Date.now() - begunAt > LATE_MS || seenOf(services).get(channelId)?.isUnopened;
            if (isLate && channelId !== getVisibleChannelId(getState())) {
                dispatch(restoreUnread(channelId));
            }
        };
    };

/**
 * Call this before the app sends messages of an earlier session. The server then counts their channel as read: what the
 * user has not read on any device becomes unread again, unless the channel was opened since the start.
 */
export const keepUnopenedUnread =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const isOpened = () => channelId === getVisibleChannelId(getState()) || seenOf(services).has(channelId);
        if (isOpened()) {
            return;
        }
        const {data} = await dispatch(callServer(client => client.getMyChannelMember(channelId), {report: false}));
        const since = (data ?? getMyChannelMember(getState(), channelId))?.last_viewed_at ?? 0;
        if (!isOpened()) {
            seenOf(services).set(channelId, {ids: [], since, isUnopened: true});
        }
    };

/**
 * Call this when the user leaves the visible channel, or another screen covers it. After an outage, posts may be missing
 * there that the server already counts as read: these become unread again.
 */
export const leaveVisibleChannel = (): Thunk => (dispatch, getState, services) => {
    const channelId = getVisibleChannelId(getState());
    if (seenOf(services).has(channelId)) {
        dispatch(recordSeen(channelId));
        const {connected, lastDisconnectAt} = getState().websocket;
        if (lastDisconnectAt && !(connected && channelId === openedChannelOf(services).loadedId)) {
            // By then, the channel is no longer visible.
            setTimeout(() => dispatch(restoreUnread(channelId)));
        }
    }
};

/**
 * Lets the visible channel count as read again if `restoreUnread` has marked it as unread. A channel that the user has
 * marked stays unread.
 */
export const endRestoredUnread = (): Thunk<Promise<void>> => async (dispatch, getState, services) => {
    const channelId = getVisibleChannelId(getState());
    const restored = restoredOf(services).get(channelId);
    // The server's answer marks the channel once more.
    await restored?.isAnswered;
    const isLastMark = restored && restored.post === markedHereOf(services).get(channelId);
    if (isLastMark && channelId === getVisibleChannelId(getState())) {
        dispatch({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
    }
};
