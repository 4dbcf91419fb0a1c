import {isTextField} from './keyboard';

/*
 * Tells whether the user is typing, so that nothing takes the focus in the middle of a text, nor gets the rest of it.
 */

/** Longer than most users stop between two words. */
const WORD_PAUSE_MS = 2000;

/** Longer than most users stop between two letters. */
const LETTER_PAUSE_MS = 500;

/** The keys that write or correct a text. Those of an input method are reported as "Process". */
const TEXT_KEY = /^(.|Process|Dead|Shift|AltGraph|Backspace)$/u;

/** The field in which the user is typing. */
let typedField: Element | undefined;
/** When the user typed last, with any keyboard. Enter, a touch and shortcuts end the text. */
let lastTypedAt = Number.NEGATIVE_INFINITY;

const getPause = (): number => performance.now() - lastTypedAt;

/** Whether the user is in the middle of a text. The next key can be a space, which would press a button. */
export const isInMidText = (): boolean => getPause() < WORD_PAUSE_MS;

/** Whether the user has done nothing else since they typed into a field. */
export const hasUnfinishedText = (): boolean => typedField !== undefined;

/** Whether the field of a half-written text has gone. The rest must not go to another conversation. */
export const hasLostField = (): boolean => getPause() < LETTER_PAUSE_MS && typedField?.isConnected === false;

/**
 * Opens a form that an app or integration has sent late: at once or, if the user is typing by now, after a pause. The form
 * takes the focus, so the rest of the text would be lost. Returns a function that cancels this.
 */
export function afterTyping(open: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const openOrWait = () => {
        if (isInMidText()) {
            timer = setTimeout(openOrWait, WORD_PAUSE_MS - getPause());
        } else {
            open();
        }
    };
    openOrWait();
    return () => clearTimeout(timer);
}

function noteText(field = typedField): void {
    typedField = field;
    lastTypedAt = performance.now();
}

function endText(): void {
    typedField = undefined;
    lastTypedAt = Number.NEGATIVE_INFINITY;
}

/** Notices the keys and touches on which the other functions of this file depend. */
export function watchTyping(): void {
    const onKeyDown = ({key, ctrlKey, metaKey, target}: KeyboardEvent) => {
        const field = target as Element;
        const isShortcut = ctrlKey || metaKey;
        // The hidden field for what is typed ahead isn't one that the user can lose.
        if (field.matches(':read-write:not([aria-hidden])')) {
            if (TEXT_KEY.test(key) && !isShortcut) {
                noteText(field);
            } else {
                endText();
            }
        } else if (key.length === 1 && !isShortcut && (key !== ' ' || (isInMidText() && !field.matches('button')))) {
            // Something has taken the focus. A space belongs to the text if it follows a word and presses no button.
            noteText();
        }
    };
    const onInput = ({target}: Event) => {
        if (isTextField(target as Element)) {
            noteText();
        }
    };
    document.addEventListener('keydown', onKeyDown, true);
    document.addEventListener('input', onInput, true);
    document.addEventListener('pointerdown', endText, true);
    // In Firefox, screen readers press without a pointer.
    document.addEventListener('mousedown', endText, true);
}
