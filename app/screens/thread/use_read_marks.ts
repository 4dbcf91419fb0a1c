import {currentAppState, onAppStateChange} from '@platform/app_state';
import {type RefObject, useEffect, useLayoutEffect, useRef, useSyncExternalStore} from 'react';
import {setThreadInView} from '@/actions/channels/mark_channel_read';
import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {markThreadRead, updateThreadLastViewedAt} from '@/actions/threads/read_thread';
import {useIsOnTop} from '@/navigation/screen_context';
import {useSelector, useStore} from '@/store/react';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThread} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

const markRead =
    (channelId: string, rootId: string): Thunk =>
    dispatch => {
        dispatch(clearChannelNotifications(channelId, rootId));
        dispatch(markThreadRead(rootId));
    };

const getFollowed = (state: GlobalState, rootId: string) => {
    const thread = isCollapsedThreadsEnabled(state) ? getThread(state, rootId, true) : null;
    return thread?.is_following ? thread : undefined;
};

interface ReadThread {
    channelId: string;
    rootId: string;
    /** Whether all replies are loaded, and the list is at its newest end. */
    isAtEnd: boolean;
    /** Whether the user has seen all listed replies. */
    isAllSeen: RefObject<boolean>;
}

/**
 * Marks a followed thread as read and removes its notifications whenever its list is at the newest end, in a visible app. The
 * line above the new replies stays in place. Once the user has seen them all, the next reply that they don't see arrive
 * moves it.
 */
export function useReadMarks({channelId, rootId, isAtEnd, isAllSeen}: ReadThread): void {
    const {dispatch, getState} = useStore();
    const isOnTop = useIsOnTop();
    const isActive = useSyncExternalStore(onAppStateChange, currentAppState) === 'active';
    const isReading = isAtEnd && isOnTop && isActive;
    // Ignores pending replies: the server would mark the thread as read at a time before the reply.
    const lastReplyAt = useSelector(state => getThread(state, rootId, true)?.last_reply_at ?? 0);
    const readUntil = useRef(lastReplyAt);
    /** The time of the connection over which the last replies arrived. */
    const connectedAt = useRef(getState().websocket.lastConnectAt);
    const isFollowed = useSelector(state => getFollowed(state, rootId) !== undefined);
    /** The time of the line above the new replies when the user did not follow the thread. */
    const lineBefore = useRef<number>(undefined);

    useEffect(() => {
        const line = getState().views.threads.lastViewedAt[rootId] ?? 0;
        const thread = isFollowed && getThread(getState(), rootId, true);
        if (!thread) {
            lineBefore.current = line;
            return;
        }
        const {last_viewed_at = 0, last_reply_at = 0, unread_mentions, unread_replies} = thread;
        if (line !== (lineBefore.current ?? line)) {
            // The user has marked a reply as unread, which also follows the thread.
            readUntil.current = last_reply_at;
            return;
        }
        // Keeps the line above the new replies in place when the thread is marked as read. 0 would mean that there is
        // no such time.
        dispatch(updateThreadLastViewedAt(rootId, last_viewed_at || 1));
        if (last_viewed_at < last_reply_at || unread_mentions || unread_replies) {
            readUntil.current = 0;
        }
    }, [dispatch, getState, rootId, isFollowed]);

    useEffect(() => {
        if (!isFollowed || lastReplyAt <= readUntil.current) {
            return;
        }
        const {lastConnectAt} = getState().websocket;
        if (isAllSeen.current && readUntil.current && !(isReading && connectedAt.current === lastConnectAt)) {
            dispatch(updateThreadLastViewedAt(rootId, readUntil.current + 1));
            isAllSeen.current = false;
        }
        connectedAt.current = lastConnectAt;
        if (isReading) {
            readUntil.current = lastReplyAt;
            dispatch(markRead(channelId, rootId));
        }
    }, [dispatch, getState, channelId, rootId, isReading, isAllSeen, isFollowed, lastReplyAt]);

    useLayoutEffect(() => {
        if (!isReading) {
            return undefined;
        }
        dispatch(setThreadInView(rootId, true));
        return () => dispatch(setThreadInView(rootId, false));
    }, [dispatch, rootId, isReading]);
}
