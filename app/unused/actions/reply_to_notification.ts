/*
 * Creates a post on the server and puts the server's version of it in the store. Since nothing is
 * stored beforehand, a failure needs no cleanup, and the caller learns of it from the result.
 */
import {receivedNewPost} from '@/actions/posts/action_creators';
import type {NewPost} from '@/actions/posts/send_post';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';

/** Sends a reply that was typed into a notification. It is stored only after the server has accepted it. */
export const createPostForNotificationReply =
    (post: NewPost): AsyncAction<PostRecord> =>
    async (dispatch, getState) => {
        // Read once, so that the temporary id and `update_at` agree.
        const now = Date.now();
        // An id given by the caller is kept. Otherwise user `u1` at time 1000 gets `u1:1000`.
        const pending_post_id = post.pending_post_id || `${getCurrentUserId(getState())}:${now}`;
        const result = await dispatch(
            callServer(client => client.createPost({...post, pending_post_id, update_at: now, create_at: 0}), {
                report: false,
            }),
        );
        if (result.data) {
            dispatch(receivedNewPost(result.data, isCollapsedThreadsEnabled(getState())));
        }
        return result;
    };
