import {onAppStateChange} from '@platform/app_state';
import {saveDraft} from '@/actions/drafts/draft_text';
import type {DraftTarget} from '@/model/drafts';
import {AppEventEmitter} from '@/model/events';
import {selectDraft} from '@/store/selectors/views';
import type {AppStore} from '@/store/store';
import {signal} from '@/utils/emitter';

/** A crash of the browser can lose the text of this time. */
const SAVE_INTERVAL_MS = 500;

export type DraftText = ReturnType<typeof openDraftText>;

/**
 * The text of an open composer. It is saved to the store twice a second, and when the composer is closed or the app is
 * hidden. If the stored text changes, for example in another window, the text typed since the last save is appended to it.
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
        timer = undefined;
        // What is saved already may have been sent since.
        if (text !== saved) {
            saved = text;
            dispatch(saveDraft(target, text));
        }
    }

    function write(next: string) {
        if (next !== text) {
            text = next;
            timer ??= setTimeout(save, SAVE_INTERVAL_MS);
            changed.tell();
        }
    }

    function followStore() {
        const stored = readStored();
        if (stored !== saved) {
            const next = text.startsWith(saved) ? stored + text.slice(saved.length) : text;
            saved = stored;
            write(next);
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
            const stopListening = AppEventEmitter.on('SAVE_DRAFTS', save);
            return () => {
                stopFollowing();
                stopWatching();
                stopListening();
                save();
            };
        },
    };
}
