/*
 * Tells whether the user is typing, so that nothing takes the focus in the middle of a text, nor gets the rest of it.
 */

/** After a longer pause, a key is no longer a part of the text that the user was typing. */
const TYPING_PAUSE_MS = 500;

/** By then, the user has noticed what took the focus, also with a screen reader. */
const NOTICE_MS = 1500;

/** Longer than most users stop between two words. */
const WORD_PAUSE_MS = 2000;

/** The keys that write or correct a text. Those of an input method are reported as "Process". */
const TEXT_KEY = /^(.|Process|Dead|Shift|AltGraph|Backspace)$/u;

/** The field in which the user was typing when last pressing a key or touching the screen. */
let typedField: Element | undefined;
/** When the user's text ends, unless another character follows. */
let textEndsAt = 0;
/** When a text field was changed last, with any keyboard. Enter and clicks end the text, because they can send it. */
let lastInputAt = Number.NEGATIVE_INFINITY;

const isShortcut = ({ctrlKey, metaKey}: KeyboardEvent): boolean => ctrlKey || metaKey;

/** Whether the key writes a character, except for a space, which presses the focused button. */
const isCharacter = (event: KeyboardEvent): boolean => /^[^ ]$/u.test(event.key) && !isShortcut(event);

/**
 * Whether the user is in the middle of typing a text. When something else takes the focus, this stays true until a pause,
 * because the user may not have seen it yet.
 */
export const isInMidText = (): boolean => performance.now() < textEndsAt;

/** Whether the field of a half-written text has gone. The rest must not go to another conversation. */
export const hasLostField = (): boolean => isInMidText() && typedField?.isConnected === false;

/**
 * Call this when something takes the focus by itself. The user may be in a pause between two words, and the next key a
 * space, which presses the focused button.
 */
export function interruptTyping(): void {
    if (typedField) {
        textEndsAt = performance.now() + NOTICE_MS;
    }
}

/**
 * Opens a screen that the user has asked for some time ago: at once or, if the user is typing by now, after a pause. The
 * rest of the text would be lost. Returns a function that cancels this.
 */
export function afterTyping(open: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const openOrWait = () => {
        const delay = lastInputAt + WORD_PAUSE_MS - performance.now();
        if (delay > 0) {
            timer = setTimeout(openOrWait, delay);
        } else {
            open();
        }
    };
    openOrWait();
    return () => clearTimeout(timer);
}

/** Notices the keys and touches on which the other functions of this file depend. */
export function watchTyping(): void {
    const onKeyDown = (event: KeyboardEvent) => {
        const focused = event.target as Element;
        const pausesAt = performance.now() + TYPING_PAUSE_MS;
        // The hidden field for what is typed ahead isn't one that the user can lose.
        if (focused.matches(':read-write:not([aria-hidden])')) {
            typedField = TEXT_KEY.test(event.key) && !isShortcut(event) ? focused : undefined;
            textEndsAt = typedField ? pausesAt : 0;
        } else if (isCharacter(event) || (event.key === ' ' && isInMidText())) {
            textEndsAt = Math.max(textEndsAt, pausesAt);
        }
        if (event.key === 'Enter') {
            lastInputAt = Number.NEGATIVE_INFINITY;
        }
    };
    const onPointerDown = () => {
        typedField = undefined;
        textEndsAt = 0;
    };
    const onClick = () => {
        lastInputAt = Number.NEGATIVE_INFINITY;
    };
    const onInput = () => {
        lastInputAt = performance.now();
    };
    document.addEventListener('keydown', onKeyDown, true);
    document.addEventListener('pointerdown', onPointerDown, true);
    document.addEventListener('click', onClick, true);
    document.addEventListener('input', onInput, true);
}
