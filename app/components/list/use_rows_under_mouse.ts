import {type PointerEvent, useEffect, useRef, useState} from 'react';

/** A mouse can rest on its way to a row while the user reads. */
const REST_MS = 2000;

/**
 * Returns rows that don't change while a mouse moves over them, because a click would miss its row. They change when it
 * leaves or rests, and after a click, which can itself change them. Also returns the event handlers for their container.
 */
export function useRowsUnderMouse<T extends object>(rows: T) {
    const [heldRows, setHeldRows] = useState<T>();
    const timer = useRef(0);
    useEffect(() => () => window.clearTimeout(timer.current), []);

    const release = () => {
        window.clearTimeout(timer.current);
        setHeldRows(undefined);
    };
    const hold = ({pointerType}: PointerEvent) => {
        if (pointerType === 'mouse') {
            window.clearTimeout(timer.current);
            timer.current = window.setTimeout(release, REST_MS);
            setHeldRows(held => held ?? rows);
        }
    };
    return {
        rows: heldRows ?? rows,
        handlers: {onPointerMove: hold, onPointerLeave: release, onClickCapture: release},
    };
}
