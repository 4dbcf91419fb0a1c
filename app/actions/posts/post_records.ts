import type {PostRecord} from '@/model/posts/types';
import type {ActionOf} from '@/store/actions';

/* How posts enter the store and leave it. */

export const receivedPost = (data: PostRecord): ActionOf<'RECEIVED_POST'> => ({type: 'RECEIVED_POST', data});

/** Under collapsed threads, a reply shows in its thread alone. */
export const receivedNewPost = (data: PostRecord, collapsedThreadsEnabled: boolean): ActionOf<'RECEIVED_NEW_POST'> => ({
    type: 'RECEIVED_NEW_POST',
    data,
    features: {collapsedThreadsEnabled},
});

export const receivedNewPosts = (
    data: PostRecord[],
    collapsedThreadsEnabled: boolean,
): ActionOf<'RECEIVED_NEW_POSTS'> => ({type: 'RECEIVED_NEW_POSTS', data, features: {collapsedThreadsEnabled}});

export const receivedPosts = (data: ActionOf<'RECEIVED_POSTS'>['data']): ActionOf<'RECEIVED_POSTS'> => ({
    type: 'RECEIVED_POSTS',
    data,
});

/** The post stays, marked as deleted; its replies go. */
export const postDeleted = (data: PostRecord): ActionOf<'POST_DELETED'> => ({type: 'POST_DELETED', data});

export const postRemoved = (data: PostRecord): ActionOf<'POST_REMOVED'> => ({type: 'POST_REMOVED', data});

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
