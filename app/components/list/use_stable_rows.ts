import {type RefObject, useLayoutEffect, useRef} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {useAimedTaps} from './use_aimed_taps';

/**
 * Keeps the rows in view in their place when a new message moves another row to the top of a scrolled list. Otherwise a
 * tap would miss its row. At the top, where the user expects the new message, the rows move, and such taps are ignored.
 * `ids` includes those of section headers.
 */
export function useStableRows(
    ids: string[],
    list: RefObject<HTMLElement | null>,
    rows: RefObject<VirtualizerHandle | null>,
) {
    useAimedTaps(ids, list);
    const previousIds = useRef(ids);
    useLayoutEffect(() => {
        const before = previousIds.current;
        previousIds.current = ids;
        const handle = rows.current;
        if (!handle || handle.scrollOffset <= 0) {
            return;
        }
        const first = handle.findItemIndex(handle.scrollOffset);
        // Rows below it may be new, as when the user expands a category.
        if (ids[first] === before[first]) {
            return;
        }
        // A row with a new message has moved up, and one that was read down. Only the other rows show the list's movement.
        const index = before.findIndex((id, row) => {
            const newRow = ids.indexOf(id);
            return row >= first && newRow >= row && ids[newRow + 1] === before[row + 1];
        });
        const newIndex = ids.indexOf(before[index] ?? '');
        if (newIndex > index) {
            list.current?.scrollBy({top: handle.getItemOffset(newIndex) - handle.getItemOffset(index)});
        }
    }, [ids, list, rows]);
}
