import {type RefObject, useEffect, useRef, useState} from 'react';
import type {TextAtCursor} from '@/model/completion';
import {sameFields} from '@/utils/records';

export type TextField = HTMLInputElement | HTMLTextAreaElement;

export interface FieldText extends TextAtCursor {
    /** Whether the user has typed since the cursor was moved. */
    isTyped: boolean;
}

const CURSOR_EVENTS = ['selectionchange', 'focusin'];
const LIST_KEYS = ['ArrowDown', 'ArrowUp', 'Tab', 'Enter'];

function readText(input: TextField | null, suggestions: Element | null): TextAtCursor | undefined {
    const {activeElement} = document;
    if (!input || (input !== activeElement && !suggestions?.contains(activeElement))) {
        return undefined;
    }
    const cursor = input.selectionEnd ?? 0;
    return {before: input.value.slice(0, cursor), after: input.value.slice(cursor)};
}

/**
 * Returns the text around the cursor of a text field, or undefined while neither the field nor its suggestions have the
 * focus: a screen reader focuses what it presses, such as the button for another month. The text changes after the
 * browser has painted a typed letter, or earlier if a key for the list of suggestions follows. The browser runs
 * microtasks between the listeners of an event, so the list shows the suggestions for the whole text before that key
 * reaches the field.
 */
export function useTextAtCursor(
    field: RefObject<TextField | null>,
    value: string,
    suggestions: RefObject<Element | null>,
): FieldText | undefined {
    const [text, setText] = useState<FieldText>();
    /** What the last input has left, until the cursor is moved. */
    const typed = useRef<TextAtCursor>(undefined);
    // biome-ignore lint/correctness/useExhaustiveDependencies: Firefox fires no event when a script changes the value.
    useEffect(() => {
        const read = () => readText(field.current, suggestions.current);
        const onInput = () => {
            typed.current = read();
        };
        const update = () => {
            const current = read();
            const isTyped = sameFields(current, typed.current);
            typed.current = isTyped ? current : undefined;
            const next = current && {...current, isTyped};
            setText(known => (sameFields(known, next) ? known : next));
        };
        const onFocusOut = ({relatedTarget}: FocusEvent) => {
            // The event "focusin" follows if another element gets the focus. Until then, no element has it.
            if (!relatedTarget) {
                update();
            }
        };
        const onKeyDown = ({key}: KeyboardEvent) => LIST_KEYS.includes(key) && update();
        update();
        document.addEventListener('input', onInput);
        document.addEventListener('keydown', onKeyDown, true);
        document.addEventListener('focusout', onFocusOut);
        for (const event of CURSOR_EVENTS) {
            document.addEventListener(event, update);
        }
        return () => {
            document.removeEventListener('input', onInput);
            document.removeEventListener('keydown', onKeyDown, true);
            document.removeEventListener('focusout', onFocusOut);
            for (const event of CURSOR_EVENTS) {
                document.removeEventListener(event, update);
            }
        };
    }, [field, value, suggestions]);
    return text;
}
