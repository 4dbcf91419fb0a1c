import {rescueReplies} from '@/actions/drafts/save_draft';
import {ignoreNotFound, updateOptimistically} from '@/actions/optimistic_update';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {getCombinedPosts} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getAllPosts} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {postDeleted, postRemoved} from './action_creators';
import {expectReturnOf} from './loading/channel_since';
import {restorePost} from './restore_post';

/**
 * Deletes a post on the server, or all posts that a combined item stands for. Marks them as deleted and removes their
 * replies at once, and restores them if the request fails. Unsent replies go back to a text box, see `rescueReplies`.
 */
export const deletePost =
    (post: PostRecord): AsyncAction =>
    async (dispatch, getState) => {
        if (!post.root_id) {
            dispatch(rescueReplies(post.channel_id, post.id));
        }
        const parts = getCombinedPosts(getAllPosts(getState()), post);
        const end = dispatch(expectReturnOf(post.channel_id, parts));
        const results = await Promise.all(
            parts.map(part =>
                dispatch(
                    updateOptimistically(
                        postDeleted(part),
                        callServer(client => ignoreNotFound(client.deletePost(part.id)), {report: false}),
                        restorePost(part),
                    ),
                ),
            ),
        );
        end();
        return results.find(({error}) => error) ?? {data: true};
    };

/**
 * Removes a post, or all posts that a combined item stands for, and their replies from the store only, not from the
 * server.
 */
export const removePost =
    (post: PostRecord): Thunk =>
    (dispatch, getState) => {
        for (const part of getCombinedPosts(getAllPosts(getState()), post)) {
            dispatch(postRemoved(part));
            if (part.is_pinned) {
                dispatch({type: 'DECREMENT_PINNED_POST_COUNT', id: part.channel_id});
            }
        }
    };
