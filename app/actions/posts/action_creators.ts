import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {ActionOf} from '@/store/actions';

/*
 * Action creators for storing and removing posts. Those from `receivedPostsInChannel` to `receivedPostsInThread` only
 * list posts in a channel or thread. Dispatch `receivedPosts` first, which stores the posts themselves.
 */

/** Stores or updates a post. Unlike `receivedNewPost`, does not add it to the list of its channel. */
export const receivedPost = (data: PostRecord): ActionOf<'RECEIVED_POST'> => ({type: 'RECEIVED_POST', data});

/**
 * Stores a new post, and lists it in its thread and, if the channel's posts have been loaded, in its channel. With
 * collapsed threads, a reply is listed in its thread only.
 */
export const receivedNewPost = (data: PostRecord, collapsedThreadsEnabled: boolean): ActionOf<'RECEIVED_NEW_POST'> => ({
    type: 'RECEIVED_NEW_POST',
    data,
    features: {collapsedThreadsEnabled},
});

/** Like `receivedNewPost`, for posts of one channel, the oldest first. */
export const receivedNewPosts = (
    data: PostRecord[],
    collapsedThreadsEnabled: boolean,
): ActionOf<'RECEIVED_NEW_POSTS'> => ({type: 'RECEIVED_NEW_POSTS', data, features: {collapsedThreadsEnabled}});

/** Stores posts without adding them to the list of a channel. */
export const receivedPosts = (data: ActionOf<'RECEIVED_POSTS'>['data']): ActionOf<'RECEIVED_POSTS'> => ({
    type: 'RECEIVED_POSTS',
    data,
});

/**
 * Lists a page of posts in a channel. `recent`: the page includes the newest post of the channel. `oldest`: it includes
 * the first post.
 */
export const receivedPostsInChannel = (
    data: PostListResponse,
    channelId: string,
    recent = false,
    oldest = false,
): ActionOf<'RECEIVED_POSTS_IN_CHANNEL'> => ({type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent, oldest});

export const receivedPostsBefore = (
    data: PostListResponse,
    channelId: string,
    beforePostId: string,
    oldest = false,
): ActionOf<'RECEIVED_POSTS_BEFORE'> => ({type: 'RECEIVED_POSTS_BEFORE', channelId, data, beforePostId, oldest});

/** Adds posts to the newest ones of a channel, if those are loaded. */
export const receivedPostsSince = (data: PostListResponse, channelId: string): ActionOf<'RECEIVED_POSTS_SINCE'> => ({
    type: 'RECEIVED_POSTS_SINCE',
    channelId,
    data,
});

export const receivedPostsInThread = (
    data: Pick<PostListResponse, 'posts'>,
    rootId: string,
): ActionOf<'RECEIVED_POSTS_IN_THREAD'> => ({type: 'RECEIVED_POSTS_IN_THREAD', data, rootId});

/** Marks the stored post as deleted and removes its replies. */
export const postDeleted = (data: PostRecord): ActionOf<'POST_DELETED'> => ({type: 'POST_DELETED', data});

/** Removes the post and its replies from the store. */
export const postRemoved = (data: PostRecord): ActionOf<'POST_REMOVED'> => ({type: 'POST_REMOVED', data});

/**
 * Returns a copy of a stored post with a local change. The store ignores a copy that is not newer, so `update_at` grows by
 * one millisecond. It is not set to the device's time: if that clock is fast, the store would ignore the server's next
 * change.
 */
export const withLocalChange = (post: PostRecord, change: Partial<PostRecord>): PostRecord => ({
    ...post,
    ...change,
    update_at: post.update_at + 1,
});
