import {type RefObject, useCallback, useSyncExternalStore} from 'react';

export type TextField = HTMLInputElement | HTMLTextAreaElement;

const EVENTS = ['selectionchange', 'focusin', 'focusout'];

function listen(onChange: () => void): () => void {
    for (const event of EVENTS) {
        document.addEventListener(event, onChange);
    }
    return () => {
        for (const event of EVENTS) {
            document.removeEventListener(event, onChange);
        }
    };
}

/** Where the cursor stands in a text field; null while the user is elsewhere. */
export function useCursor(field: RefObject<TextField | null>): number | null {
    const read = useCallback(
        () => (field.current && field.current === document.activeElement ? field.current.selectionEnd : null),
        [field],
    );
    return useSyncExternalStore(listen, read);
}
