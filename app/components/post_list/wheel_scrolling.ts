import {userAgent} from '@platform/device';

/** The time constant of the easing, a matter of taste. A single step takes some 300 ms. */
const WHEEL_EASING_MS = 80;

/**
 * Mouse wheels report 100 or 120 px a step, divided by the browser's zoom. Touchpads begin with smaller steps, which are
 * left to the browser. It then also handles the larger ones that follow.
 */
const MIN_WHEEL_STEP_PX = 30;

/**
 * Scrolls a reversed list with the mouse wheel. Chromium's own animation aims at a distance from the start of the list,
 * so the rows would jump whenever older posts are added or rendered. Returns a function that stops this.
 */
export function scrollWithWheel(list: HTMLElement): () => void {
    if (!userAgent.includes('Chrome/') || matchMedia('(prefers-reduced-motion: reduce)').matches) {
        return () => undefined;
    }
    let remaining = 0;
    const scrollInNextFrame = () => {
        const start = performance.now();
        requestAnimationFrame(() => {
            const share = Math.min(1, (performance.now() - start) / WHEEL_EASING_MS);
            // One pixel of the screen, which is several px in a page that is zoomed out. Less would not move the list.
            const least = Math.ceil(1 / devicePixelRatio);
            const step = Math.sign(remaining) * Math.max(least, Math.round(Math.abs(remaining) * share));
            const {scrollTop} = list;
            // If rows have fractional heights, Chromium would go on to 1, and return to 0 before each frame.
            list.scrollTop = Math.min(0, scrollTop + step);
            const moved = list.scrollTop - scrollTop;
            remaining -= moved;
            if (moved && Math.abs(remaining) >= least) {
                scrollInNextFrame();
            } else {
                // At an end of the list, a remaining distance would swallow the first steps back.
                remaining = 0;
            }
        });
    };
    const onWheel = (event: WheelEvent) => {
        const {cancelable, deltaY, ctrlKey, shiftKey} = event;
        if (!cancelable || Math.abs(deltaY) < MIN_WHEEL_STEP_PX || ctrlKey || shiftKey) {
            return;
        }
        event.preventDefault();
        if (!remaining) {
            scrollInNextFrame();
        }
        remaining += deltaY;
    };
    list.addEventListener('wheel', onWheel, {passive: false});
    return () => list.removeEventListener('wheel', onWheel);
}
