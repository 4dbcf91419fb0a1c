import {waitForFrameStart} from '@platform/frames';
import {rescueReplies} from '@/actions/drafts/save_draft';
import type {Load} from '@/actions/loads';
import {type AsyncAction, callServer, IF_LOST, reportFailure, withRetry} from '@/actions/server_call';
import {handleFollowChanged} from '@/actions/threads/follow_thread';
import {isOnServer} from '@/model/posts/posts';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import {isNotFound} from '@/model/server_error';
import {type Action, batchActions} from '@/store/actions';
import {getPost as getStoredPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThread, getThreadTeamId} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';
import {postDeleted, postRemoved, receivedPost} from '../action_creators';
import {findSentPosts} from '../outbox';
import * as requests from './post_requests';
import {getPostsAdditionalDataBatch} from './related_data';

/*
 * This folder loads posts. post_requests.ts describes each kind of request, and `loadPosts` in this file sends
 * requests and stores their results. The screens use load_channel_posts.ts.
 */

type PostRequest = requests.PostRequest;

/** How a request ended: with a list, or with an error. */
interface Answer {
    request: PostRequest;
    list?: PostListResponse;
    error?: unknown;
}

interface LoadOptions {
    /** The name of the store update. */
    batch?: string;
    /** Whether the screens may show the posts together with what arrives next. */
    canWait?: boolean;
    /** Whether the posts appear above those that the user may be scrolling. */
    isOlder?: boolean;
    /** One try by default. */
    retryPolicy?: RetryPolicy;
    /** Stored posts whose profiles, statuses or emoji may be missing, too. */
    relatedTo?: PostRecord[];
    /** Further actions for the same store update. */
    getActions?: (answer: Answer, state: GlobalState) => Action[];
}

const send =
    (request: PostRequest, retryPolicy: RetryPolicy = {retries: 0}): Thunk<Promise<Answer>> =>
    async (dispatch, getState) => {
        const collapsedThreads = isCollapsedThreadsEnabled(getState());
        const call = callServer(client => request.send(client, collapsedThreads), {report: false});
        const {data: list, error} = await dispatch(withRetry(call, retryPolicy));
        return {request, list, error};
    };

/**
 * Returns the actions for threads that the user has unfollowed on another device. The store ignores `is_following` in a post
 * that it already has, because unfollowing doesn't change the post's `update_at`. Threads that the user has followed since
 * the request stay followed.
 */
const findUnfollowed = ({posts}: PostListResponse, {state, before}: requests.LoadContext): Action[] =>
    Object.values(posts)
        .filter(({is_following}) => is_following === false)
        .filter(({id}) => getThread(before, id, true)?.is_following && getThread(state, id, true)?.is_following)
        .map(({id}) => handleFollowChanged(id, getThreadTeamId(state, id), false));

/**
 * Stores an answer. A stored post that is missing there was deleted, or moved into a thread of its own. It is removed,
 * and comes back with the next answer that has it.
 */
function toActions({request, list}: Answer, context: requests.LoadContext): Action[] {
    if (!list) {
        return [];
    }
    const {channelId = '', findMissing, isUpToDate} = request;
    const {before, time} = context;
    const missing = findMissing?.(list, before).filter(isOnServer) ?? [];
    return [
        ...missing.map(postRemoved),
        ...request.toActions(list, context),
        ...findUnfollowed(list, context),
        ...(isUpToDate?.(before) ? [{type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time} as const] : []),
    ];
}

/** Returns the posts that the actions remove from the lists. */
const findDeleted = (actions: Action[]): PostRecord[] =>
    actions.flatMap(action => {
        switch (action.type) {
            case 'POST_DELETED':
            case 'POST_REMOVED':
                return action.data;
            case 'RECEIVED_POSTS':
                return Object.values(action.data.posts ?? {}).filter(({delete_at}) => delete_at > 0);
            default:
                return [];
        }
    });

/**
 * Loads posts and the profiles and statuses for them, and stores all in one update, which also removes the posts that
 * the server has deleted. Missing custom emoji follow. When some of several requests fail, the posts of the others are
 * stored and the result is the first error.
 */
