import {afterFrame} from '@platform/frames';
import {type RefObject, useEffect} from 'react';

/** Moves the focus to an element that appears, if nothing else has it, because what had it was removed. */
export function useLostFocus(element: RefObject<HTMLElement | null>): void {
    useEffect(
        () =>
            afterFrame(() => {
                if (document.activeElement === document.body) {
                    element.current?.focus({preventScroll: true});
                }
            }),
        [element],
    );
}
