import {INSERT_TO_COMMENT, INSERT_TO_DRAFT} from '@/model/events';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

/** Saves the position of the cursor in the unsent reply in a thread. */
export const handleCommentDraftSelectionChanged = (
    rootId: string,
    cursorPosition: number,
): ActionOf<'COMMENT_DRAFT_SELECTION_CHANGED'> => ({type: 'COMMENT_DRAFT_SELECTION_CHANGED', rootId, cursorPosition});

/** Inserts a text into the visible composer: that of the open thread, or else that of the channel. */
export const insertToDraft =
    (text: string): Thunk =>
    (_dispatch, getState, {events}) =>
        events.emit(getState().entities.posts.selectedPostId ? INSERT_TO_COMMENT : INSERT_TO_DRAFT, text);
