import type {Client} from '@/client/client';
import type {PostPageOptions, ThreadOptions} from '@/client/posts';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import {comparePosts, findPosts, isOnServer, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {
    getAllPosts,
    getPostIdsInChannel,
    getPostsInThread,
    getRecentPostsChunkInChannel,
} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GlobalState, PostsState} from '@/store/state';
import {ImmutableMap} from '@/utils/immutable_map';
import {byId, union} from '@/utils/records';
import {
    receivedPost,
    receivedPosts,
    receivedPostsBefore,
    receivedPostsInChannel,
    receivedPostsInThread,
    receivedPostsSince,
} from '../action_creators';

export interface LoadContext {
    /** The state when the answer arrived. */
    state: GlobalState;
    /** The state when the request was sent. */
    before: GlobalState;
    /** When the request was sent, by the server's clock or a little earlier. */
    time: number;
}

/** A request for posts: how it is sent, and what its answer changes in the store. */
export interface PostRequest {
    /** Set when the posts belong to the list of a channel. */
    channelId?: string;
    send: (client: Client, collapsedThreads: boolean) => Promise<PostListResponse>;
    toActions: (list: PostListResponse, context: LoadContext) => Action[];
    /** Stored posts that the answer should have, but does not. */
    findMissing?: (list: PostListResponse, before: GlobalState) => PostRecord[];
    /** Whether no stored post of the channel can be stale after the answer. */
    isUpToDate?: (before: GlobalState) => boolean;
    /** Whether there are older posts than those that are stored after the answer. Unset if it does not show that. */
    hasOlder?: (list: PostListResponse, state: GlobalState) => boolean;
}

export type FetchOptions = Omit<ThreadOptions, 'collapsedThreads'>;
export type PageOptions = Omit<PostPageOptions, 'collapsedThreads'>;

/** Looks between the ends of the page, or between one end and the post beside which the page was requested. */
export const findMissingInChannel =
    (channelId: string, {newerId, olderId}: {newerId?: string; olderId?: string} = {}): PostRequest['findMissing'] =>
    ({order, posts, next_post_id, prev_post_id}, before) => {
        const stored = getAllPosts(before);
        const timeOf = (id = '') => (posts[id] ?? stored.get(id))?.create_at;
        const from = timeOf(olderId ?? (prev_post_id && order.at(-1))) ?? 0;
        const to = timeOf(newerId ?? (next_post_id && order[0])) ?? Number.POSITIVE_INFINITY;
        const received = new Set(order);
        const ids = (before.entities.posts.postsInChannel[channelId] ?? [])
            .flatMap(block => block.order)
            .filter(id => !received.has(id));
        return findPosts(stored, ids).filter(({create_at}) => create_at > from && create_at < to);
    };

/** A server can read pages from a copy of its database, which gets new posts a little later. */
const MAX_DELAY_MS = 60_000;

/** Finds posts that exist only on this device, and those that were new when they were first tested. */
const findLocalAndNewPosts = ImmutableMap.finder(
    (post: PostRecord, time: number) => !isOnServer(post) || post.create_at > time - MAX_DELAY_MS,
) as (posts: PostsState['posts'], time: number) => PostRecord[];

/**
 * Before the first load of a channel, new posts are stored but not listed. Adds those that the page may lack: posts that
 * arrived after its request or shortly before, and posts that exist only on this device.
 */
function withUnlistedPosts(
    list: PostListResponse,
    channelId: string,
    {state, before, time}: LoadContext,
): PostListResponse {
    if (getPostIdsInChannel(state, channelId)) {
        return list;
    }
    const isCollapsed = isCollapsedThreadsEnabled(state);
    const newest = list.posts[list.order[0] ?? '']?.create_at ?? 0;
    const stored = getAllPosts(state);
    const arrivedIds = stored.changesSince(getAllPosts(before)).map(([id]) => id);
    const unlisted = findPosts(stored, union(findLocalAndNewPosts(stored, time).map(byId), arrivedIds)).filter(
        post =>
            post.channel_id === channelId &&
            post.state !== Posts.POST_DELETED &&
            !(post.id in list.posts) &&
            !(isCollapsed && post.root_id) &&
            (post.create_at > newest || isPostPendingOrFailed(post)),
    );
    return {...list, order: [...unlisted.sort(comparePosts).map(byId), ...list.order]};
}

