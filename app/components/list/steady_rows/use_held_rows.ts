import {type PointerEvent, type RefObject, useEffect, useLayoutEffect, useReducer, useRef} from 'react';

/** Long enough to aim at a row and tap it. */
const CALM_MS = 3000;

/** A mouse can rest on its way to a row while the user reads. */
const REST_MS = 2000;

const hasSameRows = (before: string[], ids: string[]): boolean =>
    ids.length === before.length && new Set([...before, ...ids]).size === ids.length;

/**
 * Returns rows that stay in their places for a while, with their ids:
 * - They change their order every few seconds at most. Otherwise, taps would miss while messages arrive in many channels.
 *   New and removed rows are shown at once.
 * - While a mouse moves over them, nothing changes until it leaves or rests.
 *
 * A click ends this, because it can itself move rows. The container of the rows needs the returned event handlers. `ids`
 * includes those of section headers.
 */
export function useHeldRows<T>(rows: T, ids: string[], list: RefObject<HTMLElement | null>) {
    const shown = useRef({rows, ids});
    const calmUntil = useRef(0);
    const mouseUntil = useRef(0);
    const [, update] = useReducer((count: number) => count + 1, 0);

    const before = shown.current.ids;
    const hasMoved = before.some((id, row) => id !== ids[row]);
    const isReordered = hasMoved && hasSameRows(before, ids);
    const heldUntil = Math.max(hasMoved ? mouseUntil.current : 0, isReordered ? calmUntil.current : 0);
    const waitMs = heldUntil - performance.now();
    const isHeld = waitMs > 0;
    useLayoutEffect(() => {
        if (isHeld) {
            return;
        }
        // Nobody aims at a row of a closed drawer. It is up to date when it opens.
        if (isReordered && !list.current?.closest('[inert]')) {
            calmUntil.current = performance.now() + CALM_MS;
        }
        shown.current = {rows, ids};
    }, [isHeld, isReordered, rows, ids, list]);
    useEffect(() => {
        const timer = isHeld ? setTimeout(update, waitMs) : undefined;
        return () => clearTimeout(timer);
    });

    const showCurrent = () => {
        mouseUntil.current = 0;
        if (isHeld) {
            update();
        }
    };
    return {
        ...(isHeld ? shown.current : {rows, ids}),
        handlers: {
            onPointerMove: ({pointerType}: PointerEvent) => {
                if (pointerType === 'mouse') {
                    mouseUntil.current = performance.now() + REST_MS;
                }
            },
            onPointerLeave: showCurrent,
            onClick: () => {
                calmUntil.current = 0;
                showCurrent();
            },
        },
    };
}
