import {getCurrentChannelId} from '@/store/selectors/current';
import {selectDraft} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';

/**
 * Returns a function that tells whether the user has written since this call: in a form, or in the channel or thread that
 * is open by then.
 */
export const watchWriting =
    (): Thunk<() => boolean> =>
    (_dispatch, getState, {events}) => {
        const saveAndGetState = () => {
            events.emit('SAVE_DRAFTS');
            return getState();
        };
        const before = saveAndGetState();
        return () => {
            const state = saveAndGetState();
            const [channelId, rootId] = [getCurrentChannelId(state), state.entities.posts.selectedPostId];
            const text = selectDraft(state, channelId, rootId)?.draft;
            const isNew = Boolean(text) && text !== selectDraft(before, channelId, rootId)?.draft;
            const forms = Object.entries(state.views.formTexts);
            return isNew || forms.some(([id, texts]) => texts !== before.views.formTexts[id]);
        };
    };
