import {setChannelRetryFailed, setLoadMorePostsVisible} from '@/actions/channels/channel_view';
import {readLoadedChannel} from '@/actions/channels/mark_channel_read';
import type {Load} from '@/actions/loads';
import {type AsyncAction, withRetry} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {findPosts} from '@/model/posts/posts';
import type {PostListResponse} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getPostUserIds} from '@/store/selectors/posts/related_data';
import type {GlobalState} from '@/store/state';
import type {RetryPolicy} from '@/utils/retry';
import {getChannelSinceValue} from './channel_since';
import {loadPostList} from './load_posts';
import {changesSince, type PostRequest, pageOfChannel} from './post_requests';

interface ChannelLoadOptions {
    batch: string;
    /** Up to four tries by default. */
    retryPolicy?: RetryPolicy;
    /** Dispatched when the load has ended, whether it failed or not. */
    endActions?: Action[];
    /** Set when the posts are older than the stored ones. */
    isOlder?: boolean;
}

/**
 * Loads posts for the channel screen, and tells it whether that failed and whether there are older posts. The newest posts
 * mark the channel as read.
 */
export const loadForChannelScreen =
    (
        getRequest: (state: GlobalState) => PostRequest,
        {batch, retryPolicy = {}, endActions = [], isOlder = false}: ChannelLoadOptions,
    ): AsyncAction<PostListResponse> =>
    dispatch =>
        dispatch(
            loadPostList(getRequest, {
                batch,
                retryPolicy,
                isOlder,
                getActions({request: {channelId, hasOlder}, list}, state) {
                    // The screen may show another channel by now.
                    if (!channelId || channelId !== getCurrentChannelId(state)) {
                        return endActions;
                    }
                    const flags: Action[] = [setChannelRetryFailed(!list)];
                    if (list && hasOlder) {
                        flags.push(setLoadMorePostsVisible(hasOlder(list, state)));
                    }
                    const read =
                        list && !isOlder ? dispatch(readLoadedChannel(channelId, Object.values(list.posts))) : [];
                    return [...endActions, ...flags, ...read];
                },
            }),
        );

/** Returns the request for the posts that the store lacks: the newest page, or the changes since the last load. */
export const missedPosts = (state: GlobalState, channelId: string): PostRequest => {
    const ids = getPostIdsInChannel(state, channelId);
    return ids?.length
        ? changesSince(channelId, getChannelSinceValue(state, channelId, ids))
        : pageOfChannel(channelId);
};

/** Loads the new and changed posts of a channel, or its newest page if none are stored. Always sends a request. */
export const loadPostsIfNecessaryWithRetry =
    (channelId: string, retryPolicy?: RetryPolicy): AsyncAction<PostListResponse> =>
    async (dispatch, getState) => {
        const result = await dispatch(
            loadForChannelScreen(state => missedPosts(state, channelId), {
                batch: 'BATCH_LOAD_POSTS_IN_CHANNEL',
                retryPolicy,
            }),
        );
        // An earlier load may have stored posts without the profiles of their authors.
        const posts = findPosts(getAllPosts(getState()), getPostIdsInChannel(getState(), channelId) ?? []);
        dispatch(withRetry(getMissingProfilesByIds(getPostUserIds(posts)), retryPolicy));
        return result;
    };

/** Loads the newest posts of a channel again. */
export const refreshChannelWithRetry = (channelId: string) =>
    loadForChannelScreen(() => pageOfChannel(channelId), {batch: 'BATCH_GET_POSTS'});

/** Describes the load of a channel's posts. Use it with `useLoad`. */
export const channelPosts = (channelId: string): Load => ({
    key: `posts of channel ${channelId}`,
    run: loadPostsIfNecessaryWithRetry(channelId),
});

/** Like `channelPosts`, but loads the newest page again, including stored posts. Use it if posts may be missing. */
export const newestChannelPosts = (channelId: string): Load => ({
    ...channelPosts(channelId),
    run: refreshChannelWithRetry(channelId),
});
