import {Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import type {Lookup} from '@/utils/immutable_map';
import {Posts} from './constants';
import type {PostRecord, StoredPost} from './types';

const {POST_TYPES} = Posts;

/** Whether a post is being sent, or could not be sent. */
export const isPostPendingOrFailed = (post: StoredPost): boolean =>
    Boolean(post.failed) || (Boolean(post.id) && post.id === post.pending_post_id);

/** Whether the id is the temporary one of a post that is not sent yet. It begins with the id of the user. */
export const isPendingPost = (postId: string, userId: string): boolean => postId.startsWith(userId);

/** Compares two posts: failed ones come first, then those that are being sent, then the newest. */
export function comparePosts(a: PostRecord, b: PostRecord): number {
    const rank = (post: PostRecord) => (post.failed ? 2 : Number(isPostPendingOrFailed(post)));
    return Math.sign(rank(b) - rank(a) || b.create_at - a.create_at);
}

type PostLookup = Lookup<StoredPost>;

/** Returns a stored post, and undefined for a fragment. */
export function findPost(posts: PostLookup, id: string): PostRecord | undefined {
    const post = posts.get(id);
    return post?.id ? post : undefined;
}

/** Returns the stored posts with these ids, and skips the others. */
export const findPosts = (posts: PostLookup, ids: readonly string[] = []): PostRecord[] =>
    ids.flatMap(id => findPost(posts, id) ?? []);

/** Whether the id is that of a list item that combines several user-activity posts. */
export const isCombinedUserActivityPost = (id: string): boolean => /^user-activity-[^_]+(?:_[^_]+)*$/.test(id);

/** Returns the posts that a list item combines, or the post itself. */
export const getCombinedPosts = (posts: PostLookup, post: PostRecord): PostRecord[] =>
    post.type === POST_TYPES.COMBINED_USER_ACTIVITY && post.system_post_ids
        ? findPosts(posts, post.system_post_ids)
        : [post];

/** Returns when the server received a post. NaN for an unsent or unknown one, so that every comparison is false. */
export function getSentTime(posts: PostLookup, id = ''): number {
    const post = findPost(posts, id);
    return post && !isPostPendingOrFailed(post) ? post.create_at : Number.NaN;
}

const isSent = (posts: PostLookup) => (id: string) => getSentTime(posts, id) > 0;

/** Returns when the newest post was sent, or NaN. `ids` are newest first; pending and failed posts are skipped. */
export const newestTime = (posts: PostLookup, ids: string[]): number => getSentTime(posts, ids.find(isSent(posts)));
/** Like `newestTime`, but for the oldest post. */
export const oldestTime = (posts: PostLookup, ids: string[]): number => getSentTime(posts, ids.findLast(isSent(posts)));

export const getLastCreateAt = (posts: PostRecord[]): number =>
    posts.reduce((latest, post) => Math.max(latest, post.create_at), 0);

export const fromAutoResponder = (post: PostRecord): boolean => post.type === Posts.SYSTEM_AUTO_RESPONDER;

export const isEdited = (post: PostRecord): boolean => post.edit_at > 0;

export const isFromWebhook = (post: PostRecord): boolean => post.props?.from_webhook === 'true';

/** Whether only this user can see the post. Deleted posts count as ephemeral, too. */
export const isPostEphemeral = (post: PostRecord): boolean =>
    post.type === POST_TYPES.EPHEMERAL ||
    post.type === POST_TYPES.EPHEMERAL_ADD_TO_CHANNEL ||
    post.state === Posts.POST_DELETED;

/** Whether the server has the post. Pending, failed and ephemeral posts exist on this device only. */
export const isOnServer = (post: PostRecord): boolean => !isPostPendingOrFailed(post) && !isPostEphemeral(post);

export const isPostOwner = (userId: string, post: PostRecord): boolean => post.user_id === userId;

/** Whether the type starts with "system_". Those of ephemeral posts and automatic replies do so, too. */
export const isSystemMessage = (post: PostRecord): boolean =>
    Boolean(post.type?.startsWith(Posts.SYSTEM_MESSAGE_PREFIX));

/**
 * Whether the post is a notice of the system. Automatic replies have the type of a system message, but are shown as
 * messages of their author.
 */
export const isNotice = (post: PostRecord): boolean => isSystemMessage(post) && !fromAutoResponder(post);

/** Whether the user wrote the post themselves. False for system messages and webhooks. */
export const isOwnMessage = (userId: string, post: PostRecord): boolean =>
    isPostOwner(userId, post) && !isSystemMessage(post) && !isFromWebhook(post);

/** Whether posts of this type say who joined or left a channel or team. */
export const isUserActivityPost = (type: string): boolean => Posts.USER_ACTIVITY_POST_TYPES.includes(type);

/** Whether a new post leaves the unread counts unchanged, such as "Ada joined the channel". */
export const shouldIgnorePost = (post: PostRecord): boolean => Posts.IGNORE_POST_TYPES.includes(post.type);

const JOIN_LEAVE_TYPES: readonly string[] = [
    POST_TYPES.JOIN_LEAVE,
    POST_TYPES.JOIN_CHANNEL,
    POST_TYPES.LEAVE_CHANNEL,
    POST_TYPES.ADD_REMOVE,
    POST_TYPES.ADD_TO_CHANNEL,
    POST_TYPES.REMOVE_FROM_CHANNEL,
    POST_TYPES.JOIN_TEAM,
    POST_TYPES.LEAVE_TEAM,
    POST_TYPES.ADD_TO_TEAM,
    POST_TYPES.REMOVE_FROM_TEAM,
    POST_TYPES.COMBINED_USER_ACTIVITY,
];

function concernsUser({props, user_activity_posts}: PostRecord, username: string): boolean {
    return (
        Boolean(props && username) &&
        (user_activity_posts?.some(post => concernsUser(post, username)) ||
            [props.username, props.addedUsername, props.removedUsername].includes(username))
    );
}

/** Whether the post is hidden because the user does not want to see that others join and leave. */
export const shouldFilterJoinLeavePost = (post: PostRecord, showJoinLeave: boolean, currentUsername: string): boolean =>
    !showJoinLeave && JOIN_LEAVE_TYPES.includes(post.type) && !concernsUser(post, currentUsername);

interface CommentMentionQuestion {
    post: PostRecord;
    currentUser: UserRecord;
    threadRepliedToByCurrentUser: boolean;
    rootPost?: PostRecord;
}

/** Whether a reply notifies the user, by their setting for threads that they have started or replied to. */
export function isPostCommentMention({
    post,
    currentUser,
    threadRepliedToByCurrentUser,
    rootPost,
}: CommentMentionQuestion): boolean {
    if (isPostOwner(currentUser.id, post) && !post.props?.from_webhook) {
        return false;
    }
    const startedThread = rootPost?.user_id === currentUser.id;
    switch (currentUser.notify_props?.comments) {
        case Preferences.COMMENTS_ANY:
            return startedThread || threadRepliedToByCurrentUser;
        case Preferences.COMMENTS_ROOT:
            return startedThread;
        default:
            return false;
    }
}
