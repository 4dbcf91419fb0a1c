import {type PointerEvent, useRef} from 'react';
import {type Move, speedOf} from '@/utils/speed';

/** The direction of a drag along its axis: 1 towards higher coordinates, -1 towards lower ones. */
export type Direction = 1 | -1;

interface DragRules {
    axis: 'x' | 'y';
    /** Whether a touch that started there and moves in this direction starts a drag. */
    canBegin: (start: PointerEvent<HTMLElement>, direction: Direction) => boolean;
    /** Called with the distance from the start of the drag, in pixels. */
    onMove: (distance: number) => void;
    /** Called when the finger is lifted, with the speed in pixels per millisecond. */
    onEnd: (distance: number, speed: number) => void;
}

interface Drag {
    start: PointerEvent<HTMLElement>;
    /** The coordinate at which the drag started. Undefined until the finger has moved far enough. */
    from?: number;
    moves: Move[];
}

const MIN_DRAG_PX = 8;

/**
 * Returns event handlers for dragging an element along one axis. A touch that first moves along the other axis is
 * ignored, so that the page can scroll.
 */
export function useDrag({axis, canBegin, onMove, onEnd}: DragRules) {
    const current = useRef<Drag>(null);
    const along = (event: PointerEvent) => (axis === 'x' ? event.clientX : event.clientY);
    const across = (event: PointerEvent) => (axis === 'x' ? event.clientY : event.clientX);

    const end = (event: PointerEvent, speedCounts: boolean) => {
        const drag = current.current;
        // Ignore other fingers.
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
                if (Math.max(Math.abs(way), aside) < MIN_DRAG_PX) {
                    return;
                }
                if (aside > Math.abs(way) || !canBegin(drag.start, direction)) {
                    current.current = null;
                    return;
                }
                drag.from = along(drag.start) + direction * MIN_DRAG_PX;
                event.currentTarget.setPointerCapture(event.pointerId);
            }
            drag.moves.push({at: event.timeStamp, to});
            onMove(to - drag.from);
        },
        onPointerUp: (event: PointerEvent) => end(event, true),
        onPointerCancel: (event: PointerEvent) => end(event, false),
    };
}

/** Whether a released drag moved far or fast enough to complete its action, such as closing a sheet of this size. */
export const isDragCompleted = (distance: number, speed: number, size: number): boolean =>
    distance > 0 && (speed > 0.3 || (distance > size / 3 && speed > -0.3));
