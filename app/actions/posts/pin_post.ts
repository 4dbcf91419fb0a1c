import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, tellFailure} from '@/actions/server_call';
import type {Acknowledgement} from '@/client/response_shapes';
import {type Action, batchActions} from '@/store/actions';
import {getPost} from '@/store/selectors/posts/posts';
import {receivedPost, withLocalChange} from './action_creators';

const setPinned =
    (postId: string, is_pinned: boolean): AsyncAction<Acknowledgement> =>
    async (dispatch, getState) => {
        dispatch({type: 'EDIT_POST_REQUEST'});
        const result = await dispatch(
            // In order, so that a late answer doesn't undo the next choice.
            runInQueue(
                `pin of ${postId}`,
                callServer(client => (is_pinned ? client.pinPost(postId) : client.unpinPost(postId)), {
                    onFailure: 'EDIT_POST_FAILURE',
                }),
            ),
        );
        if (result.data) {
            const actions: Action[] = [{type: 'EDIT_POST_SUCCESS'}];
            const post = getPost(getState(), postId);
            if (post) {
                actions.push(receivedPost(withLocalChange(post, {is_pinned})));
            }
            // The server's event may have arrived before, which reloads the count.
            if (post && Boolean(post.is_pinned) !== is_pinned) {
                const type = is_pinned ? 'INCREMENT_PINNED_POST_COUNT' : 'DECREMENT_PINNED_POST_COUNT';
                actions.push({type, id: post.channel_id});
            }
            dispatch(batchActions(actions));
        }
        return result;
    };

/** Pins a post on the server, and then in the store. Shows an alert if that fails. */
export const pinPost = (postId: string) => tellFailure(setPinned(postId, true), 'mobile.post_info.pin');
export const unpinPost = (postId: string) => tellFailure(setPinned(postId, false), 'mobile.post_info.unpin');
