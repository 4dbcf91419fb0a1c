import {type FocusEvent, useState} from 'react';

/** Two rows on each side, because headers between rows can't have the focus. */
const NEIGHBOURS = [-2, -1, 0, 1, 2];

/**
 * Returns the indexes of the row that last had the focus and of its neighbours. Rows have the attribute `data-index`. A
 * list keeps these rows rendered while they are out of view. Otherwise the focus would move when its row is scrolled
 * away, and the Tab key would leave the list after the last row in view.
 */
export function useFocusedRow() {
    const [focusedRow, setFocusedRow] = useState(-1);
    const onFocus = ({target}: FocusEvent) =>
        setFocusedRow(Number(target.closest<HTMLElement>('[data-index]')?.dataset.index ?? -1));
    const keptRows = focusedRow < 0 ? [] : NEIGHBOURS.map(offset => focusedRow + offset).filter(row => row >= 0);
    return {keptRows, onFocus};
}
