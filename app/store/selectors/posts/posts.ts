import {Posts} from '@/model/posts/constants';
import {
    comparePosts,
    findPost,
    findPosts,
    isOnServer,
    isOwnMessage,
    isPendingPost,
    isPostCommentMention,
    isPostEphemeral,
    isPostOwner,
    isPostPendingOrFailed,
    shouldIgnorePost,
} from '@/model/posts/posts';
import type {LinkMetadata, PostBlock, PostRecord, StoredPost} from '@/model/posts/types';
import {getPreferenceKey, type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId, getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {Lookup} from '@/utils/immutable_map';
import {byId} from '@/utils/records';

/**
 * The posts by id. Entries without an `id` only hold data about a post that is not stored, and `getPost` skips them.
 */
export const getAllPosts = (state: GlobalState) => state.entities.posts.posts;

export const getPost = (state: GlobalState, postId: string): PostRecord | undefined =>
    findPost(getAllPosts(state), postId);

/** Whether the store knows that a post was deleted. It may have only a tombstone, with a `channel_id` but no `id`. */
export const isPostDeleted = (state: GlobalState, postId: string): boolean => {
    const post = getAllPosts(state).get(postId);
    return post?.id ? post.state === Posts.POST_DELETED : Boolean(post?.channel_id);
};

/** The server's id of a post that had this temporary id on the device. Undefined if the store doesn't have it. */
export const getSentPostId = (state: GlobalState, pendingId: string): string | undefined =>
    [...getAllPosts(state).values()].find(post => post.pending_post_id === pendingId && post.id !== pendingId)?.id;

/** Whether the user has saved the post. */
export const isPostFlagged = (postId: string, preferences: Record<string, PreferenceRecord>): boolean =>
    getPreferenceKey(Preferences.CATEGORY_FLAGGED_POST, postId) in preferences;

/** Whether a post is shown in its thread only, not in its channel. */
export const isReadInThread = (state: GlobalState, post?: PostRecord): boolean =>
    Boolean(post?.root_id) && isCollapsedThreadsEnabled(state);

/** Whether the user has marked the channel as read by writing this post. */
export const marksChannelRead = (state: GlobalState, post: PostRecord): boolean =>
    isOwnMessage(getCurrentUserId(state), post) && !isReadInThread(state, post);

/** Whether the post counts as unread in its channel, which the user has seen until the given time. */
export const isUnreadSince = (state: GlobalState, post: PostRecord, seenUntil: number): boolean =>
    post.create_at > seenUntil &&
    !post.delete_at &&
    isOnServer(post) &&
    !shouldIgnorePost(post) &&
    !isReadInThread(state, post) &&
    !isOwnMessage(getCurrentUserId(state), post);

/** Whether the post is the root post of the open thread. */
export const isPostSelected = (state: GlobalState, postId: string): boolean =>
    Boolean(postId) && state.entities.posts.selectedPostId === postId;

/** The root post of the open thread. Null if no thread is open. */
export function getSelectedPost(state: GlobalState): PostRecord | null | undefined {
    const {selectedPostId} = state.entities.posts;
    return selectedPostId ? getPost(state, selectedPostId) : null;
}

/** The reactions of all posts, by post id. */
export const getReactionsForPosts = (state: GlobalState) => state.entities.posts.reactions;

export const postHasReactions = (state: GlobalState, postId: string): boolean =>
    Object.keys(getReactionsForPosts(state).get(postId) ?? {}).length > 0;

/** Link previews by post id and URL. Those that were requested without a post are stored under their URL alone. */
export const getOpenGraphMetadata = (state: GlobalState) => state.entities.posts.openGraph;

export const getOpenGraphMetadataForUrl = (state: GlobalState, postId: string, url: string) =>
    getOpenGraphMetadata(state).get(postId)?.[url] as LinkMetadata | undefined;

/**
 * The URL to which a shortened link redirects: undefined before the server was asked, the link itself if that failed.
 */
export const getExpandedLink = (state: GlobalState, url: string): string | undefined =>
    state.entities.posts.expandedURLs[url];

/** The ids of the replies, by the id of their root post. */
export const getPostsInThread = (state: GlobalState) => state.entities.posts.postsInThread;

/** The ids of the loaded replies in the thread of a post. For a reply, `rootId` has to be given. */
export const getThreadForPost = (state: GlobalState, postId: string, rootId?: string): string[] | undefined =>
    getPostsInThread(state).get(rootId || postId);

/** Whether the store has replies to the post. */
export const isRootPost = (state: GlobalState, postId: string): boolean =>
    Boolean(getPostsInThread(state).get(postId)?.length);

/**
 * Creates a selector for the ids of a root post and its replies, the newest first. Empty without the root post. It
 * searches all posts, and so also finds replies that `postsInThread` lacks, such as search results.
 */
export const makeGetPostIdsForThread = () =>
    createIdsSelector([getAllPosts, (_state: GlobalState, rootId: string) => rootId], (posts, rootId) => {
        const thread = findPosts(posts, [rootId]);
        if (thread.length) {
            posts.forEach(post => {
                if (post.id && post.root_id === rootId) {
                    thread.push(post);
                }
            });
        }
        return thread.sort(comparePosts).map(byId);
    });

/** The number of older and newer posts around a post: 30 by default, -1 for all of them. */
export interface NeighbourCounts {
    postsBeforeCount?: number;
    postsAfterCount?: number;
}

/** Returns an id with its neighbours. */
function idsAround(
    ids: string[],
    postId: string,
    {postsBeforeCount: older = 30, postsAfterCount: newer = 30}: NeighbourCounts = {},
): string[] {
    const index = ids.indexOf(postId);
    return ids.slice(newer < 0 ? 0 : Math.max(index - newer, 0), older < 0 ? undefined : index + older + 1);
}

/** Like `makeGetPostIdsForThread`, but only with the neighbours of a post. All ids if the thread lacks that post. */
export const makeGetPostIdsForThreadWithLimit = () =>
    createIdsSelector(
        [
            makeGetPostIdsForThread(),
            (_state: GlobalState, _rootId: string, postId: string) => postId,
            (_state: GlobalState, _rootId: string, _postId: string, neighbours?: NeighbourCounts) => neighbours,
        ],
        (ids, postId, neighbours) => (ids.includes(postId) ? idsAround(ids, postId, neighbours) : ids),
    );

/** Creates a selector for the number of a post's stored replies, without deleted and ephemeral ones. */
export const makeGetCommentCountForPost = () =>
    createSelector(
        [getAllPosts, getPostsInThread, (_state: GlobalState, post?: PostRecord) => post?.id],
        (posts, threads, postId = '') =>
            findPosts(posts, threads.get(postId)).filter(reply => !isPostEphemeral(reply)).length,
    );

/** Whether the user's notification settings count this reply as a mention. */
export const isReplyMention = (
    posts: Lookup<StoredPost>,
    post: PostRecord,
    replies: PostRecord[],
    currentUser: UserRecord,
): boolean =>
    isPostCommentMention({
        post,
        currentUser,
        threadRepliedToByCurrentUser: replies.some(reply => isPostOwner(currentUser.id, reply)),
        rootPost: findPost(posts, post.root_id || post.id),
    });

/**
 * Creates a selector that applies `isReplyMention` to a post, given its id and its root id. False if the thread has no
 * replies.
 */
export const makeIsPostCommentMention = () =>
    createSelector(
        [getAllPosts, getThreadForPost, getCurrentUser, (_state: GlobalState, postId: string) => postId],
        (posts, replyIds, currentUser, postId) => {
            const post = findPost(posts, postId);
            return Boolean(
                post &&
                    currentUser &&
                    replyIds?.length &&
                    isReplyMention(posts, post, findPosts(posts, replyIds), currentUser),
            );
        },
    );

/** Finds a block of a channel's posts. Null if no posts of the channel were loaded yet. */
export function findPostBlock(
    state: GlobalState,
    channelId: string,
    test: (block: PostBlock) => boolean | undefined,
): PostBlock | null | undefined {
    const blocks = state.entities.posts.postsInChannel[channelId];
    return blocks ? blocks.find(test) : null;
}

const isRecent = ({recent}: PostBlock): boolean => recent;

/** The block with the newest posts of a channel. */
export const getRecentPostsChunkInChannel = (state: GlobalState, channelId: string) =>
    findPostBlock(state, channelId, isRecent);

/**
 * The ids of the block with the newest posts of a channel, the newest first, with pending and failed posts. Null if it
 * is not loaded.
 */
export const getPostIdsInChannel = (state: GlobalState, channelId: string): string[] | null =>
    getRecentPostsChunkInChannel(state, channelId)?.order ?? null;

export const getPostIdsInCurrentChannel = (state: GlobalState): string[] | null =>
    getPostIdsInChannel(state, getCurrentChannelId(state));

/** After this time, there are probably newer posts of other users. */
const JUST_SENT_MS = 5 * 60_000;

/**
 * The ids of the posts that the user has written in a channel, the newest first: failed, pending and just sent ones. Until
 * the channel is loaded, they are not listed.
 */
export const getWrittenPostIdsInChannel = createIdsSelector(
    [getAllPosts, getCurrentUserId, isCollapsedThreadsEnabled, (_state: GlobalState, channelId: string) => channelId],
    (posts, userId, collapsedThreads, channelId) => {
        // Posts that were loaded later have no temporary id, which ends with the time of the device's clock.
        const isJustWritten = ({pending_post_id: id = ''}: PostRecord) =>
            isPendingPost(id, userId) && Number(id.slice(userId.length + 1)) > Date.now() - JUST_SENT_MS;
        return findPosts(posts, [...posts.keys()])
            .filter(
                post =>
                    post.channel_id === channelId &&
                    (isPostPendingOrFailed(post) || isJustWritten(post)) &&
                    !(collapsedThreads && post.root_id),
            )
            .sort(comparePosts)
            .map(byId);
    },
);

const getLastPosts = createIdsSelector(
    [getAllPosts, (state: GlobalState) => state.entities.posts.postsInChannel],
    (posts, channels) =>
        findPosts(
            posts,
            Object.values(channels).map(blocks => blocks.find(isRecent)?.order[0] ?? ''),
        ),
);

/** The newest post of each channel whose newest posts were loaded, by channel id. It may be pending or failed. */
export const getLastPostPerChannel = createSelector(
    [getLastPosts],
    (posts): Record<string, PostRecord> => Object.fromEntries(posts.map(post => [post.channel_id, post])),
);

/** Creates a selector for the block of a channel's posts that contains a post. */
export const makeGetPostsChunkAroundPost = () =>
    createIdsSelector(
        [
            (state: GlobalState, _postId: string, channelId: string) => state.entities.posts.postsInChannel[channelId],
            (_state: GlobalState, postId: string) => postId,
        ],
        (blocks, postId) => (blocks ? blocks.findLast(({order}) => order.includes(postId)) : null),
    );

/** Creates a selector for the ids of a post and its neighbours in the channel. Null if the post is not loaded. */
export const makeGetPostIdsAroundPost = () =>
    createIdsSelector(
        [
            makeGetPostsChunkAroundPost(),
            (_state: GlobalState, postId: string) => postId,
            (_state: GlobalState, _postId: string, _channelId: string, neighbours?: NeighbourCounts) => neighbours,
        ],
        (block, postId, neighbours) => (block ? idsAround(block.order, postId, neighbours) : null),
    );
