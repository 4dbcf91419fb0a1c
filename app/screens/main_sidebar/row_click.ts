import {afterFrame} from '@platform/frames';
import type {MouseEvent} from 'react';

/**
 * Scrolls the list so that a row stays in place when rows above it appear or disappear. If the row itself moves to another
 * place in the list, as an unread channel does after it was opened, the list stays.
 */
function keepInPlace(row: Element, list: Element): void {
    const {top} = row.getBoundingClientRect();
    const {scrollTop} = list;
    const {previousElementSibling: previous, nextElementSibling: next} = row;
    const restore = () => {
        const hasMoved = row.previousElementSibling !== previous && row.nextElementSibling !== next;
        if (hasMoved) {
            // The browser follows the row, because it has the focus.
            list.scrollTop = scrollTop;
            return;
        }
        const distance = row.isConnected ? row.getBoundingClientRect().top - top : 0;
        if (distance) {
            list.scrollTop += distance;
        }
    };
    // The sidebar is updated after the frame that shows the channel.
    afterFrame(() => requestAnimationFrame(restore));
}

/**
 * Keeps the pressed row in its place, because opening a channel can change the list above it. Use it as `onClickCapture`,
 * so that it runs before the row's handler.
 */
export function handleRowClick(event: MouseEvent): void {
    const row = (event.target as Element).closest('li');
    const list = row?.closest('ul')?.parentElement;
    if (row && list) {
        keepInPlace(row, list);
    }
}
