import {findPosts, getLastCreateAt, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {emptyFunction} from '@/utils/empty_function';

/**
 * Returns the time since which changes in a channel may be missing in the store. `postIds` are the channel's stored
 * posts. 0 if the channel was never loaded and no post of another user is stored.
 */
export function getChannelSinceValue(state: GlobalState, channelId: string, postIds: string[]): number {
    const fetchedAt = state.views.channel.lastGetPosts[channelId];
    // Events arrive in order, so nothing is missing before the newest post. The user's own posts are stored ahead of
    // them.
    const received = findPosts(getAllPosts(state), postIds).filter(
        post => post.user_id !== getCurrentUserId(state) && !isPostPendingOrFailed(post) && !isPostEphemeral(post),
    );
    const receivedAt = getLastCreateAt(received) || (fetchedAt ?? 0);
    // `fetchedAt` can be ahead of the server's clock, if the server doesn't send its time. Then the newest post counts.
    return fetchedAt && fetchedAt < state.websocket.lastConnectAt ? Math.min(fetchedAt, receivedAt) : receivedAt;
}

/**
 * Looks for new posts that are older than the last load of the channel, which should have had them. Returns the action
 * that makes the load after the next reconnect ask for changes from before these posts, as more may be missing.
 */
export function recordsOfLatePosts(state: GlobalState, channelId: string, arrived: PostRecord[]): Action[] {
    const fetchedAt = state.views.channel.lastGetPosts[channelId] ?? 0;
    const late = arrived.filter(({id, create_at}) => create_at <= fetchedAt && !getPost(state, id));
    const time = Math.min(...late.map(({create_at}) => create_at)) - 1;
    return late.length ? [{type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time}] : [];
}

/**
 * Call this before a request that deletes posts, and the returned function when it has ended. If the app is closed in
 * between, the next start asks for changes from before these posts, and so finds them if the server still has them.
 */
export const expectReturnOf =
    (channelId: string, posts: PostRecord[]): Thunk<() => void> =>
    (dispatch, getState) => {
        const getTime = () => getState().views.channel.lastGetPosts[channelId];
        const setTime = (time: number) => dispatch({type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time});
        const fetchedAt = getTime();
        if (!fetchedAt) {
            return emptyFunction;
        }
        // Times after the last connection don't count: see `getChannelSinceValue`.
        const connectedAt = getState().websocket.lastConnectAt || fetchedAt;
        const time = Math.min(fetchedAt, connectedAt, ...posts.map(({create_at}) => create_at)) - 1;
        setTime(time);
        return () => {
            if (getTime() === time) {
                setTime(fetchedAt);
            }
        };
    };
