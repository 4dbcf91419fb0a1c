import type {DraftTarget} from '@/model/drafts';
import {getCurrentUserId} from '@/store/selectors/current';
import {selectDraft} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';

/**
 * Saves the text of an unsent message. Does nothing without a signed-in user: a composer may report its last text after
 * the logout.
 */
export const saveDraft =
    ({channelId, rootId}: DraftTarget, draft: string): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        if (getCurrentUserId(state) && (selectDraft(state, channelId, rootId)?.draft ?? '') !== draft) {
            dispatch(
                rootId
                    ? {type: 'COMMENT_DRAFT_CHANGED', rootId, draft}
                    : {type: 'POST_DRAFT_CHANGED', channelId, draft},
            );
        }
    };

export const handlePostDraftChanged = (channelId: string, draft: string): Thunk => saveDraft({channelId}, draft);

/** Inserts a text into the visible composer: that of the open thread, or else that of the channel. */
export const insertToDraft =
    (text: string): Thunk =>
    (_dispatch, getState, {events}) =>
        events.emit(getState().entities.posts.selectedPostId ? 'insert_to_comment' : 'insert_to_draft', text);
