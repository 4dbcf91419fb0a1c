import {type AsyncAction, callServer} from '@/actions/server_call';
import type {PostActionResponse} from '@/client/posts';

/* The buttons and menus that integrations attach to their messages. */

/** Presses a button of a message, or chooses from a menu there. */
export const doPostActionWithCookie =
    (postId: string, actionId: string, cookie: string, selectedOption = ''): AsyncAction<PostActionResponse> =>
    async dispatch => {
        const result = await dispatch(
            callServer(client => client.doPostActionWithCookie(postId, actionId, cookie, selectedOption)),
        );
        if (result.data?.trigger_id) {
            dispatch({type: 'RECEIVED_DIALOG_TRIGGER_ID', data: result.data.trigger_id});
        }
        return result;
    };

export const doPostAction = (postId: string, actionId: string, selectedOption = '') =>
    doPostActionWithCookie(postId, actionId, '', selectedOption);

/** The menu shows the choice from now on. */
export const selectAttachmentMenuAction =
    (postId: string, actionId: string, text: string, value: string): AsyncAction<PostActionResponse> =>
    dispatch => {
        dispatch({type: 'SUBMIT_ATTACHMENT_MENU_ACTION', postId, data: {[actionId]: {text, value}}});
        return dispatch(doPostAction(postId, actionId, value));
    };
