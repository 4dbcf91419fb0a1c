/** Waits until an element that has been sent on its way stands still. */
export const whenStill = (element: Element) =>
    Promise.allSettled(element.getAnimations().map(({finished}) => finished));

/**
 * Puts an element where a finger drags it, so many pixels from its place along the axis. Without a distance it moves on
 * to where its style sheet wants it.
 */
export function place(element: Element | null | undefined, distance?: number, axis: 'x' | 'y' = 'x'): void {
    if (element instanceof HTMLElement) {
        element.toggleAttribute('data-dragged', distance !== undefined);
        const pixels = distance === undefined ? '' : `${distance}px`;
        element.style.translate = pixels && (axis === 'x' ? pixels : `0 ${pixels}`);
    }
}
