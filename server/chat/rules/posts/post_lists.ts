import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {getMember} from '../channels/channel_access';
import {getReplies} from '../threads/replies';
import {presentPost} from './post_view';

/** The options for replies in a list of posts. The names are those of the query's parameters. */
export interface ThreadOptions {
    /** Leaves out further replies of the posts' threads. */
    skipFetchThreads: boolean;
    /** Leaves out all replies when the posts of a channel are listed. In other lists, works like `skipFetchThreads`. */
    collapsedThreads: boolean;
    /** Adds complete users, not just ids, as participants. */
    collapsedThreadsExtended: boolean;
}

/** Adds all replies in the posts' threads. */
export const WITH_THREADS: ThreadOptions = {
    skipFetchThreads: false,
    collapsedThreads: false,
    collapsedThreadsExtended: false,
};

/**
 * Creates the answer for a list of posts. `order` has only their ids. `posts` also has the root posts of their threads
 * and, depending on the options, the other replies.
 */
export function createPostList(
    chat: Chat,
    viewer: UserRow,
    posts: readonly PostRecord[],
    {skipFetchThreads, collapsedThreads, collapsedThreadsExtended}: ThreadOptions,
): PostListResponse {
    const roots = [...new Set(posts.flatMap(post => chat.db.posts.get(post.root_id || post.id) ?? []))];
    const replies = skipFetchThreads || collapsedThreads ? [] : roots.flatMap(root => getReplies(chat, root.id));
    const view = {viewerId: viewer.id, extended: collapsedThreadsExtended, summaries: new Map()};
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
    /** The posts before or after which the first page begins. By default, it begins at the newest post. */
    before?: PostRecord;
    after?: PostRecord;
}

/** Returns the indexes where a page starts and ends. The posts are sorted from the oldest to the newest. */
function getPageBounds(posts: readonly PostRecord[], {page, size, before, after}: Page): [number, number] {
    if (after) {
        const next = posts.findLastIndex(post => post.create_at <= after.create_at) + 1;
        const start = Math.min(next + page * size, posts.length);
        return [start, start + size];
    }
    const newer = before ? posts.findIndex(post => post.create_at >= before.create_at) : -1;
    const end = Math.max((newer < 0 ? posts.length : newer) - page * size, 0);
    return [Math.max(end - size, 0), end];
}

/** Creates the answer for a part of a channel, newest post first, with the ids of the posts before and after it. */
function createPartialList(
    chat: Chat,
    viewer: UserRow,
    posts: readonly PostRecord[],
    [start, end]: [number, number],
    options: ThreadOptions,
): PostListResponse {
    return {
        ...createPostList(chat, viewer, posts.slice(start, end).reverse(), options),
        next_post_id: posts[end]?.id ?? '',
        prev_post_id: posts[start - 1]?.id ?? '',
    };
}

const getVisiblePosts = ({db}: Chat, channelId: string, {collapsedThreads}: ThreadOptions): PostRecord[] =>
    (db.channelPosts.get(channelId) ?? []).filter(post => !post.delete_at && !(collapsedThreads && post.root_id));

/** Returns a page of a channel's posts, newest first, with the ids of the posts before and after the page. */
export function getPostPage(
    chat: Chat,
    viewer: UserRow,
    channelId: string,
    page: Page,
    options: ThreadOptions,
): PostListResponse {
    const posts = getVisiblePosts(chat, channelId, options);
    return createPartialList(chat, viewer, posts, getPageBounds(posts, page), options);
}

/** Returns the posts before and after the user's first unread one. */
export function getPostsAroundUnread(
    chat: Chat,
    viewer: UserRow,
    channelId: string,
    limits: {before: number; after: number},
    options: ThreadOptions,
): PostListResponse {
    const posts = getVisiblePosts(chat, channelId, options);
    const lastViewedAt = getMember(chat, channelId, viewer.id).last_viewed_at;
    const firstUnread = posts.findLastIndex(post => post.create_at <= lastViewedAt) + 1;
    return createPartialList(
        chat,
        viewer,
        posts,
        [Math.max(firstUnread - limits.before, 0), firstUnread + limits.after],
        options,
    );
}

/** Returns the posts of a channel that were created, changed or deleted since a time. */
export function getPostsSince(
    chat: Chat,
    viewer: UserRow,
    channelId: string,
    since: number,
    options: ThreadOptions,
): PostListResponse {
    const changed = (chat.db.channelPosts.get(channelId) ?? []).filter(
        post => post.update_at > since && !(options.collapsedThreads && post.root_id),
    );
    return createPostList(chat, viewer, changed.reverse(), options);
}
