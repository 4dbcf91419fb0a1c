import {handleReadChanged} from '@/actions/threads/threads';
import type {Undo} from '@/actions/undo';
import {Posts} from '@/model/posts/constants';
import {findPosts} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {StoredThread, UserThreadRecord} from '@/model/threads';
import {type Action, batchActions} from '@/store/actions';
import {getAllPosts, getPost, getPostsInThread, getReactionsForPosts} from '@/store/selectors/posts/posts';
import {getThreads, getThreadsInTeam} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import {receivedPost, receivedPosts, revised} from './post_records';

/** As the server would send it: with what the store keeps apart from the post. */
function asSent(state: GlobalState, post: PostRecord): PostRecord {
    const {files, fileIdsByPostId} = state.entities.files;
    return revised(post, {
        metadata: {
            ...post.metadata,
            reactions: Object.values(getReactionsForPosts(state).get(post.id) ?? {}),
            files: fileIdsByPostId.get(post.id)?.flatMap(id => files.get(id) ?? []),
        },
    });
}

const isWhole = (thread?: StoredThread): thread is UserThreadRecord => thread?.id !== undefined;

/** The user's following of the thread, in each team where it is listed, with what was unread there. */
const followings = (state: GlobalState, rootId: string): Action[] =>
    Object.entries(getThreadsInTeam(state)).flatMap(([team_id, ids]): Action[] => {
        const thread = getThreads(state)[rootId];
        return ids.includes(rootId) && isWhole(thread)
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

/** Brings a post back that was not deleted after all: itself, its thread, and their places in the channel. */
export const restorePost =
    ({id, channel_id: channelId, root_id: rootId}: PostRecord): Undo =>
    before =>
    (dispatch, getState) => {
        const state = getState();
        const stored = getPost(state, id);
        const post = getPost(before, id);
        const isLive = stored && stored.state !== Posts.POST_DELETED;
        const toldAt = getAllPosts(state).get(id)?.update_at ?? 0;
        // The server may have deleted it, though its answer got lost.
        if (!post || (!isLive && toldAt > post.update_at)) {
            return;
        }
        const lost = [post, ...findPosts(getAllPosts(before), getPostsInThread(before).get(id))];
        const posts = Object.fromEntries(lost.map(each => [each.id, asSent(before, each)]));
        const places = before.entities.posts.postsInChannel[channelId]?.filter(({order}) =>
            order.some(each => each in posts),
        );
        const actions: Action[] = [
            receivedPost(asSent(before, post)),
            receivedPosts({posts}),
            {type: 'RECEIVED_POSTS_IN_THREAD', data: {posts}, rootId: rootId || id},
            ...(places ?? []).map(
                ({order, recent, oldest}): Action => ({
                    type: 'RECEIVED_POSTS_IN_CHANNEL',
                    channelId,
                    data: {order, posts},
                    recent,
                    oldest,
                }),
            ),
            ...followings(before, id),
        ];
        if (post.is_pinned && !stored) {
            actions.push({type: 'INCREMENT_PINNED_POST_COUNT', id: channelId});
        }
        dispatch(batchActions(actions));
    };
