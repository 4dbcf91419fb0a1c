import {afterFrame} from '@platform/frames';
import type {MouseEvent} from 'react';

/** Keeps a row in place while others come and go above it. */
function keepInPlace(row: Element, list: Element): void {
    const {top} = row.getBoundingClientRect();
    const restore = () => {
        const distance = row.isConnected ? row.getBoundingClientRect().top - top : 0;
        if (distance) {
            list.scrollTop += distance;
        }
    };
    // The sidebar is updated after the frame that shows the channel.
    afterFrame(() => requestAnimationFrame(restore));
}

/**
 * Keeps the pressed row in its place, because opening a channel can change the list above it. Ignores the second click
 * of a double click, which could hit another row. Use it as `onClickCapture`, so that it runs before the row's handler.
 */
export function handleRowClick(event: MouseEvent): void {
    const row = (event.target as Element).closest('li');
    const list = row?.closest('ul')?.parentElement;
    if (event.detail > 1) {
        event.stopPropagation();
    } else if (row && list) {
        keepInPlace(row, list);
    }
}
