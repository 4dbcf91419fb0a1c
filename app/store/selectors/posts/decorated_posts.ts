/*
 * Turns stored posts into list rows that tell how each post relates to the one above and below it.
 * Ids arrive newest first from a channel's recent block or from around one post; `decorateAll`
 * looks them up, leaves out the hidden ones and passes each remaining post with its neighbours to
 * `decorate`, which adds the facts about its thread. Posts, threads and user travel together in
 * one `Context`. Both factories yield null while the ids they need are not loaded.
 */
import {isSameBreath} from '@/model/posts/authorship';
import {Posts} from '@/model/posts/constants';
import {findPost, findPosts, isPostEphemeral, shouldFilterJoinLeavePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import {getCurrentChannelId, getCurrentUser} from '@/store/selectors/current';
import {createTableSelector} from '@/store/selectors/memoize/create';
import {getBool} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {Lookup} from '@/utils/table';
import {getAllPosts, getPostIdsInChannel, getPostsInThread, makeGetPostIdsAroundPost, mentionsUser} from './posts';

/** A post with what its row in a list shows of the posts around it. */
export interface DecoratedPost extends PostRecord {
    /** The first of several comments in a row on one post. */
    isFirstReply: boolean;
    /**
     * True for a comment when the next newer row is not in the same thread, or when there is no
     * newer row.
     */
    isLastReply: boolean;
    previousPostIsComment: boolean;
    /** What the first comment is on, when that does not stand right above it. */
    commentedOnPost?: PostRecord;
    /**
     * Compares with the next older post only, so it is false for the oldest one in the list.
     */
    consecutivePostByUser: boolean;
    replyCount: number;
    isCommentMention: boolean;
    highlight: boolean;
}

interface Context {
    posts: Lookup<PostRecord>;
    threads: Lookup<string[]>;
    currentUser?: UserRecord;
    /**
     * Set only for a list around one post. In a channel list it is undefined, so no row is
     * highlighted.
     */
    focusedPostId?: string;
}

function summarizeThread(post: PostRecord, {posts, threads, currentUser}: Context) {
    if (!currentUser) {
        return {replyCount: 0, isCommentMention: false};
    }
    // A reply looks under its root's id and a root under its own, so the rows of one thread share
    // one count.
    const replies = findPosts(posts, threads.get(post.root_id || post.id));
    return {
        replyCount: replies.filter(reply => !isPostEphemeral(reply)).length,
        isCommentMention: mentionsUser(posts, post, replies, currentUser),
    };
}

function decorate(
    post: PostRecord,
    older: PostRecord | undefined,
    newer: PostRecord | undefined,
    context: Context,
): DecoratedPost {
    const {root_id: rootId} = post;
    // The oldest row has no older neighbour to compare with, so even a comment gets false there,
    // and no `commentedOnPost`. For a comment on post 2 right above post 2, this is true, but
    // `commentedOnPost` stays undefined.
    const isFirstReply = Boolean(rootId && older && older.root_id !== rootId);
    return {
        ...post,
        isFirstReply,
        isLastReply: Boolean(rootId) && newer?.root_id !== rootId,
        previousPostIsComment: Boolean(older?.root_id),
        commentedOnPost: isFirstReply && older?.id !== rootId ? findPost(context.posts, rootId) : undefined,
        consecutivePostByUser: Boolean(older && isSameBreath(post, older)),
        ...summarizeThread(post, context),
        highlight: post.id === context.focusedPostId,
    };
}

/** A hidden post still counts as the neighbour of those around it. */
function decorateAll(ids: string[], showJoinLeave: boolean, context: Context): DecoratedPost[] {
    const username = context.currentUser?.username ?? '';
    // The list is newest first: `index + 1` is the older neighbour and `index - 1` the newer one.
    // At either end the lookup gives undefined, which `decorate` accepts.
    return findPosts(context.posts, ids).flatMap((post, index, posts) =>
        shouldFilterJoinLeavePost(post, showJoinLeave, username)
            ? []
            : decorate(post, posts[index + 1], posts[index - 1], context),
    );
}

/** Whether the user wants to read of others coming and going. */
export const showsJoinLeave = (state: GlobalState): boolean =>
    getBool(state, Preferences.CATEGORY_ADVANCED_SETTINGS, Preferences.ADVANCED_FILTER_JOIN_LEAVE, true);

/** The newest posts of a channel, so many of them, or all for −1. */
export const makeGetPostsInChannel = () =>
    createTableSelector(
        [
            getAllPosts,
            getPostsInThread,
            getPostIdsInChannel,
            getCurrentUser,
            showsJoinLeave,
            (_state: GlobalState, _channelId: string, count?: number) => count || Posts.POST_CHUNK_SIZE,
        ],
        (posts: Lookup<PostRecord>, threads: Lookup<string[]>, ids, currentUser, showJoinLeave, count) =>
            ids && decorateAll(count === -1 ? ids : ids.slice(0, count), showJoinLeave, {posts, threads, currentUser}),
    );

const getPostsInChannel = makeGetPostsInChannel();

export const getPostsInCurrentChannel = (state: GlobalState): DecoratedPost[] | null =>
    getPostsInChannel(state, getCurrentChannelId(state), -1);

/**
 * All older posts and up to 30 newer ones. With the post at index 40, the list starts at index 10.
 * It stands outside the selector so that `getIds` receives the same object on each call.
 */
const AROUND_POST = {postsBeforeCount: -1, postsAfterCount: 30};

export function makeGetPostsAroundPost() {
    const getIds = makeGetPostIdsAroundPost();
    return createTableSelector(
        [
            getAllPosts,
            getPostsInThread,
            (state: GlobalState, postId: string, channelId: string) => getIds(state, postId, channelId, AROUND_POST),
            getCurrentUser,
            showsJoinLeave,
            (_state: GlobalState, postId: string) => postId,
        ],
        (posts: Lookup<PostRecord>, threads: Lookup<string[]>, ids, currentUser, showJoinLeave, focusedPostId) =>
            ids && currentUser ? decorateAll(ids, showJoinLeave, {posts, threads, currentUser, focusedPostId}) : null,
    );
}
