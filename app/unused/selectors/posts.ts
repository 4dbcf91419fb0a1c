import {comparePosts, findPost, findPosts} from '@/model/posts/posts';
import type {ReactionRecord} from '@/model/posts/types';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getAllPosts, getPostsInThread, getReactionsForPosts} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';

/** Whether a post is being sent. Until it is sent, it has a temporary id. */
export const isPostIdSending = (state: GlobalState, postId: string): boolean =>
    state.entities.posts.pendingPostIds.includes(postId);

export const makeGetReactionsForPost =
    () =>
    (state: GlobalState, postId: string): Record<string, ReactionRecord> | null =>
        getReactionsForPosts(state).get(postId) ?? null;

/** Creates a selector for a root post and its replies, the newest first. */
export const makeGetPostsForThread = () =>
    createIdsSelector(
        [getAllPosts, getPostsInThread, (_state: GlobalState, {rootId}: {rootId: string}) => rootId],
        (posts, threads, rootId) => findPosts(posts, [rootId, ...(threads.get(rootId) ?? [])]).sort(comparePosts),
    );

/** Creates a selector for the posts with the given ids. Posts that are not stored give `undefined`. */
export const makeGetPostsForIds = () =>
    createIdsSelector([getAllPosts, (_state: GlobalState, postIds?: string[]) => postIds], (posts, postIds = []) =>
        postIds.map(id => findPost(posts, id)),
    );
