import {type AsyncAction, quietCall} from '@/actions/frame';
import type {Client} from '@/client/client';
import {Posts} from '@/model/posts/constants';
import {comparePosts, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostListResponse} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getAllPosts, getPostIdsInChannel} from '@/store/selectors/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {
    receivedPostsAfter,
    receivedPostsBefore,
    receivedPostsInChannel,
    receivedPostsInThread,
    receivedPostsSince,
} from './post_records';

/** Some of a channel's posts: how the server is asked for them, and where they stand among those of the store. */
export interface PostPage {
    ask: (client: Client, collapsedThreads: boolean) => Promise<PostListResponse>;
    place: (list: PostListResponse, state: GlobalState) => Action;
}

export const askFor =
    (page: PostPage, call = quietCall<PostListResponse>): AsyncAction<PostListResponse> =>
    async (dispatch, getState) => {
        const collapsedThreads = isCollapsedThreadsEnabled(getState());
        return dispatch(call(client => page.ask(client, collapsedThreads)));
    };

/**
 * As long as a channel's posts were never loaded, new ones have no place among them. Those that the page cannot know, as
 * they came after it or are still to be sent, get theirs on top of it.
 */
function withEarlyPosts(list: PostListResponse, channelId: string, state: GlobalState): PostListResponse {
    if (getPostIdsInChannel(state, channelId)) {
        return list;
    }
    const isCollapsed = isCollapsedThreadsEnabled(state);
    const newest = list.posts[list.order[0] ?? '']?.create_at ?? 0;
    const early = [...getAllPosts(state).values()].filter(
        post =>
            post.id &&
            post.channel_id === channelId &&
            post.state !== Posts.POST_DELETED &&
            !(post.id in list.posts) &&
            !(isCollapsed && post.root_id) &&
            (post.create_at > newest || isPostPendingOrFailed(post)),
    );
    return {...list, order: [...early.sort(comparePosts).map(byId), ...list.order]};
}

/** Page 0 holds the newest posts. */
export const pageOfChannel = (
    channelId: string,
    page = 0,
    perPage?: number,
    fetchThreads?: boolean,
    extended?: boolean,
): PostPage => ({
    ask: (client, collapsed) => client.getPosts(channelId, page, perPage, fetchThreads, collapsed, extended),
    place: (list, state) => {
        const whole = page === 0 ? withEarlyPosts(list, channelId, state) : list;
        return receivedPostsInChannel(whole, channelId, page === 0, !list.prev_post_id);
    },
});

const pageBeside =
    (side: 'Before' | 'After', place: (list: PostListResponse, channelId: string, postId: string) => Action) =>
    (
        channelId: string,
        postId: string,
        page?: number,
        perPage?: number,
        fetchThreads?: boolean,
        extended?: boolean,
    ): PostPage => ({
        ask: (client, collapsed) =>
            client[`getPosts${side}`](channelId, postId, page, perPage, fetchThreads, collapsed, extended),
        place: list => place(list, channelId, postId),
    });

export const pageBefore = pageBeside('Before', (list, channelId, postId) =>
    receivedPostsBefore(list, channelId, postId, !list.prev_post_id),
);

export const pageAfter = pageBeside('After', (list, channelId, postId) =>
    receivedPostsAfter(list, channelId, postId, !list.next_post_id),
);

/** What was written or changed since a time of the server's. */
export const changesSince = (
    channelId: string,
    since: number,
    fetchThreads?: boolean,
    extended?: boolean,
): PostPage => ({
    ask: (client, collapsed) => client.getPostsSince(channelId, since, fetchThreads, collapsed, extended),
    place: list => receivedPostsSince(list, channelId),
});

/** A page from the middle of a channel. */
const placeAmid =
    (channelId: string): PostPage['place'] =>
    list =>
        receivedPostsInChannel(list, channelId, !list.next_post_id, !list.prev_post_id);

/** A post with its thread and so many posts on either side. */
export const pageAround = (
    channelId: string,
    postId: string,
    perPage: number = Posts.POST_CHUNK_SIZE / 2,
    fetchThreads?: boolean,
    extended?: boolean,
): PostPage => ({
    async ask(client, collapsed) {
        const [after, thread, before] = await Promise.all([
            client.getPostsAfter(channelId, postId, 0, perPage, fetchThreads, collapsed, extended),
            client.getPostThread(postId, fetchThreads, collapsed, extended),
            client.getPostsBefore(channelId, postId, 0, perPage, fetchThreads, collapsed, extended),
        ]);
        return {
            order: [...after.order, postId, ...before.order],
            posts: {...after.posts, ...thread.posts, ...before.posts},
            next_post_id: after.next_post_id,
            prev_post_id: before.prev_post_id,
        };
    },
    place: placeAmid(channelId),
});

/** The posts around the place where the user stopped reading. */
export const pageOfUnread = (channelId: string, fetchThreads?: boolean, extended?: boolean): PostPage => ({
    ask: (client, collapsed) =>
        client.getPostsUnread(channelId, 'me', undefined, undefined, fetchThreads, collapsed, extended),
    place: placeAmid(channelId),
});

export const wholeThread = (rootId: string, fetchThreads?: boolean): PostPage => ({
    ask: (client, collapsed) => client.getPostThread(rootId, fetchThreads, collapsed),
    place: list => receivedPostsInThread(list, rootId),
});
