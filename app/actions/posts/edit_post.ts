import {type AsyncAction, callServer} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import type {PostRecord} from '@/model/posts/types';
import {getPost} from '@/store/selectors/posts/posts';
import {receivedPost} from './action_creators';

/**
 * Saves a post with its new message. The other fields are those of the store, because they may have changed while the
 * user wrote.
 */
export const editPost =
    (post: PostRecord): AsyncAction<PostRecord> =>
    async (dispatch, getState) => {
        const edited = {...(getPost(getState(), post.id) ?? post), message: post.message};
        const result = await dispatch(callServer(client => client.patchPost(edited), {report: false}));
        if (result.data) {
            dispatch(receivedPost(result.data));
        } else {
            dispatch(forceLogoutIfNecessary(result.error));
        }
        return result;
    };
