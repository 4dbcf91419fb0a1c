import {Posts} from '@/model/posts/constants';
import {isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostFragment, PostRecord, StoredPost} from '@/model/posts/types';
import {dropWhere, type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {merge} from '@/utils/records';
import {slice} from '../../slice';
import {onChannelRemoved, onReceivedPosts} from './handlers';
import {removeUnneededMetadata} from './metadata';
import {getReplyChanges} from './reply_changes';

type PostTable = ImmutableMap<StoredPost>;

const asDeleted = <T extends StoredPost>(post: T): T => ({
    ...post,
    state: Posts.POST_DELETED,
    file_ids: [],
    has_reactions: false,
});

/** Some copies of a post lack `is_following`. */
const keepFollowing = (post: PostRecord, stored?: StoredPost): PostRecord =>
    typeof stored?.is_following === 'boolean' && typeof post.is_following !== 'boolean' && post.update_at > 0
        ? {...post, is_following: stored.is_following}
        : post;

/** A copy that is older than the last reply has an old count and old participants. */
const keepReplies = (post: PostRecord, {last_reply_at = 0, reply_count, participants}: Partial<StoredPost> = {}) =>
    last_reply_at > post.update_at ? {...post, last_reply_at, reply_count, participants} : post;

/** Stored for a deleted post that was never stored or was removed, so that an older copy is ignored when it arrives. */
const toTombstone = ({channel_id, update_at}: StoredPost): PostFragment => ({channel_id, update_at});

/** Whether a reply was deleted with its root post. Unsent replies are kept, see `dropReplies`. */
const isDeletedWith = (root: StoredPost | undefined, reply: PostRecord): boolean =>
    root !== undefined &&
    (!root.id || root.state === Posts.POST_DELETED) &&
    root.update_at >= reply.update_at &&
    !isPostPendingOrFailed(reply);

/** Stores a post in a mutable table. */
function receive(posts: PostTable, received: PostRecord): void {
    const {id, root_id: rootId, pending_post_id: pendingId} = received;
    if (pendingId && pendingId !== id) {
        posts.delete(pendingId);
    }
    const stored = posts.get(id);
    if ((stored && stored.update_at >= received.update_at) || isDeletedWith(posts.get(rootId), received)) {
        return;
    }
    const post = removeUnneededMetadata(keepReplies(keepFollowing(received, stored), stored));
    if (!(post.delete_at > 0)) {
        posts.set(id, post);
    } else {
        posts.set(id, stored?.id ? asDeleted(post) : toTombstone(post));
    }
    const root = posts.get(rootId);
    if (root) {
        posts.set(rootId, merge(root, getReplyChanges(root, post, root)));
    }
}

/** Keeps unsent replies: their texts go back to a text box. */
const dropReplies = (posts: PostTable, {id, root_id}: PostRecord): PostTable =>
    root_id ? posts : dropWhere(posts, post => post.root_id === id && !isPostPendingOrFailed(post));

/**
 * The reducer of the posts by id. A deleted post keeps an entry, so that an older copy is ignored when it arrives. Such
 * an entry can lack all fields but `channel_id` and `update_at`.
 */
export const handlePosts = slice<PostTable>(immutableMap(), {
    ...onReceivedPosts((posts, received) =>
        posts.withMutations(next => {
            for (const post of received) {
                receive(next, post);
            }
        }),
    ),
    POST_DELETED: (posts, {data: post}) => {
        const {id, update_at} = post;
        const stored = posts.get(id);
        return dropReplies(posts, post).set(
            id,
            stored ? asDeleted({...stored, update_at: Math.max(stored.update_at, update_at)}) : toTombstone(post),
        );
    },
    /** Raises the time of the post, so that a copy that still has the reaction is ignored when it arrives. */
    REACTION_DELETED: (posts, {data: {post_id: id, create_at = 0}}) => {
        const post = posts.get(id);
        return post?.id ? posts.set(id, {...post, update_at: Math.max(post.update_at, create_at + 1) + 1}) : posts;
    },
    POST_REMOVED: (posts, {data}) => {
        const stored = posts.get(data.id);
        if (!stored) {
            return posts;
        }
        const others = dropReplies(posts, data);
        return stored.state === Posts.POST_DELETED ? others.set(data.id, toTombstone(stored)) : others.delete(data.id);
    },
    ...onChannelRemoved((posts, channelId) => dropWhere(posts, post => post.channel_id === channelId)),
    /** Also stored without the post, which takes the value over when it arrives. */
    FOLLOW_CHANGED_THREAD: (posts, {data}) =>
        posts.set(data.id, {update_at: 0, ...posts.get(data.id), is_following: data.following}),
});
