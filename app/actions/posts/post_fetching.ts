/*
 * Builds thunks that fetch posts, put them into the store and hand the result back to the caller.
 * `fetching` makes such a thunk from a page, which knows where its answer belongs among the stored
 * posts. Authors, statuses and emoji are asked for by a thunk that is not awaited, so posts may be
 * stored before their authors are.
 */
import {getCustomEmojisByName} from '@/actions/emojis/emojis';
import {type ActionResult, type AsyncAction, serverCall} from '@/actions/frame';
import {getStatusesByIds} from '@/actions/users/statuses';
import {getProfilesByIds, getProfilesByUsernames} from '@/actions/users/users';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getNeededCustomEmojis} from '@/store/selectors/emojis';
import {getNeededPostData} from '@/store/selectors/post_needs';
import {getPost as getStoredPost} from '@/store/selectors/posts';
import type {Thunk} from '@/store/store';
import * as pages from './post_pages';
import {receivedPost, receivedPosts} from './post_records';

/*
 * Posts fetched for their own sake. They are stored as soon as they arrive, what else it takes to show them follows, and
 * failures are reported.
 */

/** Fetches who wrote the posts, who is mentioned in them and which emoji they name, as far as the store lacks it. */
export const getProfilesAndStatusesForPosts =
    (given: PostRecord[] | Record<string, PostRecord>): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // An array and a record by id both come out as a list here.
        const posts = Object.values(given);
        const {userIds, statuses, usernames} = getNeededPostData(getState(), posts);
        // An empty list leaves a plain 0 in the array, which `Promise.all` lets through, so
        // nothing is asked for. The requests that remain run side by side.
        await Promise.all([
            userIds.length && dispatch(getProfilesByIds(userIds)),
            statuses.length && dispatch(getStatusesByIds(statuses)),
            usernames.length && dispatch(getProfilesByUsernames(usernames)),
            dispatch(getCustomEmojisByName(getNeededCustomEmojis(getState(), posts))),
        ]);
    };

/**
 * The actions in `also` join the batch of the posts, and are left out when no data came.
 */
const fetching =
    <Args extends unknown[]>(toPage: (...args: Args) => pages.PostPage, ...also: Action[]) =>
    (...args: Args): AsyncAction<PostListResponse> =>
    async (dispatch, getState) => {
        const page = toPage(...args);
        const result = await dispatch(pages.askFor(page, serverCall));
        if (result.data) {
            // This runs up to its first wait before the batch below, so needs are worked out from
            // the state without these posts.
            dispatch(getProfilesAndStatusesForPosts(result.data.posts));
            dispatch(batchActions([receivedPosts(result.data), page.place(result.data, getState()), ...also]));
        }
        return result;
    };

export const getPosts = fetching(pages.pageOfChannel);
export const getPostsAfter = fetching(pages.pageAfter);
export const getPostsBefore = fetching(pages.pageBefore);
export const getPostsSince = fetching(pages.changesSince, {type: 'GET_POSTS_SINCE_SUCCESS'});
export const getPostsAround = fetching(pages.pageAround);
export const getPostsUnread = fetching(pages.pageOfUnread);

const fetchThread = fetching(pages.wholeThread);

export const getPostThread =
    (rootId: string, fetchThreads = true): AsyncAction<PostListResponse> =>
    async dispatch => {
        dispatch({type: 'GET_POST_THREAD_REQUEST'});
        // The posts are in the store when this resolves, so success is announced only after them.
        const result = await dispatch(fetchThread(rootId, fetchThreads));
        if (result.error) {
            dispatch({type: 'GET_POST_THREAD_FAILURE', error: result.error});
        } else {
            dispatch({type: 'GET_POST_THREAD_SUCCESS'});
        }
        return result;
    };

export const getPost =
    (postId: string): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(serverCall(client => client.getPost(postId), {onFailure: 'GET_POSTS_FAILURE'}));
        if (result.data) {
            dispatch(getProfilesAndStatusesForPosts([result.data]));
            dispatch(batchActions([receivedPost(result.data), {type: 'GET_POSTS_SUCCESS'}]));
        }
        return result;
    };

/** Fetches the threads of replies whose root the store lacks. */
export const getThreadsForPosts =
    (posts: PostRecord[], fetchThreads = true): AsyncAction<Array<ActionResult<PostListResponse>>> =>
    async (dispatch, getState) => {
        // The set asks once for a thread with several replies, and the filter drops the empty root
        // of a post that is no reply. With roots a, a, b and none, and b stored, only a is
        // fetched.
        const rootIds = new Set(posts.map(post => post.root_id));
        const missing = [...rootIds].filter(id => id && !getStoredPost(getState(), id));
        // A thread that fails has its `error` in its own entry; the outer result has only `data`,
        // so callers must look inside.
        return {data: await Promise.all(missing.map(id => dispatch(getPostThread(id, fetchThreads))))};
    };
