import {postRemoved} from '@/actions/posts/action_creators';
import {outboxOf} from '@/actions/posts/outbox';
import {type NewPost, sendPost, toPending} from '@/actions/posts/send_post';
import {type AsyncAction, reportFailure} from '@/actions/server_call';
import type {FileInfoRecord} from '@/model/files/types';
import type {PostRecord} from '@/model/posts/types';
import type {ActionOf} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';

/** Sends a post, and resolves to it with its temporary id. Unlike with `createPost`, a post that fails is removed. */
export const createPostImmediately =
    (post: NewPost, files: FileInfoRecord[] = []): AsyncAction<PostRecord> =>
    async (dispatch, getState, services) => {
        const newPost = {...post, pending_post_id: undefined};
        const pending = toPending(newPost, getCurrentUserId(getState()), outboxOf(services).takeTime(), files);
        const {error} = await dispatch(sendPost(pending, files));
        if (!error) {
            return {data: pending};
        }
        dispatch(postRemoved(pending));
        return dispatch(reportFailure(error, {onFailure: 'CREATE_POST_FAILURE'}));
    };

/** Forgets the error of the last post that could not be sent. */
export const resetCreatePostRequest = (): ActionOf<'CREATE_POST_RESET_REQUEST'> => ({
    type: 'CREATE_POST_RESET_REQUEST',
});
