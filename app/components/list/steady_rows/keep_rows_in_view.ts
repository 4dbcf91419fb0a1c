import type {VirtualizerHandle} from 'virtua';

/**
 * Keeps the rows in view in their place when a new message has moved another row to the top of a scrolled list. At the
 * top, where the user expects the new message, the rows move.
 */
export function keepRowsInView(
    before: string[],
    ids: string[],
    list: HTMLElement | null,
    rows: VirtualizerHandle | null,
): void {
    if (!rows || rows.scrollOffset <= 0) {
        return;
    }
    const first = rows.findItemIndex(rows.scrollOffset);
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
        list?.scrollBy({top: rows.getItemOffset(newIndex) - rows.getItemOffset(index)});
    }
}
