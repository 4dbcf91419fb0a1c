import {isChannelBeingRead} from '@/actions/channels/opened_channel';
import {callServer} from '@/actions/server_call';
import {isOwnMessage, newestTime, shouldIgnorePost} from '@/model/posts/posts';
import {perServices} from '@/services';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel, isReadInThread} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {setUnreadInChannel} from './mark_post_unread';

/** After this many milliseconds, a request on a bad line counts as late. */
const LATE = 3000;

/** The time of the newest post that the user may have seen in each channel. */
const seenTimesOf = perServices('seen posts', () => new Map<string, number>());

/** Marks what others wrote in a channel since the user left it as unread. */
const restoreUnread =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const seenAt = seenTimesOf(services).get(channelId);
        if (!seenAt || dispatch(isChannelBeingRead(channelId))) {
            return;
        }
        const {data} = await dispatch(callServer(client => client.getPostsSince(channelId, seenAt), {report: false}));
        const state = getState();
        const userId = getCurrentUserId(state);
        const missed = Object.values(data?.posts ?? {})
            .filter(post => post.create_at > seenAt && !post.delete_at && !isReadInThread(state, post))
            .filter(post => !isOwnMessage(userId, post) && !shouldIgnorePost(post))
            .sort((a, b) => a.create_at - b.create_at);
        const isSeen = seenAt !== seenTimesOf(services).get(channelId) || dispatch(isChannelBeingRead(channelId));
        if (missed[0] && !isSeen) {
            dispatch(setUnreadInChannel(userId, missed[0]));
        }
    };

/**
 * Call this before a request that makes the server count channels as read, and the returned function after it. The server
 * counts all posts until the request arrives. If that took long, the user may have left a channel before the last ones:
 * these become unread again.
 */
export const watchReading =
    (channelIds: string[]): Thunk<() => void> =>
    (dispatch, getState, services) => {
        const begunAt = Date.now();
        const state = getState();
        for (const id of channelIds) {
            const seenAt = newestTime(getAllPosts(state), getPostIdsInChannel(state, id) ?? []);
            seenTimesOf(services).set(id, seenAt);
        }
        return () => {
            if (Date.now() - begunAt > LATE) {
                for (const id of channelIds) {
                    dispatch(restoreUnread(id));
                }
            }
        };
    };