export const loadPosts =
    (getRequests: (state: GlobalState) => PostRequest[], options: LoadOptions = {}): AsyncAction<PostListResponse[]> =>
    async (dispatch, getState, {client}) => {
        const before = getState();
        const begun = client.now();
        const answers = await Promise.all(
            getRequests(before).map(request => dispatch(send(request, options.retryPolicy))),
        );
        const posts = answers.flatMap(({list}) => Object.values(list?.posts ?? {}));
        const {data: related} = await dispatch(getPostsAdditionalDataBatch([...posts, ...(options.relatedTo ?? [])]));
        if (options.isOlder) {
            // If Chromium measures a reversed list between two frames, scrolling with a finger jumps by its growth.
            await waitForFrameStart();
        }

        const state = getState();
        const time = client.getEarliestTime(begun);
        // With collapsed threads, the server leaves out replies.
        const isSettingChanged = isCollapsedThreadsEnabled(before) !== isCollapsedThreadsEnabled(state);
        // Another load of the channel has ended in the meantime. Posts that its answer lacks may have been deleted
        // since.
        const isOutdated = ({channelId = ''}: PostRequest) =>
            isSettingChanged ||
            before.views.channel.lastGetPosts[channelId] !== state.views.channel.lastGetPosts[channelId];
        const current = answers.filter(({request}) => !isOutdated(request));
        const actions = current.flatMap(answer => [
            ...toActions(answer, {state, before, time}),
            ...dispatch(findSentPosts(answer.list?.posts)).map(receivedPost),
            ...(options.getActions?.(answer, state) ?? []),
        ]);
        for (const {id, channel_id, root_id} of findDeleted(actions)) {
            if (!root_id) {
                dispatch(rescueReplies(channel_id, id));
            }
        }
        if (actions.length + related.length) {
            dispatch(batchActions([...actions, ...related], options.batch, options.canWait));
        }

        const repeated =
            current.length < answers.length
                ? await dispatch(loadPosts(now => getRequests(now).filter(isOutdated), options))
                : {data: []};
        const failed = current.find(({list}) => !list);
        if (failed) {
            return dispatch(reportFailure(failed.error));
        }
        return repeated.data ? {data: [...current.flatMap(({list}) => list ?? []), ...repeated.data]} : repeated;
    };

/** Loads the posts of one request. */
export const loadPostList =
    (getRequest: (state: GlobalState) => PostRequest, options?: LoadOptions): AsyncAction<PostListResponse> =>
    async dispatch => {
        const {data, error} = await dispatch(loadPosts(state => [getRequest(state)], options));
        return data?.[0] ? {data: data[0]} : {error};
    };

/** Loads a post, its thread, and the posts before and after it. */
export const getPostsAround = (channelId: string, postId: string, options?: requests.PageOptions) =>
    loadPostList(() => requests.pageAround(channelId, postId, options), {
        batch: 'BATCH_GET_POSTS_AROUND',
        retryPolicy: IF_LOST,
    });

/** Loads a post with all its replies. A post that the server no longer has is marked as deleted. */
export const getPostThread =
    (rootId: string, options?: requests.FetchOptions): AsyncAction<PostListResponse> =>
    dispatch => {
        dispatch({type: 'GET_POST_THREAD_REQUEST'});
        const getActions = ({list, error}: Answer, state: GlobalState): Action[] => {
            const root = getStoredPost(state, rootId);
            return list
                ? [{type: 'GET_POST_THREAD_SUCCESS'}]
                : [...(root && isNotFound(error) ? [postDeleted(root)] : []), {type: 'GET_POST_THREAD_FAILURE', error}];
        };
        return dispatch(
            loadPostList(() => requests.wholeThread(rootId, options), {
                batch: 'BATCH_GET_POSTS_THREAD',
                retryPolicy: IF_LOST,
                getActions,
            }),
        );
    };

/** Describes the load of a thread. Use it with `useLoad`. */
export const threadPosts = (rootId: string): Load => ({key: `thread ${rootId}`, run: getPostThread(rootId)});

export const getPost =
    (postId: string): AsyncAction<PostRecord> =>
    async dispatch => {
        const {data, error} = await dispatch(
            loadPostList(() => requests.singlePost(postId), {batch: 'BATCH_GET_POST'}),
        );
        const post = data && Object.values(data.posts)[0];
        return post ? {data: post} : {error};
    };
