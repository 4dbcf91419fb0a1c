import {isContinuation} from '@/model/posts/authorship';
import {Posts} from '@/model/posts/constants';
import {findPost, findPosts, isPostEphemeral, shouldFilterJoinLeavePost} from '@/model/posts/posts';
import type {PostRecord, StoredPost} from '@/model/posts/types';
import type {UserRecord} from '@/model/users/types';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId, getCurrentUser} from '@/store/selectors/current';
import {shouldShowJoinLeavePosts} from '@/store/selectors/posts/join_leave';
import {
    getAllPosts,
    getPostIdsInChannel,
    getPostsInThread,
    isReplyMention,
    makeGetPostIdsAroundPost,
} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Lookup} from '@/utils/immutable_map';

/** A post with the facts about its neighbours that its row in a post list shows. */
export interface DecoratedPost extends PostRecord {
    /** The first of consecutive replies to the same post. False for the oldest post of the list. */
    isFirstReply: boolean;
    /** The last of consecutive replies to the same post. */
    isLastReply: boolean;
    /** The row above is a reply. */
    previousPostIsComment: boolean;
    /** The root post of a first reply, unless it is the row above. */
    commentedOnPost?: PostRecord;
    /** The row above is by the same author, and at most five minutes older. */
    consecutivePostByUser: boolean;
    /** The number of stored replies in the thread of the post. */
    replyCount: number;
    /** The post notifies the user because of the thread that it is in. */
    isCommentMention: boolean;
    /** The post is the one that a link led to. */
    highlight: boolean;
}

interface Context {
    posts: Lookup<StoredPost>;
    threads: Lookup<string[]>;
    currentUser?: UserRecord;
    focusedPostId?: string;
}

function summarizeThread(post: PostRecord, {posts, threads, currentUser}: Context) {
    if (!currentUser) {
        return {replyCount: 0, isCommentMention: false};
    }
    const replies = findPosts(posts, threads.get(post.root_id || post.id));
    return {
        replyCount: replies.filter(reply => !isPostEphemeral(reply)).length,
        isCommentMention: isReplyMention(posts, post, replies, currentUser),
    };
}

function decorate(
    post: PostRecord,
    older: PostRecord | undefined,
    newer: PostRecord | undefined,
    context: Context,
): DecoratedPost {
    const {root_id: rootId} = post;
    const isFirstReply = Boolean(rootId && older && older.root_id !== rootId);
    return {
        ...post,
        isFirstReply,
        isLastReply: Boolean(rootId) && newer?.root_id !== rootId,
        previousPostIsComment: Boolean(older?.root_id),
        commentedOnPost: isFirstReply && older?.id !== rootId ? findPost(context.posts, rootId) : undefined,
        consecutivePostByUser: Boolean(older && isContinuation(post, older)),
        ...summarizeThread(post, context),
        highlight: post.id === context.focusedPostId,
    };
}

/** Drops hidden posts. They still count as neighbours of the others. */
function decorateAll(ids: string[], showJoinLeave: boolean, context: Context): DecoratedPost[] {
    const username = context.currentUser?.username ?? '';
    return findPosts(context.posts, ids).flatMap((post, index, posts) =>
        shouldFilterJoinLeavePost(post, showJoinLeave, username)
            ? []
            : decorate(post, posts[index + 1], posts[index - 1], context),
    );
}

/**
 * Creates a selector for the newest posts of a channel: 60 by default, and with a count of -1 all that are loaded
 * without a gap. Null if the newest posts are not loaded. All selectors in this file leave out join and leave messages
 * if the user hides them.
 */
export const makeGetPostsInChannel = () =>
    createIdsSelector(
        [
            getAllPosts,
            getPostsInThread,
            getPostIdsInChannel,
            getCurrentUser,
            shouldShowJoinLeavePosts,
            (_state: GlobalState, _channelId: string, count?: number) => count || Posts.POST_CHUNK_SIZE,
        ],
        (posts, threads, ids, currentUser, showJoinLeave, count) =>
            ids && decorateAll(count === -1 ? ids : ids.slice(0, count), showJoinLeave, {posts, threads, currentUser}),
    );

const getPostsInChannel = makeGetPostsInChannel();

/** All posts of the current channel that are loaded without a gap, the newest first. */
export const getPostsInCurrentChannel = (state: GlobalState): DecoratedPost[] | null =>
    getPostsInChannel(state, getCurrentChannelId(state), -1);

/** All older posts of the block, and up to 30 newer ones. */
const AROUND_POST = {postsBeforeCount: -1, postsAfterCount: 30};

/** Creates a selector for a linked post, which is highlighted, all loaded posts before it, and up to 30 after it. */
export function makeGetPostsAroundPost() {
    const getIds = makeGetPostIdsAroundPost();
    return createIdsSelector(
        [
            getAllPosts,
            getPostsInThread,
            (state: GlobalState, postId: string, channelId: string) => getIds(state, postId, channelId, AROUND_POST),
            getCurrentUser,
            shouldShowJoinLeavePosts,
            (_state: GlobalState, postId: string) => postId,
        ],
        (posts, threads, ids, currentUser, showJoinLeave, focusedPostId) =>
            ids && currentUser ? decorateAll(ids, showJoinLeave, {posts, threads, currentUser, focusedPostId}) : null,
    );
}
