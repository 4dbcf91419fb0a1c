import {bringsUpKeyboard} from '@platform/keyboard';
import {type RefObject, useEffect, useRef} from 'react';

/** Brings keyboard and screen reader along to what the user has turned to, and back to where they were in it. */
export function useAttention(element: RefObject<HTMLElement | null>, attended: boolean): void {
    const last = useRef<HTMLElement>(null);
    useEffect(() => {
        const frame = element.current;
        if (!attended || !frame) {
            return undefined;
        }
        if (!frame.contains(document.activeElement)) {
            // Nobody wants the keyboard on coming back to a screen.
            const canReturn = last.current?.isConnected && !bringsUpKeyboard(last.current);
            (canReturn ? last.current : frame)?.focus({preventScroll: true});
        }
        const remember = ({target}: FocusEvent) => {
            last.current = target as HTMLElement;
        };
        frame.addEventListener('focusin', remember);
        return () => frame.removeEventListener('focusin', remember);
    }, [attended, element]);
}
