import type {TouchEvent} from 'react';

/**
 * Tells a list about the end of a touch. The browser sends it to the row where the touch began. If that row is no longer
 * rendered, the list would go on waiting, and ignore the next tap.
 */
export function reportTouchEnd({target, currentTarget: list}: TouchEvent): void {
    const row = target as Element;
    row.addEventListener('touchend', () => row.isConnected || list.dispatchEvent(new Event('touchend')), {once: true});
}
