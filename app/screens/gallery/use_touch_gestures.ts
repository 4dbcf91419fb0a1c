import {isPageZoomed} from '@platform/page_zoom';
import {type PointerEvent, type RefObject, useEffect, useRef} from 'react';
import {type Move, speedOf} from '@/utils/speed';
import {type CombinedTouch, combineFingers, type Point, TAP_SLOP_PX} from './gesture_rules';

interface TapListener {
    onTap: () => void;
    /** If given, `onTap` is delayed until a second tap can be ruled out. */
    onDoubleTap?: (at: Point) => void;
}

interface Listener extends TapListener {
    surface: RefObject<HTMLElement | null>;
    /** A finger was added or lifted. Later moves are relative to this position. */
    onFingersChange: (touch: CombinedTouch) => void;
    onMove: (touch: CombinedTouch) => void;
    /** The last finger was lifted. The speed is in pixels per millisecond. */
    onRelease: (speed: Point) => void;
}

/** The maximum time between the taps of a double tap. */
const DOUBLE_TAP_MS = 200;

/** Elements that handle taps themselves. */
const CONTROLS = 'a, button, input, [data-own-taps]';

/** Returns the position relative to the centre of the element. */
function pointOf({clientX, clientY, currentTarget}: PointerEvent): Point {
    const {left, top, width, height} = currentTarget.getBoundingClientRect();
    return {x: clientX - left - width / 2, y: clientY - top - height / 2};
}

/**
 * After a fast swipe, the browser assumes that the content is still scrolling, and uses the next tap to stop it.
 * Preventing the default keeps that tap.
 */
function preventTapLoss(event: TouchEvent): void {
    if (!(event.target as Element).matches('input') && !isPageZoomed()) {
        event.preventDefault();
    }
}

/** Tells double taps from single ones. Call `begin` when a finger touches the element, and `tap` after a tap. */
function useTaps({onTap, onDoubleTap}: TapListener) {
    /** The timer that runs after a first tap, or 0. */
    const firstTap = useRef(0);
    const isSecondTap = useRef(false);
    return {
        begin() {
            window.clearTimeout(firstTap.current);
            isSecondTap.current = firstTap.current > 0;
            firstTap.current = 0;
        },
        tap(at: Point) {
            if (!onDoubleTap) {
                onTap();
            } else if (isSecondTap.current) {
                onDoubleTap(at);
            } else {
                firstTap.current = window.setTimeout(() => {
                    firstTap.current = 0;
                    onTap();
                }, DOUBLE_TAP_MS);
            }
        },
    };
}

/**
 * Returns event handlers that combine all fingers on an element into one gesture, and distinguish taps from drags.
 * Ignores taps on buttons and links, and all touches of sliders and of a zoomed page.
 */
export function useTouchGestures({surface, onFingersChange, onMove, onRelease, ...tapListener}: Listener) {
    useEffect(() => {
        const element = surface.current;
        element?.addEventListener('touchmove', preventTapLoss, {passive: false});
        return () => element?.removeEventListener('touchmove', preventTapLoss);
    }, [surface]);
    const state = useRef({
        fingers: new Map<number, Point>(),
        from: {x: 0, y: 0},
        hasMoved: false,
        moves: {x: [] as Move[], y: [] as Move[]},
    });
    const taps = useTaps(tapListener);
    const {current} = state;
    const getTouch = () => combineFingers([...current.fingers.values()]);

    const lift = (event: PointerEvent, isCancelled = false) => {
        if (!current.fingers.delete(event.pointerId)) {
            return;
        }
        if (current.fingers.size > 0) {
            onFingersChange(getTouch());
            return;
        }
        const speed = (moves: Move[]) => (isCancelled ? 0 : speedOf(moves, event.timeStamp));
        onRelease({x: speed(current.moves.x), y: speed(current.moves.y)});
        if (!current.hasMoved && !isCancelled && !(event.target as Element).closest(CONTROLS)) {
            taps.tap(pointOf(event));
        }
    };

    return {
        onPointerDown(event: PointerEvent) {
            // The elements around this one must not move as well.
            event.stopPropagation();
            if (event.button !== 0 || (event.target as Element).matches('input') || isPageZoomed()) {
                return;
            }
            if (current.fingers.size === 0) {
                taps.begin();
                current.hasMoved = false;
                current.from = pointOf(event);
            }
            current.fingers.set(event.pointerId, pointOf(event));
            current.moves = {x: [], y: []};
            onFingersChange(getTouch());
        },
        onPointerMove(event: PointerEvent) {
            if (!current.fingers.has(event.pointerId)) {
                return;
            }
            const point = pointOf(event);
            const {from, fingers, moves} = current;
            fingers.set(event.pointerId, point);
            if (!current.hasMoved) {
                if (fingers.size === 1 && Math.hypot(point.x - from.x, point.y - from.y) < TAP_SLOP_PX) {
                    return;
                }
                // Cancels the press on a button where the drag began.
                event.currentTarget.setPointerCapture(event.pointerId);
                current.hasMoved = true;
            }
            const touch = getTouch();
            moves.x.push({at: event.timeStamp, to: touch.x});
            moves.y.push({at: event.timeStamp, to: touch.y});
            onMove(touch);
        },
        onPointerUp: (event: PointerEvent) => lift(event),
        onPointerCancel: (event: PointerEvent) => lift(event, true),
    };
}
