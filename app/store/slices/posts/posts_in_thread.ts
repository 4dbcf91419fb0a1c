/*
 * Tracks which replies belong to which root, as lists of ids that grow with single posts, pages of
 * a channel and pages of a thread. Root posts get no entry of their own from these; a list starts
 * with the first reply. The posts themselves are in the table of `handlePosts`.
 */
import type {PostRecord, StoredPost} from '@/model/posts/types';
import {dropWhere, type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {byId, removeItem, union, withItem} from '@/utils/records';
import {slice} from '../../slice';
import {onChannelRemoved} from './handlers';

type Threads = ImmutableMap<string[]>;
type Page = {data: {posts: Record<string, PostRecord>}};

/**
 * A sent reply takes over from its pending copy: with ids a and p, a reply b whose pending id is p
 * leaves a and b. When both ids are equal, nothing has to be removed first.
 */
const addReply = (threads: Threads, {id, root_id: rootId, pending_post_id: pendingId}: PostRecord): Threads =>
    rootId
        ? threads.update(rootId, [], ids =>
              withItem(pendingId && pendingId !== id ? removeItem(ids, pendingId) : ids, id),
          )
        : threads;

const addPost = (threads: Threads, {data}: {data: PostRecord}): Threads => addReply(threads, data);

const addPage = (threads: Threads, {data}: Page): Threads =>
    threads.withMutations(next => {
        for (const {id, root_id: rootId} of Object.values(data.posts)) {
            if (rootId) {
                next.update(rootId, [], ids => withItem(ids, id));
            }
        }
    });

/** The ids of the loaded replies by root post id, unsorted. `previous` is the table of posts before the action. */
export const postsInThread = slice<Threads, [previous: ImmutableMap<StoredPost>]>(immutableMap(), {
    RECEIVED_NEW_POST: addPost,
    RECEIVED_NEW_POSTS: (threads, {data}) => data.reduce(addReply, threads),
    RECEIVED_POST: addPost,
    RECEIVED_POSTS_IN_CHANNEL: addPage,
    RECEIVED_POSTS_AFTER: addPage,
    RECEIVED_POSTS_BEFORE: addPage,
    RECEIVED_POSTS_SINCE: addPage,
    RECEIVED_POSTS_IN_THREAD: (threads, {rootId, data}) => {
        // Leaves out the root post and replies to other roots.
        const replies = Object.values(data.posts).filter(post => post.root_id === rootId);
        return threads.update(rootId, [], ids => union(ids, replies.map(byId)));
    },
    // Lists are keyed by root, so this drops a deleted root's list, while a deleted reply stays
    // listed under its root.
    POST_DELETED: (threads, {data}) => threads.delete(data.id),
    POST_REMOVED: (threads, {data}) =>
        data.root_id ? threads.update(data.root_id, [], ids => removeItem(ids, data.id)) : threads.delete(data.id),
    ...onChannelRemoved((threads: Threads, channelId, posts: ImmutableMap<StoredPost>) =>
        dropWhere(threads, (_ids, rootId) => posts.get(rootId)?.channel_id === channelId),
    ),
});
