import type {Rollback} from '@/actions/optimistic_update';
import {handleReadChanged} from '@/actions/threads/read_thread';
import {Posts} from '@/model/posts/constants';
import {findPosts} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {StoredThread, UserThreadRecord} from '@/model/threads';
import {type Action, batchActions} from '@/store/actions';
import {getAllPosts, getPost, getPostsInThread, getReactionsForPosts} from '@/store/selectors/posts/posts';
import {getThreads, getThreadsInTeam} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import {
    receivedPost,
    receivedPosts,
    receivedPostsInChannel,
    receivedPostsInThread,
    withLocalChange,
} from './action_creators';

/** The post with its files and reactions, which the store keeps separately. */
function withMetadata(state: GlobalState, post: PostRecord): PostRecord {
    const {files, fileIdsByPostId} = state.entities.files;
    return withLocalChange(post, {
        metadata: {
            ...post.metadata,
            reactions: Object.values(getReactionsForPosts(state).get(post.id) ?? {}),
            files: fileIdsByPostId.get(post.id)?.flatMap(id => files.get(id) ?? []),
        },
    });
}

/** Some threads are stored with their counts only. */
const isComplete = (thread?: StoredThread): thread is UserThreadRecord => thread?.id !== undefined;

/** Lists a followed thread again in its team, with its unread counts. */
const restoreThread = (state: GlobalState, rootId: string): Action[] =>
    Object.entries(getThreadsInTeam(state)).flatMap(([team_id, ids]): Action[] => {
        const thread = getThreads(state)[rootId];
        return ids.includes(rootId) && isComplete(thread)
            ? [
                  {type: 'RECEIVED_THREAD', data: {thread, team_id}},
                  handleReadChanged(rootId, team_id, thread.post.channel_id, {
                      lastViewedAt: thread.last_viewed_at,
                      prevUnreadMentions: 0,
                      newUnreadMentions: thread.unread_mentions,
                      prevUnreadReplies: 0,
                      newUnreadReplies: thread.unread_replies,
                  }),
              ]
            : [];
    });

/**
 * Rolls back a failed deletion: restores the post, its replies and their places in the channel from the state before.
 * Does nothing if an event has said that the server did delete the post.
 */
export const restorePost =
    ({id, channel_id: channelId, root_id: rootId}: PostRecord): Rollback =>
    before =>
    (dispatch, getState) => {
        const state = getState();
        const stored = getPost(state, id);
        const post = getPost(before, id);
        const isLive = stored && stored.state !== Posts.POST_DELETED;
        const updatedAt = getAllPosts(state).get(id)?.update_at ?? 0;
        // The server did delete it if an event has said so. Only its answer was lost.
        if (!post || (!isLive && updatedAt > post.update_at)) {
            return;
        }
        const removed = [post, ...findPosts(getAllPosts(before), getPostsInThread(before).get(id))];
        const posts = Object.fromEntries(removed.map(each => [each.id, withMetadata(before, each)]));
        const blocks = before.entities.posts.postsInChannel[channelId]?.filter(({order}) =>
            order.some(each => each in posts),
        );
        const actions: Action[] = [
            receivedPost(withMetadata(before, post)),
            receivedPosts({posts}),
            receivedPostsInThread({posts}, rootId || id),
            ...(blocks ?? []).map(({order, recent, oldest}) =>
                receivedPostsInChannel({order, posts}, channelId, recent, oldest),
            ),
            ...restoreThread(before, id),
        ];
        if (post.is_pinned && !stored) {
            actions.push({type: 'INCREMENT_PINNED_POST_COUNT', id: channelId});
        }
        dispatch(batchActions(actions));
    };
