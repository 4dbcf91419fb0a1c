import {type AsyncAction, forceLogoutIfNecessary, quietCall} from '@/actions/frame';
import type {PostRecord} from '@/model/posts/types';
import {receivedPost} from './post_records';

/** Takes the whole post with its new message. */
export const editPost =
    (post: PostRecord): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(quietCall(client => client.patchPost(post)));
        if (result.data) {
            dispatch(receivedPost(result.data));
        } else {
            dispatch(forceLogoutIfNecessary(result.error));
        }
        return result;
    };
