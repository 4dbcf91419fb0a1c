import type {
    LinkMetadata,
    MessageType,
    PostListResponse,
    PostRecord,
    ReactionRecord,
    StoredPost,
} from '@/model/posts/types';
import type {PostsState} from '@/store/state';
import {type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {put, removeItem, withItem} from '@/utils/records';
import {combineReducers, type NoData, type Reducer, slice} from '../slice';
import {handlePosts} from './posts/handle_posts';
import {messagesHistory} from './posts/messages_history';
import {openGraph} from './posts/open_graph';
import {postsInChannel} from './posts/posts_in_channel';
import {postsInThread} from './posts/posts_in_thread';
import {reactions} from './posts/reactions';

/*
 * The posts of the store: `posts` holds the records, `postsInChannel` and `postsInThread` their order. A channel's
 * posts are stored in blocks, because there can be gaps between the pages that were loaded.
 */

export interface PostTypes {
    /** A post has arrived that isn't new. In the list of its channel, it only takes the place of its pending copy. */
    RECEIVED_POST: {data: PostRecord};
    /** A new post, also added to the list of its channel. With collapsed threads, replies are not. */
    RECEIVED_NEW_POST: {data: PostRecord; features?: {collapsedThreadsEnabled?: boolean}};
    /** New posts of one channel, the oldest first. */
    RECEIVED_NEW_POSTS: {data: PostRecord[]; features?: {collapsedThreadsEnabled?: boolean}};
    /**
     * Stores posts, but adds them to no list. The next five actions do that for a page, and need its posts stored
     * first.
     */
    RECEIVED_POSTS: {data: {posts?: Record<string, PostRecord> | PostRecord[]}};
    RECEIVED_POSTS_BEFORE: {channelId: string; data: PostListResponse; beforePostId: string; oldest?: boolean};
    RECEIVED_POSTS_IN_CHANNEL: {channelId: string; data: PostListResponse; recent?: boolean; oldest?: boolean};
    RECEIVED_POSTS_IN_THREAD: {rootId: string; data: Pick<PostListResponse, 'posts'>};
    /**
     * Adds posts to the newest ones of a channel. With `prev_post_id`, they are the channel's newest page, and replace the
     * list, which may lack posts. Only later posts, and those that are not sent yet, are kept.
     */
    RECEIVED_POSTS_SINCE: {channelId: string; data: PostListResponse};
    /** Marks a stored post as deleted, and removes its replies. */
    POST_DELETED: {data: PostRecord};
    /** Removes a post and its replies from the store. */
    POST_REMOVED: {data: PostRecord};
    /** The id of the post that a link led to, or empty. */
    RECEIVED_FOCUSED_POST: {data: string; channelId?: string};
    /** The id of the open thread's root post, or empty. */
    RECEIVED_POST_SELECTED: {data: string};
    RECEIVED_REACTION: {data: ReactionRecord};
    REACTION_DELETED: {data: ReactionRecord};
    REDIRECT_LOCATION_SUCCESS: {data: {url: string; location: string}};
    REDIRECT_LOCATION_FAILURE: {data: {url: string}; error?: unknown};

    /* Unused: only app/unused dispatches these, if anything. */
    CREATE_POST_RESET_REQUEST: NoData;
    GET_POSTS_SUCCESS: NoData;
    GET_POSTS_FAILURE: {error: unknown};
    GET_POSTS_SINCE_SUCCESS: NoData;
    RECEIVED_POSTS_AFTER: {channelId: string; data: PostListResponse; afterPostId: string; recent?: boolean};
    RECEIVED_REACTIONS: {data: ReactionRecord[]; postId: string};
    RECEIVED_OPEN_GRAPH_METADATA: {data: LinkMetadata; url: string};
    ADD_MESSAGE_INTO_HISTORY: {data: string};
    RESET_HISTORY_INDEX: {data: MessageType};
    MOVE_HISTORY_INDEX_BACK: {data: MessageType};
    MOVE_HISTORY_INDEX_FORWARD: {data: MessageType};
}

/** The temporary ids of posts that this device is sending. */
export const handlePendingPosts = slice<string[]>([], {
    RECEIVED_NEW_POST: (ids, {data}) => (data.id === data.pending_post_id ? withItem(ids, data.id) : ids),
    RECEIVED_POST: (ids, {data}) => removeItem(ids, data.pending_post_id ?? ''),
    POST_REMOVED: (ids, {data}) => removeItem(ids, data.id),
});

/** Shortened links and the URLs to which they redirect. */
export const expandedURLs = slice<Record<string, string>>(
    {},
    {
        REDIRECT_LOCATION_SUCCESS: (urls, {data}) => put(urls, data.url, data.location),
        /** Stored as its own target, so that it is not requested again. */
        REDIRECT_LOCATION_FAILURE: (urls, {data}) => put(urls, data.url, data.url),
    },
);

type PostTable = ImmutableMap<StoredPost>;

const parts = combineReducers<PostsState, [previous: PostTable, next: PostTable]>({
    posts: (_state, _action, _previous, next) => next,
    pendingPostIds: handlePendingPosts,
    postsInChannel,
    postsInThread,
    selectedPostId: slice('', {RECEIVED_POST_SELECTED: (_id, {data}) => data}),
    currentFocusedPostId: slice('', {RECEIVED_FOCUSED_POST: (_id, {data}) => data}),
    reactions,
    openGraph,
    messagesHistory,
    expandedURLs,
});

/**
 * The reducer of the posts and their lists. The lists are sorted by time, so they need the table of posts before and
 * after the action.
 */
export const posts: Reducer<PostsState> = (state, action) =>
    parts(state, action, state?.posts ?? immutableMap(), handlePosts(state?.posts, action));
