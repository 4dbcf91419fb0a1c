import {type FocusEvent, useState} from 'react';

/**
 * Returns the index of the row that last had the focus, or -1. Rows have the attribute `data-index`. A list keeps this
 * row rendered while it is scrolled away: otherwise the focus would move, and screen readers would continue from there.
 */
export function useFocusedRow() {
    const [focusedRow, setFocusedRow] = useState(-1);
    const onFocus = ({target}: FocusEvent) =>
        setFocusedRow(Number(target.closest<HTMLElement>('[data-index]')?.dataset.index ?? -1));
    return {focusedRow, onFocus};
}
