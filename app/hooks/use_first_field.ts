import {focusWhenUncovered} from '@platform/text_boxes';
import {type RefObject, useLayoutEffect, useState} from 'react';

/**
 * Focuses the first field of a form when its screen opens. If the field then has a saved text, selects it, so that the user
 * replaces it by typing.
 */
export function useFirstField(field: RefObject<HTMLInputElement | null>, hasSavedText: boolean): void {
    const [replacesText] = useState(hasSavedText);
    // A layout effect, because a letter that is typed before other effects run would be selected, too.
    useLayoutEffect(() => {
        if (replacesText) {
            // In Chromium, `select` would also focus the field, which opens the on-screen keyboard.
            field.current?.setSelectionRange(0, field.current.value.length);
        }
        return focusWhenUncovered(field.current);
    }, [field, replacesText]);
}
