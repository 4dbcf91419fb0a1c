import {type AsyncAction, callServer} from '@/actions/server_call';
import type {PostActionResponse} from '@/client/posts';
import type {Choice} from '@/model/forms/fields';
import type {SelectorRequest} from '@/model/integrations';
import type {ActionOf} from '@/store/actions';
import {getPost} from '@/store/selectors/posts/posts';

/* Buttons and menus in the attachments of integrations' messages. */

/**
 * Tells the server that the user has pressed a button or chosen from a menu. The integration may then open a dialog.
 * `cookie` comes with the action, and is sent back unchanged.
 */
export const doPostActionWithCookie =
    (postId: string, actionId: string, cookie: string, selectedOption = ''): AsyncAction<PostActionResponse> =>
    async (dispatch, getState) => {
        const post = getPost(getState(), postId);
        const result = await dispatch(
            callServer(client => client.doPostActionWithCookie(postId, actionId, cookie, selectedOption)),
        );
        if (result.data?.trigger_id) {
            const place = {channelId: post?.channel_id, rootId: post?.root_id || postId};
            dispatch({type: 'RECEIVED_DIALOG_TRIGGER_ID', data: result.data.trigger_id, ...place});
        }
        return result;
    };

export const doPostAction = (postId: string, actionId: string, selectedOption = '') =>
    doPostActionWithCookie(postId, actionId, '', selectedOption);

/** Sends the `value` of a choice from a menu. The menu shows its `text` at once, and the last choice again if that fails. */
export const selectAttachmentMenuAction =
    (postId: string, actionId: string, text: string, value: string): AsyncAction<PostActionResponse> =>
    async (dispatch, getState) => {
        const show = (choice?: Choice) =>
            dispatch({type: 'SUBMIT_ATTACHMENT_MENU_ACTION', postId, data: {[actionId]: choice}});
        const lastChoice = getState().views.post.submittedMenuActions[postId]?.[actionId];
        show({text, value});
        const result = await dispatch(doPostAction(postId, actionId, value));
        if (result.error) {
            show(lastChoice);
        }
        return result;
    };

/** Stores the menu that the selector screen shows when it opens. */
export const setAutocompleteSelector = (
    dataSource: SelectorRequest['dataSource'],
    onSelect: SelectorRequest['onSelect'],
    options?: SelectorRequest['options'],
    getDynamicOptions?: SelectorRequest['getDynamicOptions'],
): ActionOf<'SELECTED_ACTION_MENU'> => ({
    type: 'SELECTED_ACTION_MENU',
    data: {dataSource, onSelect, options, getDynamicOptions},
});
