import {getCurrentChannelId} from '@/store/selectors/current';
import {selectDraft} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';

/** Returns a function that tells whether the user has gone on writing since, in what is now the open channel or thread. */
export const watchWriting =
    (): Thunk<() => boolean> =>
    (_dispatch, getState, {events}) => {
        const channelId = getCurrentChannelId(getState());
        const {selectedPostId} = getState().entities.posts;
        const getText = () => {
            events.emit('SAVE_DRAFTS');
            return selectDraft(getState(), channelId, selectedPostId)?.draft ?? '';
        };
        const before = getText();
        return () => {
            const text = getText();
            return text !== '' && text !== before;
        };
    };
