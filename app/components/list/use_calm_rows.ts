import {type RefObject, useEffect, useLayoutEffect, useReducer, useRef} from 'react';

/** Long enough to aim at a row and tap it. */
const CALM_MS = 3000;

const isReordered = (before: string[], ids: string[]): boolean =>
    ids.length === before.length &&
    ids.some((id, row) => id !== before[row]) &&
    new Set([...before, ...ids]).size === ids.length;

/**
 * Returns rows that change their order every few seconds at most. When messages arrive in many channels at once, a tap
 * would miss its row otherwise. New and removed rows are shown at once. `ids` includes those of section headers.
 */
export function useCalmRows<T>(rows: T, ids: string[], list: RefObject<HTMLElement | null>): T {
    const shown = useRef({rows, ids});
    const movedAt = useRef(-CALM_MS);
    const [, update] = useReducer((count: number) => count + 1, 0);
    const waitMs = isReordered(shown.current.ids, ids) ? movedAt.current + CALM_MS - performance.now() : 0;
    const isHeld = waitMs > 0;
    useLayoutEffect(() => {
        if (isHeld) {
            return;
        }
        // Nobody aims at a row of a closed drawer. It is up to date when it opens.
        if (isReordered(shown.current.ids, ids) && !list.current?.closest('[inert]')) {
            movedAt.current = performance.now();
        }
        shown.current = {rows, ids};
    }, [isHeld, rows, ids, list]);
    useEffect(() => {
        const timer = isHeld ? setTimeout(update, waitMs) : undefined;
        return () => clearTimeout(timer);
    });
    return isHeld ? shown.current.rows : rows;
}
