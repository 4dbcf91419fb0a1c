import {type PointerEvent, useRef} from 'react';
import {type Move, speedOf} from '@/utils/speed';

/** Which way a finger moves along its axis: towards higher or lower coordinates. */
export type Direction = 1 | -1;

interface DragRules {
    axis: 'x' | 'y';
    /** Whether a finger that went down there and moves this way drags the element. */
    begins: (start: PointerEvent<HTMLElement>, direction: Direction) => boolean;
    /** The way from where the drag began, in pixels. */
    onMove: (distance: number) => void;
    /** The finger was lifted, at that speed in pixels a millisecond. */
    onEnd: (distance: number, speed: number) => void;
}

interface Drag {
    start: PointerEvent<HTMLElement>;
    /** Where the finger was when it began to drag. */
    from?: number;
    moves: Move[];
}

const SLOP = 8;

/** Follows one finger along one axis, and leaves the touch alone when it goes another way first. */
export function useDrag({axis, begins, onMove, onEnd}: DragRules) {
    const current = useRef<Drag>(null);
    const along = (event: PointerEvent) => (axis === 'x' ? event.clientX : event.clientY);
    const across = (event: PointerEvent) => (axis === 'x' ? event.clientY : event.clientX);

    const end = (event: PointerEvent, speedCounts: boolean) => {
        const drag = current.current;
        // Another finger may come and go meanwhile.
        if (drag?.start.pointerId !== event.pointerId) {
            return;
        }
        current.current = null;
        if (drag.from === undefined) {
            return;
        }
        const speed = speedCounts ? speedOf(drag.moves, event.timeStamp) : 0;
        onEnd((drag.moves.at(-1)?.to ?? drag.from) - drag.from, speed);
    };

    return {
        onPointerDown(event: PointerEvent<HTMLElement>) {
            if (event.isPrimary && event.button === 0) {
                current.current = {start: event, moves: []};
            }
        },
        onPointerMove(event: PointerEvent<HTMLElement>) {
            const drag = current.current;
            if (drag?.start.pointerId !== event.pointerId) {
                return;
            }
            const to = along(event);
            if (drag.from === undefined) {
                const way = to - along(drag.start);
                const aside = Math.abs(across(event) - across(drag.start));
                const direction = way > 0 ? 1 : -1;
                if (Math.max(Math.abs(way), aside) < SLOP) {
                    return;
                }
                if (aside > Math.abs(way) || !begins(drag.start, direction)) {
                    current.current = null;
                    return;
                }
                drag.from = along(drag.start) + direction * SLOP;
                event.currentTarget.setPointerCapture(event.pointerId);
            }
            drag.moves.push({at: event.timeStamp, to});
            onMove(to - drag.from);
        },
        onPointerUp: (event: PointerEvent) => end(event, true),
        onPointerCancel: (event: PointerEvent) => end(event, false),
    };
}

/** Whether a drag of something of that size goes through when the finger lets go. */
export const goesThrough = (distance: number, speed: number, size: number): boolean =>
    distance > 0 && (speed > 0.3 || (distance > size / 3 && speed > -0.3));
