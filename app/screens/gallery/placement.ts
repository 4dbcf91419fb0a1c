import {type Placement, REST} from './gesture_rules';

/* Puts elements where a finger has them, and lets them glide on. A glide can be caught at any moment. */

type Target = HTMLElement | null | undefined;

export const GLIDE: KeyframeAnimationOptions = {duration: 200, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)'};
/** Begins as fast as the finger was, and gets slower and slower. */
export const RUN: KeyframeAnimationOptions = {duration: 600, easing: 'cubic-bezier(0.2, 0.84, 0.4, 1)'};

const transformTo = ({x, y, scale}: Placement) => `translate(${x}px, ${y}px) scale(${scale})`;

export function setPlacement(element: Target, placement: Placement): void {
    if (element) {
        element.style.transform = transformTo(placement);
    }
}

/** Stops an element on its way, and tells where it is. */
export function take(element: Target): Placement {
    if (!element) {
        return REST;
    }
    const {a: scale, e: x, f: y} = new DOMMatrix(getComputedStyle(element).transform);
    for (const animation of element.getAnimations()) {
        animation.cancel();
    }
    setPlacement(element, {x, y, scale});
    return {x, y, scale};
}

/** Anything else that changes on the way is given as keyframes of its own. */
export function glide(
    element: Target,
    from: Placement,
    to: Placement,
    timing = GLIDE,
    besides: PropertyIndexedKeyframes = {},
): void {
    setPlacement(element, to);
    const moves = transformTo(from) !== transformTo(to);
    if (moves && !matchMedia('(prefers-reduced-motion: reduce)').matches) {
        element?.animate({transform: [transformTo(from), transformTo(to)], ...besides}, timing);
    }
}
