import type {TouchEvent} from 'react';

/**
 * Tells a list about the end of a touch that began on one of its rows, even if the row is no longer rendered by then. The
 * event is sent to that row, so the list would wait for it, and ignore the next tap.
 */
export function reportTouchEnd({target, currentTarget: list}: TouchEvent): void {
    const row = target as Element;
    row.addEventListener('touchend', () => row.isConnected || list.dispatchEvent(new Event('touchend')), {once: true});
}
