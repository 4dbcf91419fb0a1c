import {afterFrame} from './frames';

/**
 * Moves the focus to an element that has appeared, if nothing else has it, because what had it was removed. Returns a
 * function that cancels this.
 */
export const takeLostFocus = (element: HTMLElement | null): (() => void) =>
    afterFrame(() => {
        if (document.activeElement === document.body) {
            element?.focus({preventScroll: true});
        }
    });
