import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

/* How posts enter the store and leave it. */

export const receivedPost = (data: PostRecord): ActionOf<'RECEIVED_POST'> => ({type: 'RECEIVED_POST', data});

/** Under collapsed threads, a reply shows in its thread alone. */
export const receivedNewPost = (data: PostRecord, collapsedThreadsEnabled: boolean): ActionOf<'RECEIVED_NEW_POST'> => ({
    type: 'RECEIVED_NEW_POST',
    data,
    features: {collapsedThreadsEnabled},
});

export const receivedPosts = (data: ActionOf<'RECEIVED_POSTS'>['data']): ActionOf<'RECEIVED_POSTS'> => ({
    type: 'RECEIVED_POSTS',
    data,
});

export const receivedPostsAfter = (
    data: PostListResponse,
    channelId: string,
    afterPostId: string,
    recent = false,
): ActionOf<'RECEIVED_POSTS_AFTER'> => ({type: 'RECEIVED_POSTS_AFTER', channelId, data, afterPostId, recent});

export const receivedPostsBefore = (
    data: PostListResponse,
    channelId: string,
    beforePostId: string,
    oldest = false,
): ActionOf<'RECEIVED_POSTS_BEFORE'> => ({type: 'RECEIVED_POSTS_BEFORE', channelId, data, beforePostId, oldest});

export const receivedPostsSince = (data: PostListResponse, channelId: string): ActionOf<'RECEIVED_POSTS_SINCE'> => ({
    type: 'RECEIVED_POSTS_SINCE',
    channelId,
    data,
});

export const receivedPostsInChannel = (
    data: PostListResponse,
    channelId: string,
    recent = false,
    oldest = false,
): ActionOf<'RECEIVED_POSTS_IN_CHANNEL'> => ({type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent, oldest});

export const receivedPostsInThread = (
    data: Pick<PostListResponse, 'posts'>,
    rootId: string,
): ActionOf<'RECEIVED_POSTS_IN_THREAD'> => ({type: 'RECEIVED_POSTS_IN_THREAD', data, rootId});

/** The post stays, marked as deleted; its replies go. */
export const postDeleted = (data: PostRecord): ActionOf<'POST_DELETED'> => ({type: 'POST_DELETED', data});

export const postRemoved = (data: PostRecord): ActionOf<'POST_REMOVED'> => ({type: 'POST_REMOVED', data});

/** The post that a permalink leads to. */
export const selectFocusedPostId = (data: string): ActionOf<'RECEIVED_FOCUSED_POST'> => ({
    type: 'RECEIVED_FOCUSED_POST',
    data,
});

/** The post whose thread is open; the empty id for none. */
export const selectPost =
    (data: string): Thunk<Promise<{data: true}>> =>
    async dispatch => {
        dispatch({type: 'RECEIVED_POST_SELECTED', data});
        return {data: true};
    };

/**
 * A stored post with a change that this device knows of first. Its time moves on just enough for the store to take it:
 * with the device's own time, it could outdo what the server says later. That the user wrote it is no news.
 */
export const revised = (post: PostRecord, change: Partial<PostRecord>): PostRecord => ({
    ...post,
    ...change,
    update_at: post.update_at + 1,
    ownPost: false,
});
