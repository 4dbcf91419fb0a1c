import {type FocusEvent, useState} from 'react';

/** Two rows on each side, because headers between rows can't have the focus. */
const NEIGHBOURS = [-2, -1, 0, 1, 2];
/** The Tab key and screen readers enter the list here. */
const FIRST_ROWS = [0, 1];

/**
 * Returns the indexes of the rows that a list keeps rendered while they are out of view: the first rows, the one that had
 * the focus last, and its neighbours. Otherwise the focus would be lost when its row is scrolled away, and the Tab key
 * would leave the list after the last row in view. Each row needs the attribute `data-index`.
 */
export function useKeptRows() {
    const [focusedRow, setFocusedRow] = useState(-1);
    const onFocus = ({target}: FocusEvent) =>
        setFocusedRow(Number(target.closest<HTMLElement>('[data-index]')?.dataset.index ?? -1));
    const nearFocus = focusedRow < 0 ? [] : NEIGHBOURS.map(offset => focusedRow + offset).filter(row => row >= 0);
    return {keptRows: [...FIRST_ROWS, ...nearFocus], onFocus};
}
