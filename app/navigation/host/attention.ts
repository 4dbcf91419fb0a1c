import {afterFrame} from '@platform/frames';
import {bringsUpKeyboard} from '@platform/keyboard';
import {type RefObject, useEffect, useLayoutEffect, useRef, useState} from 'react';

/**
 * Brings keyboard and screen reader along to what the user has turned to, and back to where they were in it. To give
 * something the focus, the browser has to lay it out: that must not hold up the frame in which it begins to move.
 */
export function useAttention(element: RefObject<HTMLElement | null>, attended: boolean): void {
    const last = useRef<HTMLElement>(null);
    const hadRing = useRef(false);
    // What a second press touches on a screen that is being left is not where the user was.
    useLayoutEffect(() => {
        const frame = element.current;
        if (!attended || !frame) {
            return undefined;
        }
        const stop = afterFrame(() => {
            if (!frame.contains(document.activeElement)) {
                // Nobody wants the keyboard on coming back to a screen.
                const canReturn = last.current?.isConnected && !bringsUpKeyboard(last.current);
                // Whoever touched it sees no ring, whatever keys they have pressed since.
                (canReturn ? last.current : frame)?.focus({preventScroll: true, focusVisible: hadRing.current});
            }
        });
        const remember = ({target}: FocusEvent) => {
            last.current = target as HTMLElement;
            hadRing.current = last.current.matches(':focus-visible');
        };
        frame.addEventListener('focusin', remember);
        return () => {
            stop();
            frame.removeEventListener('focusin', remember);
        };
    }, [attended, element]);
}

/**
 * Whether something is out of reach now, for `inert`. A change makes the browser look at everything inside: it comes
 * after the frame in which things begin to move.
 */
export function useInert(isOutOfReach: boolean): boolean {
    const [inert, setInert] = useState(isOutOfReach);
    useEffect(
        () => (inert === isOutOfReach ? undefined : afterFrame(() => setInert(isOutOfReach))),
        [inert, isOutOfReach],
    );
    return inert;
}
