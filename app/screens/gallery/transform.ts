import {IDENTITY, type Transform} from './gesture_rules';

/* Moves and zooms elements, at once or with an animation. A gesture can stop the animation at any moment. */

type Target = HTMLElement | null | undefined;

export const SNAP_TIMING: KeyframeAnimationOptions = {duration: 200, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)'};
/** For a released picture, which continues at the speed of the finger and slows down. */
export const INERTIA_TIMING: KeyframeAnimationOptions = {duration: 600, easing: 'cubic-bezier(0.2, 0.84, 0.4, 1)'};

/** Relative to the size of the element, so that the same part of a zoomed picture stays in view when that changes. */
const toCss = ({offsetWidth, offsetHeight}: HTMLElement, {x, y, scale}: Transform) =>
    `translate(${(100 * x) / offsetWidth}%, ${(100 * y) / offsetHeight}%) scale(${scale})`;

export function setTransform(element: Target, transform: Transform): void {
    if (element) {
        element.style.transform = toCss(element, transform);
    }
}

/** Stops the animations of an element at their current position, and returns that. */
export function stopAnimation(element: Target): Transform {
    if (!element) {
        return IDENTITY;
    }
    const {a: scale, e: x, f: y} = new DOMMatrix(getComputedStyle(element).transform);
    for (const animation of element.getAnimations()) {
        animation.cancel();
    }
    setTransform(element, {x, y, scale});
    return {x, y, scale};
}

/**
 * Animates an element to a new transform, or moves it at once if the user prefers reduced motion. `keyframes` are other
 * properties that change along with it.
 */
export function animateTransform(
    element: Target,
    from: Transform,
    to: Transform,
    timing = SNAP_TIMING,
    keyframes: PropertyIndexedKeyframes = {},
): void {
    if (!element) {
        return;
    }
    setTransform(element, to);
    const transform = [toCss(element, from), toCss(element, to)];
    if (transform[0] !== transform[1] && !matchMedia('(prefers-reduced-motion: reduce)').matches) {
        element.animate({transform, ...keyframes}, timing);
    }
}
