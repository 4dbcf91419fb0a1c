import {type RefObject, useCallback, useSyncExternalStore} from 'react';

export type TextField = HTMLInputElement | HTMLTextAreaElement;

const CURSOR_EVENTS = ['selectionchange', 'focusin', 'focusout'];

function listen(onChange: () => void): () => void {
    for (const event of CURSOR_EVENTS) {
        document.addEventListener(event, onChange);
    }
    return () => {
        for (const event of CURSOR_EVENTS) {
            document.removeEventListener(event, onChange);
        }
    };
}

/** The position of the cursor or the end of the selection in a text field. Null while the field has no focus. */
export function useCursor(field: RefObject<TextField | null>): number | null {
    const read = useCallback(
        () => (field.current && field.current === document.activeElement ? field.current.selectionEnd : null),
        [field],
    );
    return useSyncExternalStore(listen, read);
}
