import {type AsyncAction, callServer} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import type {PostRecord} from '@/model/posts/types';
import {receivedPost} from './action_creators';

/** Saves a post with its new message. */
export const editPost =
    (post: PostRecord): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(callServer(client => client.patchPost(post), {report: false}));
        if (result.data) {
            dispatch(receivedPost(result.data));
        } else {
            dispatch(forceLogoutIfNecessary(result.error));
        }
        return result;
    };
