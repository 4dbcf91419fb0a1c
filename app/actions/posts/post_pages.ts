import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import {Posts} from '@/model/posts/constants';
import {comparePosts, findPosts, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getAllPosts, getPostIdsInChannel, getPostsInThread} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import {getPostsAdditionalDataBatch} from './post_needs';
import {postRemoved, receivedPosts} from './post_records';

/** Some posts that the server is asked for. */
export interface PostPage {
    ask: (client: Client, collapsedThreads: boolean) => Promise<PostListResponse>;
    /** Where they stand among those of the store. */
    place: (list: PostListResponse, state: GlobalState) => Action;
    /** Posts of the store that the answer should have, and has not. */
    findMissing?: (list: PostListResponse, asked: GlobalState) => PostRecord[];
}

export const askFor =
    (page: PostPage): AsyncAction<PostListResponse> =>
    (dispatch, getState) => {
        const collapsedThreads = isCollapsedThreadsEnabled(getState());
        return dispatch(callServer(client => page.ask(client, collapsedThreads), {report: false}));
    };

/** Of what only this device has, no answer tells. */
const isServed = (post: PostRecord): boolean => !isPostPendingOrFailed(post) && !isPostEphemeral(post);

/**
 * What an answer changes, with all that it takes to show its posts. That a post is missing does not prove that it was
 * deleted, as replies may have moved into threads of their own. So it is forgotten, and comes back with the next answer
 * that has it.
 */
export const pageRecords =
    (page: PostPage, list: PostListResponse, asked: GlobalState): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        const {data: needed} = await dispatch(getPostsAdditionalDataBatch(Object.values(list.posts)));
        const missing = page.findMissing?.(list, asked).filter(isServed) ?? [];
        return [...missing.map(postRemoved), receivedPosts(list), page.place(list, getState()), ...needed];
    };

/** Looks between the ends of a page, of which the upper one may be a post beside it. */
const missingInChannel =
    (channelId: string, upperId?: string): PostPage['findMissing'] =>
    ({order, posts, next_post_id, prev_post_id}, asked) => {
        const stored = getAllPosts(asked);
        const timeOf = (id = '') => (posts[id] ?? stored.get(id))?.create_at;
        const from = (prev_post_id && timeOf(order.at(-1))) || 0;
        const to = timeOf(upperId ?? (next_post_id && order[0])) ?? Number.POSITIVE_INFINITY;
        const found = new Set(order);
        const ids = (asked.entities.posts.postsInChannel[channelId] ?? [])
            .flatMap(block => block.order)
            .filter(id => !found.has(id));
        return findPosts(stored, ids).filter(({create_at}) => create_at > from && create_at < to);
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

const placeInChannel =
    (channelId: string, isNewest = false): PostPage['place'] =>
    (list, state) => {
        const recent = isNewest || !list.next_post_id;
        const data = recent ? withEarlyPosts(list, channelId, state) : list;
        return {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent, oldest: !list.prev_post_id};
    };

/** The channel's newest posts. */
export const newestPage = (channelId: string): PostPage => ({
    ask: (client, collapsedThreads) => client.getPosts(channelId, 0, undefined, true, collapsedThreads),
    place: placeInChannel(channelId, true),
    findMissing: missingInChannel(channelId),
});

export const pageBefore = (channelId: string, beforePostId: string): PostPage => ({
    ask: (client, collapsedThreads) =>
        client.getPostsBefore(channelId, beforePostId, 0, undefined, true, collapsedThreads),
    place: data => ({type: 'RECEIVED_POSTS_BEFORE', channelId, data, beforePostId, oldest: !data.prev_post_id}),
    findMissing: missingInChannel(channelId, beforePostId),
});

/** What was written, changed or deleted since a time of the server's. */
export const changesSince = (channelId: string, since: number): PostPage => ({
    ask: (client, collapsedThreads) => client.getPostsSince(channelId, since, true, collapsedThreads),
    place: data => ({type: 'RECEIVED_POSTS_SINCE', channelId, data}),
});

/** A post with its thread and so many posts on either side. */
export const pageAround = (channelId: string, postId: string, perPage: number): PostPage => ({
    async ask(client, collapsedThreads) {
        const [after, thread, before] = await Promise.all([
            client.getPostsAfter(channelId, postId, 0, perPage, true, collapsedThreads),
            client.getPostThread(postId, true, collapsedThreads),
            client.getPostsBefore(channelId, postId, 0, perPage, true, collapsedThreads),
        ]);
        return {
            order: [...after.order, postId, ...before.order],
            posts: {...after.posts, ...thread.posts, ...before.posts},
            next_post_id: after.next_post_id,
            prev_post_id: before.prev_post_id,
        };
    },
    place: placeInChannel(channelId),
    findMissing: missingInChannel(channelId),
});

export const wholeThread = (rootId: string): PostPage => ({
    ask: (client, collapsedThreads) => client.getPostThread(rootId, true, collapsedThreads),
    place: data => ({type: 'RECEIVED_POSTS_IN_THREAD', data, rootId}),
    findMissing: ({posts}, asked) =>
        findPosts(getAllPosts(asked), getPostsInThread(asked).get(rootId)).filter(({id}) => !(id in posts)),
});
