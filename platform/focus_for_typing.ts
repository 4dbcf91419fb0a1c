import {afterFrame} from './frames';
import {bringsUpKeyboard, isOnScreenKey, isTextField} from './keyboard';

/*
 * Lets the user type without a click on the text field first. This must not open the on-screen keyboard, nor take over a
 * text that is meant for another field.
 */

const isShortcut = ({ctrlKey, metaKey}: KeyboardEvent): boolean => ctrlKey || metaKey;

/** Whether the key writes a character, except for a space, which presses the focused button. */
const isCharacter = (event: KeyboardEvent): boolean => /^[^ ]$/.test(event.key) && !isShortcut(event);

/** The keys that write or correct a text. Those of an input method are reported as "Process". */
const TEXT_KEY = /^(.|Process|Dead|Shift|AltGraph|Backspace)$/u;

/** After a longer pause, a key is no longer a part of the text that the user was typing. */
const TYPING_PAUSE_MS = 500;

/** By then, the user has noticed what took the focus, also with a screen reader. */
const NOTICE_MS = 1500;

/** Whether the user has pressed a key of a physical keyboard since the last touch. */
let usesPhysicalKeyboard = false;
/** Where the user began to type. The text field for what is typed "ahead" may be about to appear. */
let typing: 'in a field' | 'ahead' | undefined;
/** When the user's text ends, unless another key follows. */
let pausesAt = 0;
/** The text that was typed while no text field had the focus. The next one that gets it receives this text. */
let typedAhead = '';

/** The text field appears after the server's answer. One that gets the focus later is another one. */
const MAX_WAIT_MS = 10_000;

/**
 * Whether the user is in the middle of typing a text. When something else takes the focus, this stays true until a pause,
 * because the user may not have seen it yet.
 */
export const isInMidText = (): boolean => typing !== undefined && performance.now() < pausesAt;

/**
 * Call this when something takes the focus by itself. The user may be in a pause between two words, and the next key a
 * space, which presses the focused button.
 */
export function interruptTyping(): void {
    if (typing === 'in a field') {
        pausesAt = performance.now() + NOTICE_MS;
    }
}

/**
 * Notices the keys and touches on which the other functions of this file depend. What the user types before the next text
 * field has appeared goes into that field.
 */
export function watchTyping(): void {
    const onTouch = () => {
        usesPhysicalKeyboard = false;
        typing = undefined;
        typedAhead = '';
    };
    const onKeyDown = (event: KeyboardEvent) => {
        usesPhysicalKeyboard = !isOnScreenKey(event);
        if ((event.target as Element).matches(':read-write')) {
            typing = TEXT_KEY.test(event.key) && !isShortcut(event) ? 'in a field' : undefined;
        } else if (!isInMidText()) {
            typing = isCharacter(event) ? 'ahead' : undefined;
        }
        pausesAt = Math.max(pausesAt, performance.now() + TYPING_PAUSE_MS);
    };
    /** Runs after the handlers that move the focus into a text field, which then gets the key itself. */
    const keepTypedAhead = (event: KeyboardEvent) => {
        const {key} = event;
        const canPress = key === ' ' || key === 'Enter';
        const isText = canPress ? typing === 'ahead' : typing !== 'in a field' && TEXT_KEY.test(key);
        if (!isText || isShortcut(event) || event.defaultPrevented) {
            typedAhead = '';
        } else if (key === 'Backspace') {
            typedAhead = typedAhead.slice(0, -1);
        } else if (!document.activeElement?.matches(':read-write')) {
            typedAhead += key.length === 1 ? key : '';
            if (canPress) {
                // In the middle of a text, it is not meant for the focused button.
                event.preventDefault();
            }
        }
    };
    const insertTypedAhead = ({target}: FocusEvent) => {
        const text = performance.now() < pausesAt + MAX_WAIT_MS ? typedAhead : '';
        if (text && (target as Element).matches(':read-write')) {
            typedAhead = '';
            // The code that has focused the field may still move the caret.
            queueMicrotask(() => document.execCommand('insertText', false, text));
        }
    };
    document.addEventListener('pointerdown', onTouch, true);
    document.addEventListener('keydown', onKeyDown, true);
    window.addEventListener('keydown', keepTypedAhead);
    document.addEventListener('focusin', insertTypedAhead);
}

/** Whether the app may focus the element by itself, because the on-screen keyboard stays closed. */
export const canFocusQuietly = (element: Element): boolean => usesPhysicalKeyboard || !bringsUpKeyboard(element);

/**
 * Lets the user type into a new text field at once, unless that would bring up the keyboard or interrupt other typing.
 * When the channel of a half-written message is lost, the rest of it must not go to another channel.
 */
export function focusForTyping(field: HTMLElement | null): void {
    const focused = document.activeElement;
    const interrupts = typing === 'in a field' && isInMidText();
    if (field && canFocusQuietly(field) && !interrupts && !(focused && isTextField(focused))) {
        field.focus({preventScroll: true});
    }
}

/**
 * Like `focusForTyping`, but waits while another screen covers the field. Covered fields can't have the focus. Returns a
 * function that cancels this.
 */
export function focusWhenUncovered(field: HTMLElement | null): () => void {
    const observer = new MutationObserver(() => {
        observer.disconnect();
        focusForTyping(field);
    });
    const stop = afterFrame(() => {
        const coveredScreen = field?.closest('[inert]');
        if (coveredScreen) {
            observer.observe(coveredScreen, {attributeFilter: ['inert']});
        } else {
            focusForTyping(field);
        }
    });
    return () => {
        stop();
        observer.disconnect();
    };
}

/** The number of requests that are about to replace the text field. */
let replacements = 0;

/**
 * Call this with a request that ends in opening another conversation. Until then, `focusWhenTyping` leaves the field of
 * the current one alone, because the typed text is meant for the next one.
 */
export function expectOtherField(opening: Promise<unknown>): void {
    replacements += 1;
    opening.finally(() => {
        replacements -= 1;
    });
}

/**
 * Lets the user write or paste without a click on the field, such as after a reaction, whose button still has the focus.
 * Returns a function that stops this.
 */
export function focusWhenTyping(field: HTMLElement | null): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        const {key, code} = event;
        const isText = isCharacter(event);
        // The key has another name on keyboards without Latin letters.
        const isPaste = isShortcut(event) && (key === 'v' || code === 'KeyV');
        // A screen stays focusable for a moment while another one opens above it.
        const isCovered = field?.closest('[data-inactive]');
        if (!(isText || isPaste) || isCovered) {
            return;
        }
        const focused = document.activeElement as HTMLElement | null;
        if (!replacements) {
            focusForTyping(field);
        } else if (focused && !isTextField(focused)) {
            // The next space would press the link or row that opens the conversation.
            focused.blur();
        }
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}
