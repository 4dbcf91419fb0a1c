import type {MessageType} from '@/model/posts/types';
import type {Action} from '@/store/actions';

/*
 * The messages that the user has sent from this device. The user can go back to one of them in a composer; the index is
 * the position in this history, separately for channels and threads.
 */

export const addMessageIntoHistory = (data: string): Action => ({type: 'ADD_MESSAGE_INTO_HISTORY', data});

/** Returns to the end of the history, where the user writes a new message. */
export const resetHistoryIndex = (data: MessageType): Action => ({type: 'RESET_HISTORY_INDEX', data});
export const moveHistoryIndexBack = (data: MessageType): Action => ({type: 'MOVE_HISTORY_INDEX_BACK', data});
export const moveHistoryIndexForward = (data: MessageType): Action => ({type: 'MOVE_HISTORY_INDEX_FORWARD', data});
