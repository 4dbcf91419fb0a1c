import type {DraftTarget} from '@/model/drafts';
import {getCurrentUserId} from '@/store/selectors/current';
import {selectDraft} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';

/** Keeps what the user has written so far. What a composer still holds of a user who has left is for nobody else. */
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
