import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {getMember} from '../channels/channel_access';
import {liveReplies} from '../threads/replies';
import {presentPost} from './post_view';

/** How the reader wants threads to come along. */
export interface ThreadOptions {
    /** Leaves out the replies of the threads that the posts belong to. */
    skipFetchThreads: boolean;
    /** Replies have lists of their own; roots tell of them. */
    collapsedThreads: boolean;
    collapsedThreadsExtended: boolean;
}

export const WHOLE_THREADS: ThreadOptions = {
    skipFetchThreads: false,
    collapsedThreads: false,
    collapsedThreadsExtended: false,
};

/** The posts in their order, and beside them the threads without which replies make no sense. */
export function listPosts(
    chat: Chat,
    viewer: UserRow,
    posts: readonly PostRecord[],
    {skipFetchThreads, collapsedThreads, collapsedThreadsExtended}: ThreadOptions,
): PostListResponse {
    const roots = posts.flatMap(post => chat.db.posts.get(post.root_id || post.id) ?? []);
    const replies = skipFetchThreads || collapsedThreads ? [] : roots.flatMap(root => liveReplies(chat, root.id));
    const view = {viewerId: viewer.id, extended: collapsedThreadsExtended};
    const all = new Set([...posts, ...roots, ...replies]);
    return {
        order: posts.map(post => post.id),
        posts: Object.fromEntries(Array.from(all, post => [post.id, presentPost(chat, post, view)])),
        next_post_id: '',
        prev_post_id: '',
    };
}

export interface Page {
    page: number;
    size: number;
    /** The post next to which the pages begin, instead of at the channel's end. */
    before?: PostRecord;
    after?: PostRecord;
}

/** Where a page begins and ends among posts that go from the oldest to the newest. */
function boundsOf(posts: readonly PostRecord[], {page, size, before, after}: Page): [number, number] {
    if (after) {
        const next = posts.findLastIndex(post => post.create_at <= after.create_at) + 1;
        const start = Math.min(next + page * size, posts.length);
        return [start, start + size];
    }
    const newer = before ? posts.findIndex(post => post.create_at >= before.create_at) : -1;
    const end = Math.max((newer < 0 ? posts.length : newer) - page * size, 0);
    return [Math.max(end - size, 0), end];
}

/** Part of a channel, newest first, with the ids of the posts on either side of it. */
function partOf(
    chat: Chat,
    viewer: UserRow,
    posts: readonly PostRecord[],
    [start, end]: [number, number],
    options: ThreadOptions,
): PostListResponse {
    return {
        ...listPosts(chat, viewer, posts.slice(start, end).reverse(), options),
        next_post_id: posts[end]?.id ?? '',
        prev_post_id: posts[start - 1]?.id ?? '',
    };
}

const shownPosts = ({db}: Chat, channelId: string, {collapsedThreads}: ThreadOptions): PostRecord[] =>
    (db.channelPosts.get(channelId) ?? []).filter(post => !post.delete_at && !(collapsedThreads && post.root_id));

export function pageOfPosts(
    chat: Chat,
    viewer: UserRow,
    channelId: string,
    page: Page,
    options: ThreadOptions,
): PostListResponse {
    const posts = shownPosts(chat, channelId, options);
    return partOf(chat, viewer, posts, boundsOf(posts, page), options);
}

/** The posts around the place where the user stopped reading. */
export function postsAroundUnread(
    chat: Chat,
    viewer: UserRow,
    channelId: string,
    limits: {before: number; after: number},
    options: ThreadOptions,
): PostListResponse {
    const posts = shownPosts(chat, channelId, options);
    const readUntil = getMember(chat, channelId, viewer.id).last_viewed_at;
    const unread = posts.findLastIndex(post => post.create_at <= readUntil) + 1;
    return partOf(chat, viewer, posts, [Math.max(unread - limits.before, 0), unread + limits.after], options);
}

/** What was written, changed or deleted in a channel since a time. */
export function postsSince(
    chat: Chat,
    viewer: UserRow,
    channelId: string,
    since: number,
    options: ThreadOptions,
): PostListResponse {
    const changed = (chat.db.channelPosts.get(channelId) ?? []).filter(
        post => post.update_at > since && !(options.collapsedThreads && post.root_id),
    );
    return listPosts(chat, viewer, changed.reverse(), options);
}
