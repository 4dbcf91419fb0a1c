import {currentAppState, onAppStateChange} from '@platform/app_state';
import {useEffect, useRef} from 'react';
import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {markThreadRead, updateThreadLastViewedAt} from '@/actions/threads/threads';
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
    /** Whether all replies are there to be read. */
    isLoaded: boolean;
}

/**
 * Tells the server what the user reads: a followed thread when it opens with something new, and each reply that arrives
 * while the thread is in sight.
 */
export function useReadMarks({channelId, rootId, isLoaded}: ReadThread): void {
    const {dispatch, getState} = useStore();
    // A message that is still being sent has no place among the replies: a mark set now would lie before it.
    const lastReplyAt = useSelector(state => getThread(state, rootId, true)?.last_reply_at ?? 0);
    const seenUntil = useRef(lastReplyAt);
    const isFollowed = useSelector(state => getFollowed(state, rootId) !== undefined);

    useEffect(() => {
        const thread = isFollowed && getThread(getState(), rootId, true);
        if (!thread) {
            return;
        }
        const {last_viewed_at = 0, last_reply_at = 0, unread_mentions, unread_replies} = thread;
        // The line before the new replies stays where it is while the server's mark moves. 0 would count as no mark.
        dispatch(updateThreadLastViewedAt(rootId, last_viewed_at || 1));
        if (last_viewed_at < last_reply_at || unread_mentions || unread_replies) {
            seenUntil.current = 0;
        }
    }, [dispatch, getState, rootId, isFollowed]);

    useEffect(() => {
        const see = () => {
            if (isLoaded && isFollowed && currentAppState() === 'active' && lastReplyAt > seenUntil.current) {
                seenUntil.current = lastReplyAt;
                dispatch(markRead(channelId, rootId));
            }
        };
        see();
        return onAppStateChange(see);
    }, [dispatch, channelId, rootId, isLoaded, isFollowed, lastReplyAt]);
}
