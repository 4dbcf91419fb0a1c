import {onAppStateChange, onBeforeLeaving} from '@platform/app_state';
import {afterFrame} from '@platform/frames';
import {useCallback, useLayoutEffect, useState, useSyncExternalStore} from 'react';
import {saveDraft} from '@/actions/drafts/save_draft';
import type {DraftTarget} from '@/model/drafts';
import {AppEventEmitter} from '@/model/events';
import {useStore} from '@/store/react';
import {selectDraft} from '@/store/selectors/views';
import type {AppStore} from '@/store/store';
import {signal} from '@/utils/emitter';
import {emptyFunction} from '@/utils/empty_function';

/** A crash of the browser loses the text that was typed since the last save. */
const SAVE_INTERVAL_MS = 500;

export type DraftText = ReturnType<typeof openDraftText>;

/**
 * Holds the text of an open composer, and saves it to the store twice a second while the user types. It follows the
 * stored text only after a call of `syncWithStore`. Changes that another tab makes while the user types are replaced by
 * the next save, because merging the texts would mix their letters.
 */
export function openDraftText({dispatch, getState, subscribe}: AppStore, target: DraftTarget) {
    const {channelId, rootId} = target;
    const changed = signal();
    const getStoredValue = () => selectDraft(getState(), channelId, rootId)?.draft ?? '';
    let value = getStoredValue();
    let savedValue = value;
    /** Runs while the user types. */
    let timer: ReturnType<typeof setTimeout> | undefined;

    function save() {
        clearTimeout(timer);
        timer = undefined;
        // Text that was saved before may have been sent since, so it is not saved again.
        if (value !== savedValue) {
            savedValue = value;
            dispatch(saveDraft(target, value));
        }
    }

    function showStoredValue() {
        const stored = getStoredValue();
        if (!timer && stored !== savedValue) {
            savedValue = stored;
            value = stored;
            changed.notify();
        }
    }

    function saveWhileTyping() {
        const isTyping = value !== savedValue;
        save();
        if (isTyping) {
            timer = setTimeout(saveWhileTyping, SAVE_INTERVAL_MS);
        } else {
            showStoredValue();
        }
    }

    function setValue(next: string) {
        if (next !== value) {
            value = next;
            timer ??= setTimeout(saveWhileTyping, SAVE_INTERVAL_MS);
            changed.notify();
        }
    }

    return {
        getValue: () => value,
        setValue,
        save,
        /** Calls the listener after each change of the text. Returns a function that removes the listener. */
        subscribe: changed.listen,
        /**
         * Takes over the stored text, now and whenever it changes while the user isn't typing. Also saves when the app
         * is hidden. Returns a function that saves a last time and ends this.
         */
        syncWithStore() {
            showStoredValue();
            const unsubscribe = subscribe(showStoredValue);
            const stopWatchingApp = onAppStateChange(state => state === 'background' && save(), {first: true});
            const stopWatchingPage = onBeforeLeaving(save);
            const stopListening = AppEventEmitter.on('SAVE_DRAFTS', save);
            return () => {
                unsubscribe();
                stopWatchingApp();
                stopWatchingPage();
                stopListening();
                save();
            };
        },
    };
}

/**
 * Opens the text of a draft, and keeps it in sync with the store while the component is mounted. The component doesn't
 * render when the text changes: see `useDraftSelector`. The target must not change.
 */
export function useDraftText(target: DraftTarget): DraftText {
    const store = useStore();
    const [draft] = useState(() => openDraftText(store, target));
    // A layout effect: a message can be written and sent before other effects run, and has to leave the text box then.
    useLayoutEffect(() => draft.syncWithStore(), [draft]);
    return draft;
}

/** Computes a value from the text of a draft. The component renders again only when that value changes. */
export const useDraftSelector = <T extends string | boolean>(draft: DraftText, select: (text: string) => T): T =>
    useSyncExternalStore(draft.subscribe, () => select(draft.getValue()));

/** Returns the text of a draft. The component renders only after the browser has painted a typed letter. */
export function usePaintedText(draft: DraftText): string {
    const subscribe = useCallback(
        (listener: () => void) => {
            let cancel = emptyFunction;
            const unsubscribe = draft.subscribe(() => {
                cancel();
                cancel = afterFrame(listener);
            });
            return () => {
                unsubscribe();
                cancel();
            };
        },
        [draft],
    );
    return useSyncExternalStore(subscribe, draft.getValue);
}
