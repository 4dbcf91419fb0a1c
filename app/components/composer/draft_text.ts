import {onAppStateChange} from '@platform/app_state';
import {saveDraft} from '@/actions/drafts/draft_text';
import type {DraftTarget} from '@/model/drafts';
import {selectDraft} from '@/store/selectors/views';
import type {AppStore} from '@/store/store';
import {signal} from '@/utils/emitter';

const PAUSE = 200;

export type DraftText = ReturnType<typeof openDraftText>;

/**
 * A draft's text while it is being written. The store has it as soon as the user pauses, leaves the composer or hides the
 * app. What changes in the store shows, unless more was written since.
 */
export function openDraftText({dispatch, getState, subscribe}: AppStore, target: DraftTarget) {
    const {channelId, rootId} = target;
    const changed = signal();
    const readStored = () => selectDraft(getState(), channelId, rootId)?.draft ?? '';
    let text = readStored();
    let saved = text;
    let timer: ReturnType<typeof setTimeout> | undefined;

    function save() {
        clearTimeout(timer);
        // What is saved already may have been sent since.
        if (text !== saved) {
            saved = text;
            dispatch(saveDraft(target, text));
        }
    }

    function write(next: string) {
        if (next !== text) {
            text = next;
            clearTimeout(timer);
            timer = setTimeout(save, PAUSE);
            changed.tell();
        }
    }

    function followStore() {
        const stored = readStored();
        if (stored !== saved) {
            const isWritingOn = text !== saved;
            saved = stored;
            if (!isWritingOn) {
                write(stored);
            }
        }
    }

    return {
        read: () => text,
        listen: changed.listen,
        write,
        save,
        /** Keeps the text and the store together. Returns the way to leave. */
        follow() {
            followStore();
            const stopFollowing = subscribe(followStore);
            const stopWatching = onAppStateChange(state => state === 'background' && save(), {first: true});
            return () => {
                stopFollowing();
                stopWatching();
                save();
            };
        },
    };
}