const storeInChannel =
    (channelId: string, isNewest = false): PostRequest['toActions'] =>
    (list, context) => {
        const recent = isNewest || !list.next_post_id;
        const page = recent ? withUnlistedPosts(list, channelId, context) : list;
        return [receivedPosts(list), receivedPostsInChannel(page, channelId, recent, !list.prev_post_id)];
    };

/** The first post of the channel may be stored already, in a block that the page continues. */
const hasOlder =
    (channelId: string): PostRequest['hasOlder'] =>
    ({prev_post_id: previousId}, state) => {
        const stored = getRecentPostsChunkInChannel(state, channelId);
        return Boolean(previousId) && !(stored?.oldest && stored.order.includes(previousId ?? ''));
    };

/** A page of a channel's posts. Page 0 has the newest ones. */
export const pageOfChannel = (channelId: string, options: PageOptions = {}): PostRequest => ({
    channelId,
    send: (client, collapsedThreads) => client.getPosts(channelId, {...options, collapsedThreads}),
    toActions: storeInChannel(channelId, !options.page),
    findMissing: findMissingInChannel(channelId),
    isUpToDate: before => !options.page && !getPostIdsInChannel(before, channelId)?.length,
    hasOlder: hasOlder(channelId),
});

export const pageBefore = (channelId: string, postId: string, options: PageOptions = {}): PostRequest => ({
    channelId,
    send: (client, collapsedThreads) => client.getPostsBefore(channelId, postId, {...options, collapsedThreads}),
    toActions: list => [receivedPosts(list), receivedPostsBefore(list, channelId, postId, !list.prev_post_id)],
    findMissing: findMissingInChannel(channelId, {newerId: postId}),
    hasOlder: hasOlder(channelId),
});

/**
 * Posts that were written, changed or deleted since a time of the server. After a long absence, a server may send only some
 * of them, in full pages. Then this also loads the newest page, and the list of the channel starts again with that.
 */
export const changesSince = (channelId: string, since: number, options: FetchOptions = {}): PostRequest => ({
    channelId,
    async send(client, collapsedThreads) {
        const threads = {...options, collapsedThreads};
        const {order, posts} = await client.getPostsSince(channelId, since, threads);
        if (!order.length || order.length % General.PAGE_SIZE_MAXIMUM) {
            return {order, posts};
        }
        const newest = await client.getPosts(channelId, threads);
        return {...newest, posts: {...posts, ...newest.posts}};
    },
    toActions: list => [receivedPosts(list), receivedPostsSince(list, channelId)],
    // If the first post of the channel is listed, the screen offers no older ones.
    hasOlder: () => true,
    isUpToDate: () => true,
});

/** Posts from the middle of a channel. If they are the first to be loaded, events keep them up to date from now on. */
export const partOfChannel = (channelId: string, send: PostRequest['send']): PostRequest => ({
    channelId,
    send,
    toActions: storeInChannel(channelId),
    findMissing: findMissingInChannel(channelId),
    isUpToDate: before => !before.views.channel.lastGetPosts[channelId],
});

/** A post with its thread and `perPage` posts on either side. */
export const pageAround = (
    channelId: string,
    postId: string,
    {perPage = Posts.POST_CHUNK_SIZE / 2, ...options}: PageOptions = {},
): PostRequest =>
    partOfChannel(channelId, async (client, collapsedThreads) => {
        const threads = {...options, collapsedThreads};
        const [after, thread, before] = await Promise.all([
            client.getPostsAfter(channelId, postId, {perPage, ...threads}),
            client.getPostThread(postId, threads),
            client.getPostsBefore(channelId, postId, {perPage, ...threads}),
        ]);
        return {
            order: [...after.order, postId, ...before.order],
            posts: {...after.posts, ...thread.posts, ...before.posts},
            next_post_id: after.next_post_id,
            prev_post_id: before.prev_post_id,
        };
    });

export const wholeThread = (rootId: string, options: FetchOptions = {}): PostRequest => ({
    send: (client, collapsedThreads) => client.getPostThread(rootId, {...options, collapsedThreads}),
    toActions: list => [receivedPosts(list), receivedPostsInThread(list, rootId)],
    findMissing: ({posts}, before) =>
        findPosts(getAllPosts(before), getPostsInThread(before).get(rootId)).filter(({id}) => !(id in posts)),
});

export const singlePost = (postId: string): PostRequest => ({
    async send(client) {
        const post = await client.getPost(postId);
        return {order: [post.id], posts: {[post.id]: post}};
    },
    toActions: ({posts}) => Object.values(posts).map(receivedPost),
});
