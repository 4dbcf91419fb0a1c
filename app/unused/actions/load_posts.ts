import {setChannelRetryFailed} from '@/actions/channels/channel_view';
import {receivedPosts} from '@/actions/posts/action_creators';
import {loadOlderPosts} from '@/actions/posts/loading/load_older_posts';
import {loadPostList, loadPosts} from '@/actions/posts/loading/load_posts';
import {
    changesSince,
    type FetchOptions,
    findMissingInChannel,
    type PageOptions,
    type PostRequest,
    pageBefore,
    pageOfChannel,
    partOfChannel,
    wholeThread,
} from '@/actions/posts/loading/post_requests';
import {getPostsAdditionalDataBatch} from '@/actions/posts/loading/related_data';
import {type AsyncAction, withRetry} from '@/actions/server_call';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import {type ActionOf, batchActions} from '@/store/actions';
import {getPost} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';

export const receivedPostsAfter = (
    data: PostListResponse,
    channelId: string,
    afterPostId: string,
    recent = false,
): ActionOf<'RECEIVED_POSTS_AFTER'> => ({type: 'RECEIVED_POSTS_AFTER', channelId, data, afterPostId, recent});

export const pageAfter = (channelId: string, postId: string, options: PageOptions = {}): PostRequest => ({
    channelId,
    send: (client, collapsedThreads) => client.getPostsAfter(channelId, postId, {...options, collapsedThreads}),
    toActions: list => [receivedPosts(list), receivedPostsAfter(list, channelId, postId, !list.next_post_id)],
    findMissing: findMissingInChannel(channelId, {olderId: postId}),
});

/** The posts before and after the first unread one. */
export const unreadPage = (channelId: string, options: FetchOptions = {}): PostRequest =>
    partOfChannel(channelId, (client, collapsedThreads) =>
        client.getPostsUnread(channelId, 'me', {...options, collapsedThreads}),
    );

export const getPosts = (channelId: string, options?: PageOptions) =>
    loadPostList(() => pageOfChannel(channelId, options), {batch: 'BATCH_GET_POSTS'});

export const getPostsBefore = (channelId: string, postId: string, options?: PageOptions) =>
    loadPostList(() => pageBefore(channelId, postId, options), {batch: 'BATCH_GET_POSTS_BEFORE'});

export const getPostsAfter = (channelId: string, postId: string, options?: PageOptions) =>
    loadPostList(() => pageAfter(channelId, postId, options), {batch: 'BATCH_GET_POSTS_AFTER'});

/** Loads the posts of a channel that were created, edited or deleted since a time. */
export const getPostsSince = (channelId: string, since: number, options?: FetchOptions) =>
    loadPostList(() => changesSince(channelId, since, options), {batch: 'BATCH_GET_POSTS_SINCE'});

/** Loads the posts before and after the first unread one. */
export const getPostsUnread = (channelId: string, options?: FetchOptions) =>
    loadPostList(() => unreadPage(channelId, options), {batch: 'BATCH_GET_POSTS_UNREAD'});

/**
 * Loads the posts before the oldest one that is shown, unless there is none or that is running already. The result
 * tells whether there may be more of them.
 */
export const increasePostVisibility =
    (channelId: string, oldestPostId?: string): AsyncAction<boolean> =>
    async (dispatch, getState) =>
        !oldestPostId || getState().views.channel.loadingPosts[channelId]
            ? {data: true}
            : dispatch(loadOlderPosts(channelId, oldestPostId));

/** Stores whether the current channel is being refreshed. No component shows it. */
export const setChannelRefreshing = (loading = true): ActionOf<'SET_CHANNEL_REFRESHING'> => ({
    type: 'SET_CHANNEL_REFRESHING',
    loading,
});

/**
 * Runs an action that fetches posts, and tries again after failures. If the last try fails too, resolves to null and
 * shows the retry bar.
 */
export const fetchPostActionWithRetry =
    <T>(fetchPosts: AsyncAction<T>, retries = 3): Thunk<Promise<T | null>> =>
    async dispatch => {
        const {data = null} = await dispatch(withRetry(fetchPosts, {retries}));
        if (!data) {
            dispatch(setChannelRetryFailed());
        }
        return data;
    };

/** Loads the threads of replies whose root is not stored. */
export const getThreadsForPosts =
    (posts: PostRecord[], options?: FetchOptions): AsyncAction<PostListResponse[]> =>
    (dispatch, getState) => {
        const rootIds = new Set(posts.map(post => post.root_id));
        const missing = [...rootIds].filter(id => id && !getPost(getState(), id));
        return dispatch(loadPosts(() => missing.map(id => wholeThread(id, options))));
    };

/** Loads the missing profiles, statuses and custom emoji of posts, and stores them. */
export const getProfilesAndStatusesForPosts =
    (posts: PostRecord[] | Record<string, PostRecord>): Thunk<Promise<void>> =>
    async dispatch => {
        const {data} = await dispatch(getPostsAdditionalDataBatch(Object.values(posts)));
        if (data.length) {
            dispatch(batchActions(data));
        }
    };
