import {afterFrame} from '@platform/frames';
import {bringsUpKeyboard} from '@platform/keyboard';
import {type RefObject, useEffect, useLayoutEffect, useRef, useState} from 'react';

/**
 * Moves the focus into an element that becomes active, to where it was the last time unless that opens the keyboard. A
 * focus in the docked menu beside the element stays there. This waits for a frame, as focusing makes the browser
 * compute the layout, which would delay the start of an animation.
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
            const isBeside = focused?.closest('.nav-menu[data-docked]')?.parentElement === frame.parentElement;
            if (!frame.contains(focused) && !isBeside) {
                // Returning to a screen must not open the keyboard.
                const canReturn = lastFocused.current?.isConnected && !bringsUpKeyboard(lastFocused.current);
                const target = canReturn ? lastFocused.current : frame;
                target?.focus({preventScroll: true, focusVisible: hadFocusRing.current});
                if (document.activeElement !== target) {
                    // It is hidden by now.
                    frame.focus({preventScroll: true});
                }
            }
        });
        const remember = ({target}: FocusEvent) => {
            lastFocused.current = target as HTMLElement;
            hadFocusRing.current = lastFocused.current.matches(':focus-visible');
        };
        frame.parentElement?.addEventListener('focusin', remember);
        return () => {
            stop();
            frame.parentElement?.removeEventListener('focusin', remember);
        };
    }, [isActive, element]);
}

/**
 * Moves the focus from an element that is removed, such as a pressed button, to the one around it. Returns a function
 * that stops this.
 */
export function handleRemovedFocus(): () => void {
    const onFocusOut = ({target, relatedTarget}: FocusEvent) => {
        const element = target as HTMLElement;
        const around = element.parentElement?.closest<HTMLElement>('[tabindex]');
        if (!relatedTarget) {
            afterFrame(() => {
                if (!element.isConnected && document.activeElement === document.body) {
                    around?.focus({preventScroll: true});
                }
            });
        }
    };
    document.addEventListener('focusout', onFocusOut);
    return () => document.removeEventListener('focusout', onFocusOut);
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
