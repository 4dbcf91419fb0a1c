import {type FocusEvent, useRef} from 'react';
import {useDrag} from '@/hooks/use_drag';
import {getReleaseTarget, type SnapPoints} from './snap_points';
import {springPath} from './spring';

/** How dark the backdrop is while the sheet stands at the top. */
const DIM = 0.7;
const GLIDE = {duration: 200, easing: 'cubic-bezier(0.37, 0, 0.63, 1)'};
const FRAME = 1000 / 60;

/** Moves a sheet between its snap points, by itself and under a finger. */
export function useSheet(points: SnapPoints, allowStayMiddle: boolean, onPulledDown: () => void) {
    const {top, middle, closed} = points;
    const backdrop = useRef<HTMLButtonElement>(null);
    const sheet = useRef<HTMLDivElement>(null);
    const content = useRef<HTMLDivElement>(null);
    /** The snap point at which the sheet is, or to which it is on its way. */
    const rest = useRef(closed);
    /** Where the sheet was when a finger took hold of it. */
    const held = useRef<number>(null);

    const within = (y: number) => Math.min(closed, Math.max(top, y));
    const dim = (y: number) => (DIM * (closed - y)) / (closed - top);
    const animations = () => [backdrop, sheet].flatMap(({current}) => current?.getAnimations() ?? []);

    const place = (y: number) => {
        sheet.current?.style.setProperty('translate', `0 ${y}px`);
        backdrop.current?.style.setProperty('opacity', String(dim(y)));
    };

    const whereItIs = () => {
        const edge = (element?: Element | null) => element?.getBoundingClientRect().top ?? 0;
        return edge(sheet.current) - edge(sheet.current?.parentElement);
    };

    const stop = () => {
        const y = whereItIs();
        for (const animation of animations()) {
            animation.cancel();
        }
        place(y);
        return y;
    };

    const play = async (target: number, path: number[], timing: KeyframeAnimationOptions) => {
        rest.current = target;
        sheet.current?.toggleAttribute('data-at-top', target === top);
        place(target);
        if (matchMedia('(prefers-reduced-motion: reduce)').matches) {
            return;
        }
        const places = path.map(within);
        backdrop.current?.animate({opacity: places.map(dim)}, timing);
        sheet.current?.animate({translate: places.map(y => `0 ${y}px`)}, timing);
        await Promise.allSettled(animations().map(({finished}) => finished));
    };

    const spring = async (target: number, speed: number) => {
        const path = springPath(stop(), target, speed);
        await play(target, path, {duration: path.length * FRAME});
        if (rest.current !== top) {
            content.current?.scrollTo(0, 0);
        }
    };

    const drag = useDrag({
        axis: 'y',
        canBegin: ({target}, direction) => {
            const scrolls = rest.current === top && content.current?.contains(target as Node);
            return rest.current !== closed && (!scrolls || (direction === 1 && content.current?.scrollTop === 0));
        },
        onMove: distance => {
            held.current ??= stop();
            const y = held.current + distance;
            place(within(y));
            // Once the sheet is up, its content goes on with the finger.
            content.current?.scrollTo(0, top - y);
        },
        onEnd: (distance, speed) => {
            held.current = null;
            const target = getReleaseTarget(points, {distance, from: rest.current, allowStayMiddle});
            if (target === closed) {
                onPulledDown();
            } else {
                spring(target, speed);
            }
        },
    });

    return {
        refs: {backdrop, sheet, content},
        handlers: {
            ...drag,
            /** What the keyboard reaches has to be in sight. */
            onFocus({target}: FocusEvent) {
                if (rest.current !== top && sheet.current?.contains(target) && target.matches(':focus-visible')) {
                    spring(top, 0);
                }
            },
        },
        isClosed: () => rest.current === closed,
        open: () => play(middle, [closed, middle], GLIDE),
        close: () => play(closed, [stop(), closed], GLIDE),
    };
}
