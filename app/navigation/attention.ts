import {type RefObject, useEffect, useRef} from 'react';

/** On a phone a text field in focus brings up the keyboard, which nobody wants on coming back to a screen. */
const bringsUpKeyboard = (element: HTMLElement) =>
    matchMedia('(pointer: coarse)').matches && element.matches('input, textarea, [contenteditable]');

/** Brings keyboard and screen reader along to what the user has turned to, and back to where they were in it. */
export function useAttention(element: RefObject<HTMLElement | null>, attended: boolean): void {
    const last = useRef<HTMLElement>(null);
    useEffect(() => {
        const frame = element.current;
        if (!attended || !frame) {
            return undefined;
        }
        if (!frame.contains(document.activeElement)) {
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
