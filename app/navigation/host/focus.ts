import {afterFrame} from '@platform/frames';
import {bringsUpKeyboard} from '@platform/keyboard';
import {type RefObject, useEffect, useLayoutEffect, useRef, useState} from 'react';

/**
 * Moves the focus into an element while it is active, to where it was the last time. The focus can stay in a docked menu.
 * This waits for a frame, as focusing makes the browser compute the layout, which would delay the start of an animation.
 */
export function useActiveFocus(element: RefObject<HTMLElement | null>, isActive: boolean): void {
    const lastFocused = useRef<HTMLElement>(null);
    const hadFocusRing = useRef(false);
    // A layout effect, so that a second tap on a closing screen doesn't change the remembered element.
    useLayoutEffect(() => {
        const frame = element.current;
        if (!isActive || !frame) {
            return undefined;
        }
        const stop = afterFrame(() => {
            const focused = document.activeElement;
            if (!frame.contains(focused) && !focused?.closest('.nav-menu[data-docked]')) {
                // Returning to a screen must not open the keyboard.
                const canReturn = lastFocused.current?.isConnected && !bringsUpKeyboard(lastFocused.current);
                const target = canReturn ? lastFocused.current : frame;
                target?.focus({preventScroll: true, focusVisible: hadFocusRing.current});
            }
        });
        const remember = ({target}: FocusEvent) => {
            lastFocused.current = target as HTMLElement;
            hadFocusRing.current = lastFocused.current.matches(':focus-visible');
        };
        frame.addEventListener('focusin', remember);
        return () => {
            stop();
            frame.removeEventListener('focusin', remember);
        };
    }, [isActive, element]);
}

/**
 * Returns a value for `inert` that changes one frame late. The change makes the browser visit all child elements, which
 * would delay the start of an animation.
 */
export function useInert(isInert: boolean): boolean {
    const [inert, setInert] = useState(isInert);
    useEffect(() => (inert === isInert ? undefined : afterFrame(() => setInert(isInert))), [inert, isInert]);
    return inert;
}
