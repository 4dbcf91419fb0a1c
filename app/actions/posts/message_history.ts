/*
 * Wraps store actions for the composer's message history as async thunks, so that callers can
 * await them and read a result in the same way as after a server call.
 */
import type {AsyncAction} from '@/actions/frame';
import type {MessageType} from '@/model/posts/types';
import type {Action} from '@/store/actions';

/* What the user wrote before, for the composer to take up again. */

const step =
    (action: Action): AsyncAction =>
    async dispatch => {
        dispatch(action);
        // No request is made, so there is no error to hand back.
        return {data: true};
    };

export const addMessageIntoHistory = (data: string) => step({type: 'ADD_MESSAGE_INTO_HISTORY', data});
export const resetHistoryIndex = (data: MessageType) => step({type: 'RESET_HISTORY_INDEX', data});
export const moveHistoryIndexBack = (data: MessageType) => step({type: 'MOVE_HISTORY_INDEX_BACK', data});
export const moveHistoryIndexForward = (data: MessageType) => step({type: 'MOVE_HISTORY_INDEX_FORWARD', data});
