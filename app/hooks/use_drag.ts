import {isPageZoomed} from '@platform/page_zoom';
import {type PointerEvent, type TouchEvent, useRef} from 'react';
import {type Move, speedOf} from '@/utils/speed';

/** The direction of a drag along its axis: 1 towards higher coordinates, -1 towards lower ones. */
export type Direction = 1 | -1;

interface DragRules {
    axis: 'x' | 'y';
    /** Whether the element contains a list that scrolls along the same axis. */
    scrolls?: boolean;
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

type Point = Pick<PointerEvent, 'clientX' | 'clientY'>;

/** The distance at which Chromium on phones sends the first `touchmove`. Only that one can prevent scrolling. */
const MIN_DRAG_PX = 8;

/** Whether a finger that moves in this direction scrolls the element or one around it sideways, such as a table. */
function scrollsSideways(element: Element | null, direction: Direction): boolean {
    if (!element) {
        return false;
    }
    const {scrollLeft, scrollWidth, clientWidth} = element;
    const distance = direction === 1 ? scrollLeft : scrollWidth - clientWidth - scrollLeft;
    const scrolls = distance >= 1 && ['auto', 'scroll'].includes(getComputedStyle(element).overflowX);
    return scrolls || scrollsSideways(element.parentElement, direction);
}

/**
 * Returns event handlers for dragging an element along one axis. A touch that first moves along the other axis is
 * ignored, so that the page can scroll. So are swipes that scroll something sideways, and all touches of a zoomed page,
 * which move the view.
 */
export function useDrag({axis, scrolls = false, canBegin, onMove, onEnd}: DragRules) {
    const current = useRef<Drag>(null);
    const along = (point: Point) => (axis === 'x' ? point.clientX : point.clientY);
    const across = (point: Point) => (axis === 'x' ? point.clientY : point.clientX);
    const isDrag = (start: PointerEvent<HTMLElement>, to: Point): boolean => {
        const distance = along(to) - along(start);
        const direction = distance > 0 ? 1 : -1;
        return (
            Math.abs(distance) >= Math.abs(across(to) - across(start)) &&
            canBegin(start, direction) &&
            !(axis === 'x' && scrollsSideways(start.target as Element, direction))
        );
    };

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

    /**
     * Keeps the browser from scrolling during a drag. It decides that at the first move: if the element `scrolls`, this is
     * before the drag starts. Preact's listeners can prevent it; React's can't. `touch-action` isn't used for this, because
     * Chromium would ignore the tap after a flick.
     */
    const preventScrolling = (event: TouchEvent) => {
        const drag = current.current;
        const touch = event.touches[0];
        // Two fingers zoom the page.
        if (!drag || !touch || event.touches.length > 1 || !event.cancelable) {
            return;
        }
        if (drag.from !== undefined || (scrolls && isDrag(drag.start, touch))) {
            event.preventDefault();
        }
    };

    return {
        onPointerDown(event: PointerEvent<HTMLElement>) {
            if (event.isPrimary && event.button === 0 && !isPageZoomed()) {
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
                const distance = to - along(drag.start);
                if (Math.hypot(distance, across(event) - across(drag.start)) < MIN_DRAG_PX) {
                    return;
                }
                if (!isDrag(drag.start, event)) {
                    current.current = null;
                    return;
                }
                drag.from = along(drag.start) + Math.sign(distance) * MIN_DRAG_PX;
                event.currentTarget.setPointerCapture(event.pointerId);
            }
            drag.moves.push({at: event.timeStamp, to});
            onMove(to - drag.from);
        },
        onPointerUp: (event: PointerEvent) => end(event, true),
        onPointerCancel: (event: PointerEvent) => end(event, false),
        onTouchMove: preventScrolling,
    };
}

/**
 * Whether a released drag moved far or fast enough to complete its action, such as closing a sheet of this size.
 * `distance` and `speed` are positive in the direction of the action.
 */
export const isDragCompleted = (distance: number, speed: number, size: number): boolean =>
    distance > 0 && (speed > 0.3 || (distance > size / 3 && speed > -0.3));
