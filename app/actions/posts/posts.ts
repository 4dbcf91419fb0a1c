/*
 * Changes posts on the server and brings the store in line with the outcome. Edits and pins wait
 * for the answer before they touch the stored post, whereas a deletion shows first and is undone
 * if its request fails. Saving a post changes only the user's preferences, not the post record.
 * Link previews are fetched and stored by their address. Callers learn of a refused request from
 * the `error` in the result.
 */
import {type AsyncAction, forceLogoutIfNecessary, quietCall, serverCall} from '@/actions/frame';
import {applyAndUndo} from '@/actions/undo';
import {buildPreference, deletePreferences, savePreferences} from '@/actions/users/preferences';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import type {Acknowledgement} from '@/client/core';
import {partsOf} from '@/model/posts/posts';
import type {LinkMetadata, PostRecord} from '@/model/posts/types';
import {ServerRequestError} from '@/model/server_error';
import {Preferences} from '@/model/settings/preferences';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost} from '@/store/selectors/posts';
import {postDeleted, receivedPost, revised} from './post_records';
import {restorePost} from './restore_post';

export const editPost =
    (post: PostRecord): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(quietCall(client => client.patchPost(post)));
        // The store takes the server's record and not the one passed in, so a failed edit leaves
        // nothing to undo.
        if (result.data) {
            dispatch(receivedPost(result.data));
        } else {
            dispatch(forceLogoutIfNecessary(result.error));
        }
        return result;
    };

/** A post that the server no longer has is as good as deleted. */
const deleteOnServer = async (client: Client, postId: string): Promise<true> => {
    try {
        await client.deletePost(postId);
    } catch (error) {
        // Other errors have to go on to `applyAndUndo`, which would otherwise take the call for a
        // success and leave the post deleted. The class is checked first because a broken
        // connection gives an error without a status code.
        if (!(error instanceof ServerRequestError && error.status_code === 404)) {
            throw error;
        }
    }
    return true;
};

/** The post shows as deleted at once, and as before when the server refuses. */
export const deletePost =
    (post: PostRecord): AsyncAction =>
    async (dispatch, getState) => {
        // The parts are worked out from the state before the first of them is marked as deleted.
        // Each has its own request and its own undo, so a refusal brings back that part alone.
        const results = await Promise.all(
            partsOf(getAllPosts(getState()), post).map(part =>
                dispatch(
                    applyAndUndo(
                        postDeleted(part),
                        quietCall(client => deleteOnServer(client, part.id)),
                        restorePost(part),
                    ),
                ),
            ),
        );
        // If three parts end in success, 403 and success, the 403 is returned, although the other
        // two stay deleted.
        return results.find(({error}) => error) ?? {data: true};
    };

const setPinned =
    (postId: string, is_pinned: boolean): AsyncAction<Acknowledgement> =>
    async (dispatch, getState) => {
        dispatch({type: 'EDIT_POST_REQUEST'});
        const result = await dispatch(
            serverCall(client => (is_pinned ? client.pinPost(postId) : client.unpinPost(postId)), {
                onFailure: 'EDIT_POST_FAILURE',
            }),
        );
        if (result.data) {
            const actions: Action[] = [{type: 'EDIT_POST_SUCCESS'}];
            // Reads the post only after the answer, because it may have changed or left the store
            // meanwhile. Without it there is no channel whose count could be adjusted, and only
            // the success is dispatched.
            const post = getPost(getState(), postId);
            if (post) {
                const type = is_pinned ? 'INCREMENT_PINNED_POST_COUNT' : 'DECREMENT_PINNED_POST_COUNT';
                actions.push(receivedPost(revised(post, {is_pinned})), {type, id: post.channel_id});
            }
            dispatch(batchActions(actions));
        }
        return result;
    };

export const pinPost = (postId: string) => setPinned(postId, true);
export const unpinPost = (postId: string) => setPinned(postId, false);

/** Saves the post for later; the user's saved posts are preferences. */
export const flagPost =
    (postId: string): AsyncAction =>
    (dispatch, getState) => {
        analytics.trackAction('action_posts_flag');
        const userId = getCurrentUserId(getState());
        return dispatch(savePreferences(userId, [buildPreference(Preferences.CATEGORY_FLAGGED_POST, userId, postId)]));
    };

export const unflagPost =
    (postId: string): AsyncAction =>
    (dispatch, getState) => {
        analytics.trackAction('action_posts_unflag');
        const userId = getCurrentUserId(getState());
        // The preference is built from the same category, user and post id as in `flagPost`, so
        // that it matches the saved one.
        return dispatch(
            deletePreferences(userId, [buildPreference(Preferences.CATEGORY_FLAGGED_POST, userId, postId)]),
        );
    };

export const getOpenGraphMetadata =
    (url: string): AsyncAction<LinkMetadata> =>
    async dispatch => {
        const result = await dispatch(serverCall(client => client.getOpenGraphMetadata(url)));
        const {data} = result;
        // An answer in which these four are all empty is returned but not stored. One with just a
        // title is stored.
        if (data && (data.url || data.type || data.title || data.description)) {
            // The key is the address that was asked for, which can differ from `data.url`.
            dispatch({type: 'RECEIVED_OPEN_GRAPH_METADATA', data, url});
        }
        return result;
    };
