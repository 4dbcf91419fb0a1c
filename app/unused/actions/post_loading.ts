import {setChannelRetryFailed} from '@/actions/channels/channel_view';
import {loadPosts} from '@/actions/posts/loading/load_posts';
import {type FetchOptions, wholeThread} from '@/actions/posts/loading/post_requests';
import {getPostsAdditionalDataBatch} from '@/actions/posts/loading/related_data';
import {type AsyncAction, withRetry} from '@/actions/server_call';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import {type ActionOf, batchActions} from '@/store/actions';
import {getPost} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';

/** Shows or hides the placeholder of `ChannelLoader`. */
export const setChannelLoading = (loading = true): ActionOf<'SET_CHANNEL_LOADER'> => ({
    type: 'SET_CHANNEL_LOADER',
    loading,
});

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
