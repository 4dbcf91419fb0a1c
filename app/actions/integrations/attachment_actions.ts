import {type AsyncAction, serverCall} from '@/actions/frame';
import type {PostActionResponse} from '@/client/posts';
import type {MenuActionRequest} from '@/model/integrations';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

/* The buttons and menus that integrations attach to their messages. */

/** Presses a button of a message, or chooses from a menu there. */
export const doPostActionWithCookie =
    (postId: string, actionId: string, cookie: string, selectedOption = ''): AsyncAction<PostActionResponse> =>
    async dispatch => {
        const result = await dispatch(
            serverCall(client => client.doPostActionWithCookie(postId, actionId, cookie, selectedOption)),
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
    (postId: string, actionId: string, text: string, value: string): Thunk<Promise<void>> =>
    async dispatch => {
        dispatch({type: 'SUBMIT_ATTACHMENT_MENU_ACTION', postId, data: {[actionId]: {text, value}}});
        await dispatch(doPostAction(postId, actionId, value));
    };

/** What the screen that offers the choices is to offer. */
export const setAutocompleteSelector = (
    dataSource: MenuActionRequest['dataSource'],
    onSelect: MenuActionRequest['onSelect'],
    options?: MenuActionRequest['options'],
    getDynamicOptions?: MenuActionRequest['getDynamicOptions'],
): ActionOf<'SELECTED_ACTION_MENU'> => ({
    type: 'SELECTED_ACTION_MENU',
    data: {dataSource, onSelect, options, getDynamicOptions},
});
