import {type FocusEvent, useLayoutEffect, useRef, type WheelEvent} from 'react';
import {useDrag} from '@/hooks/use_drag';
import {getReleaseTarget, type SnapPoints} from './snap_points';
import {getSpringPath} from './spring';

/** The opacity of the backdrop while the sheet is fully open. */
const MAX_BACKDROP_OPACITY = 0.7;
const OPEN_CLOSE_TIMING = {duration: 200, easing: 'cubic-bezier(0.37, 0, 0.63, 1)'};
const FRAME_MS = 1000 / 60;

/** Moves a sheet between its snap points. The backdrop fades with it. */
function useSheetMotion(points: SnapPoints) {
    const {top, middle, closed} = points;
    const backdrop = useRef<HTMLButtonElement>(null);
    const sheet = useRef<HTMLDivElement>(null);
    const content = useRef<HTMLDivElement>(null);
    /** The current snap point, or the target of a running animation. */
    const snapPoint = useRef(closed);

    const clamp = (y: number) => Math.min(closed, Math.max(top, y));
    const getOpacity = (y: number) => (MAX_BACKDROP_OPACITY * (closed - y)) / (closed - top);
    const getAnimations = () => [backdrop, sheet].flatMap(({current}) => current?.getAnimations() ?? []);

    const setPosition = (to: number) => {
        const y = clamp(to);
        sheet.current?.style.setProperty('translate', `0 ${y}px`);
        backdrop.current?.style.setProperty('opacity', String(getOpacity(y)));
    };

    const placeAt = (target: number) => {
        snapPoint.current = target;
        sheet.current?.toggleAttribute('data-at-top', target === top);
        sheet.current?.toggleAttribute('data-closed', target === closed);
        setPosition(target);
    };

    const lastPoints = useRef(points);
    // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the phone is turned, or the keyboard closes
    useLayoutEffect(() => {
        const names = ['closed', 'top', 'middle'] as const;
        const name = names.find(each => lastPoints.current[each] === snapPoint.current) ?? 'middle';
        lastPoints.current = points;
        for (const animation of getAnimations()) {
            animation.cancel();
        }
        placeAt(points[name]);
    }, [top, middle, closed]);

    const getPosition = () => {
        const edge = (element?: Element | null) => element?.getBoundingClientRect().top ?? 0;
        return edge(sheet.current) - edge(sheet.current?.parentElement);
    };

    /** Stops at the current position, and returns that. */
    const stopAnimations = () => {
        const y = getPosition();
        for (const animation of getAnimations()) {
            animation.cancel();
        }
        setPosition(y);
        return y;
    };

    const animateTo = async (target: number, path: number[], timing: KeyframeAnimationOptions) => {
        placeAt(target);
        if (matchMedia('(prefers-reduced-motion: reduce)').matches) {
            return;
        }
        const positions = path.map(clamp);
        backdrop.current?.animate({opacity: positions.map(getOpacity)}, timing);
        sheet.current?.animate({translate: positions.map(y => `0 ${y}px`)}, timing);
        await Promise.allSettled(getAnimations().map(({finished}) => finished));
    };

    const springTo = async (target: number, speed: number) => {
        const path = getSpringPath(stopAnimations(), target, speed);
        await animateTo(target, path, {duration: path.length * FRAME_MS});
        if (snapPoint.current !== top) {
            content.current?.scrollTo(0, 0);
        }
    };

    return {refs: {backdrop, sheet, content}, snapPoint, setPosition, stopAnimations, animateTo, springTo};
}

/**
 * Returns functions that open a sheet to its middle point and close it, and the `refs` and `handlers` for its elements,
 * which let the user drag it. Without `allowStayMiddle`, a drag opens the sheet fully or closes it. `onPulledDown` is
 * called when a drag should close the sheet, and has to do that.
 */
export function useSheet(points: SnapPoints, allowStayMiddle: boolean, onPulledDown: () => void) {
    const {top, middle, closed} = points;
    const {refs, snapPoint, setPosition, stopAnimations, animateTo, springTo} = useSheetMotion(points);
    const {sheet, content} = refs;
    /** The position of the sheet when the drag started. */
    const dragStart = useRef<number>(null);

    const drag = useDrag({
        axis: 'y',
        scrolls: true,
        canBegin: ({target}, direction) => {
            const scrolls = snapPoint.current === top && content.current?.contains(target as Node);
            return snapPoint.current !== closed && (!scrolls || (direction === 1 && content.current?.scrollTop === 0));
        },
        onMove: distance => {
            dragStart.current ??= stopAnimations();
            const y = dragStart.current + distance;
            setPosition(y);
            // When the sheet is fully open, the rest of the drag scrolls its content.
            content.current?.scrollTo(0, top - y);
        },
        onEnd: (distance, speed) => {
            dragStart.current = null;
            const target = getReleaseTarget(points, {distance, from: snapPoint.current, allowStayMiddle});
            if (target === closed) {
                onPulledDown();
            } else {
                springTo(target, speed);
            }
        },
    });

    return {
        refs,
        handlers: {
            ...drag,
            /**
             * Opens the sheet fully when the keyboard moves the focus into it, because the element may be out of view.
             */
            onFocus({target}: FocusEvent) {
                if (snapPoint.current !== top && sheet.current?.contains(target) && target.matches(':focus-visible')) {
                    springTo(top, 0);
                }
            },
            /** Opens the sheet fully when a mouse wheel scrolls down, because only then its content scrolls. */
            onWheel({deltaY, target}: WheelEvent) {
                const canOpen = snapPoint.current !== top && snapPoint.current !== closed;
                if (canOpen && deltaY > 0 && sheet.current?.contains(target as Node)) {
                    springTo(top, 0);
                }
            },
        },
        isClosed: () => snapPoint.current === closed,
        open: () => animateTo(middle, [closed, middle], OPEN_CLOSE_TIMING),
        close: () => animateTo(closed, [stopAnimations(), closed], OPEN_CLOSE_TIMING),
    };
}
