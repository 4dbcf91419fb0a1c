import type {VirtualizerHandle} from 'virtua';

/** Returns how far the rows in view have moved because of rows that are new above them. */
function getShift(before: string[], ids: string[], rows: VirtualizerHandle): number {
    const first = rows.findItemIndex(rows.scrollOffset);
    const middle = rows.findItemIndex(rows.scrollOffset + rows.viewportSize / 2);
    // Rows below it may be new, as when the user expands a category.
    if (ids[first] === before[first]) {
        return 0;
    }
    // A row with a new message has moved up, and one that was read down. Only the other rows show the list's movement.
    const index = before.findIndex((id, row) => {
        const newRow = ids.indexOf(id);
        return row >= middle && newRow >= row && ids[newRow + 1] === before[row + 1];
    });
    const newIndex = ids.indexOf(before[index] ?? '');
    return newIndex > index ? rows.getItemOffset(newIndex) - rows.getItemOffset(index) : 0;
}

/**
 * Keeps the rows in view in their place when another row has moved above them. At the top, where the user expects new
 * messages, the rows move.
 */
export function keepRowsInView(before: string[], ids: string[], list: HTMLElement, rows: VirtualizerHandle): void {
    if (rows.scrollOffset <= 0) {
        // Chromium may have followed a moved row that has the focus.
        list.scrollTop = 0;
        return;
    }
    const shift = getShift(before, ids, rows);
    if (shift) {
        list.scrollTop += shift;
    }
}
