import {type PointerEvent, type RefObject, useEffect, useRef} from 'react';
import {type Move, speedOf} from '@/utils/speed';
import {type Grip, gripOf, type Point, SLOP} from './gesture_rules';

interface Listener {
    surface: RefObject<HTMLElement | null>;
    /** A finger came or went: what follows is counted from here. */
    onGrip: (grip: Grip) => void;
    onMove: (grip: Grip) => void;
    /** The last finger was lifted, at that speed in pixels a millisecond. */
    onRelease: (speed: Point) => void;
    onTap: () => void;
    /** With it, a tap waits a moment for a second one. */
    onDoubleTap?: (at: Point) => void;
}

/** The time between two taps that belong together, in milliseconds. */
const DOUBLE_TAP = 200;

/** They answer taps by themselves. */
const CONTROLS = 'a, button, input, [data-own-taps]';

/** Counted from the middle of the gallery. */
function pointOf({clientX, clientY, currentTarget}: PointerEvent): Point {
    const {left, top, width, height} = currentTarget.getBoundingClientRect();
    return {x: clientX - left - width / 2, y: clientY - top - height / 2};
}

/**
 * The browser believes that what a finger flicked still moves, and takes the next tap for the wish to stop it. So it must
 * not hear of the flick.
 */
function keepFromBrowser(event: TouchEvent): void {
    if (!(event.target as Element).matches('input')) {
        event.preventDefault();
    }
}

/** Event handlers that follow all fingers on an element together, and tell taps from drags. */
export function useFingers({surface, onGrip, onMove, onRelease, onTap, onDoubleTap}: Listener) {
    useEffect(() => {
        const element = surface.current;
        element?.addEventListener('touchmove', keepFromBrowser, {passive: false});
        return () => element?.removeEventListener('touchmove', keepFromBrowser);
    }, [surface]);
    const state = useRef({
        fingers: new Map<number, Point>(),
        from: {x: 0, y: 0},
        hasMoved: false,
        moves: {x: [] as Move[], y: [] as Move[]},
        firstTap: 0,
        isSecondTap: false,
    });
    const {current} = state;
    const getGrip = () => gripOf([...current.fingers.values()]);

    const tap = (at: Point) => {
        if (!onDoubleTap) {
            onTap();
        } else if (current.isSecondTap) {
            onDoubleTap(at);
        } else {
            current.firstTap = window.setTimeout(() => {
                current.firstTap = 0;
                onTap();
            }, DOUBLE_TAP);
        }
    };

    const lift = (event: PointerEvent, isCancelled = false) => {
        if (!current.fingers.delete(event.pointerId)) {
            return;
        }
        if (current.fingers.size > 0) {
            onGrip(getGrip());
            return;
        }
        const speed = (moves: Move[]) => (isCancelled ? 0 : speedOf(moves, event.timeStamp));
        onRelease({x: speed(current.moves.x), y: speed(current.moves.y)});
        if (!current.hasMoved && !isCancelled && !(event.target as Element).closest(CONTROLS)) {
            tap(pointOf(event));
        }
    };

    return {
        onPointerDown(event: PointerEvent) {
            // What lies around the element must not move as well.
            event.stopPropagation();
            if (event.button !== 0 || (event.target as Element).matches('input')) {
                return;
            }
            if (current.fingers.size === 0) {
                window.clearTimeout(current.firstTap);
                Object.assign(current, {hasMoved: false, isSecondTap: current.firstTap > 0, firstTap: 0});
                current.from = pointOf(event);
            }
            current.fingers.set(event.pointerId, pointOf(event));
            current.moves = {x: [], y: []};
            onGrip(getGrip());
        },
        onPointerMove(event: PointerEvent) {
            if (!current.fingers.has(event.pointerId)) {
                return;
            }
            const point = pointOf(event);
            const {from, fingers, moves} = current;
            fingers.set(event.pointerId, point);
            if (!current.hasMoved) {
                if (fingers.size === 1 && Math.hypot(point.x - from.x, point.y - from.y) < SLOP) {
                    return;
                }
                // The button that the finger came down on is not meant any more.
                event.currentTarget.setPointerCapture(event.pointerId);
                current.hasMoved = true;
            }
            const grip = getGrip();
            moves.x.push({at: event.timeStamp, to: grip.x});
            moves.y.push({at: event.timeStamp, to: grip.y});
            onMove(grip);
        },
        onPointerUp: (event: PointerEvent) => lift(event),
        onPointerCancel: (event: PointerEvent) => lift(event, true),
    };
}
