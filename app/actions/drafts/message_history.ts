import type {MessageType} from '@/model/posts/types';
import type {Action} from '@/store/actions';

/* The history of sent messages, from which a composer can restore one. */

export const addMessageIntoHistory = (data: string): Action => ({type: 'ADD_MESSAGE_INTO_HISTORY', data});
export const resetHistoryIndex = (data: MessageType): Action => ({type: 'RESET_HISTORY_INDEX', data});
export const moveHistoryIndexBack = (data: MessageType): Action => ({type: 'MOVE_HISTORY_INDEX_BACK', data});
export const moveHistoryIndexForward = (data: MessageType): Action => ({type: 'MOVE_HISTORY_INDEX_FORWARD', data});
