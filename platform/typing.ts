import {afterFrame} from './frames';
import {bringsUpKeyboard, isOnScreenKey, isTextField} from './keyboard';

/*
 * Lets the user type without a click on the text field first, and without being interrupted. This must not open the
 * on-screen keyboard, nor put a text into a field for which it is not meant.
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

/**
 * Whether the user is in the middle of typing a text. When something else takes the focus, this stays true until a pause,
 * because the user may not have seen it yet.
 */
export const isInMidText = (): boolean => typing !== undefined && performance.now() < pausesAt;

function onKeyDown(event: KeyboardEvent): void {
    usesPhysicalKeyboard = !isOnScreenKey(event);
    if ((event.target as Element).matches(':read-write')) {
        typing = TEXT_KEY.test(event.key) && !isShortcut(event) ? 'in a field' : undefined;
    } else if (!isInMidText()) {
        typing = isCharacter(event) ? 'ahead' : undefined;
    }
    pausesAt = Math.max(pausesAt, performance.now() + TYPING_PAUSE_MS);
}

/** The text typed while no text field had the focus. It is inserted into the next text box or search field that gets it. */
let typedAhead = '';
/** The number of requests that are about to replace the text field. */
let replacements = 0;

/** The text field appears after the server's answer. One that gets the focus later is another one. */
const MAX_WAIT_MS = 10_000;

/** Matches elements that a space or Enter presses. */
const PRESSABLE = 'a, button, input, select, [tabindex="0"]';

/** Runs after the handlers that move the focus into a text field, which then gets the key itself. */
function keepTypedAhead(event: KeyboardEvent): void {
    const {key} = event;
    const focused = document.activeElement as HTMLElement;
    const canPress = key === ' ' || key === 'Enter';
    const isText = canPress
        ? typing === 'ahead' || (typedAhead !== '' && !focused.matches(PRESSABLE))
        : typing !== 'in a field' && TEXT_KEY.test(key);
    // Keys on an alert answer it. Keys on a locked app may be the PIN of the device.
    const isForDialog = () => document.querySelector('dialog[open]');
    if (!isText || isForDialog() || isShortcut(event) || event.defaultPrevented || focused.matches(':read-write')) {
        typedAhead = '';
        return;
    }
    if (key === 'Backspace') {
        typedAhead = typedAhead.slice(0, -1);
    } else if (canPress || key.length === 1) {
        typedAhead += key === 'Enter' ? '\n' : key;
    }
    if (canPress && typing === 'ahead') {
        event.preventDefault();
    }
    if (replacements && typedAhead && focused.matches(PRESSABLE)) {
        // After a pause, a space would press the link or row that opens the conversation.
        focused.blur();
    }
}

/** Forms don't get the text: after a Tab, a password would be visible in the field for the name. */
function insertTypedAhead({target}: FocusEvent): void {
    const text = performance.now() < pausesAt + MAX_WAIT_MS ? typedAhead : '';
    if (text && (target as Element).matches('textarea, [type=search]')) {
        typedAhead = '';
        // The code that has focused the field may still move the caret.
        queueMicrotask(() => document.execCommand('insertText', false, text));
    }
}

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
 * Call this when something takes the focus by itself. The user may be in a pause between two words, and the next key a
 * space, which presses the focused button.
 */
export function interruptTyping(): void {
    typedAhead = '';
    if (typing === 'in a field') {
        pausesAt = performance.now() + NOTICE_MS;
    }
}

/** Longer than most users stop between two words. */
const WORD_PAUSE_MS = 2000;

/** When a text field was changed last, with any keyboard. Enter and clicks end the text, because they can send it. */
let lastInputAt = Number.NEGATIVE_INFINITY;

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

/**
 * Notices the keys and touches on which the other functions of this file depend. What the user types before the next text
 * box or search field has appeared goes there.
 */
export function watchTyping(): void {
    const onTouch = () => {
        usesPhysicalKeyboard = false;
        typing = undefined;
        typedAhead = '';
    };
    const onInput = () => {
        lastInputAt = performance.now();
    };
    const endText = () => {
        lastInputAt = Number.NEGATIVE_INFINITY;
    };
    document.addEventListener('pointerdown', onTouch, true);
    document.addEventListener('keydown', onKeyDown, true);
    window.addEventListener('keydown', keepTypedAhead);
    document.addEventListener('focusin', insertTypedAhead);
    document.addEventListener('input', onInput, true);
    document.addEventListener('click', endText, true);
    document.addEventListener('keydown', ({key}) => key === 'Enter' && endText(), true);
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

/** Screens below the one on top. They become `inert` only after a moment, and can have the focus until then. */
const COVERED = '[data-inactive], [inert]';

/**
 * Like `focusForTyping`, but waits while another screen covers the field. If the user opens that screen only now, it keeps
 * the focus, which then returns to the button that has opened it. Returns a function that cancels this.
 */
export function focusWhenUncovered(field: HTMLElement | null): () => void {
    const isCovered = Boolean(field?.closest(COVERED));
    const focusOrWait = () => {
        observer.disconnect();
        const coveredScreen = field?.closest(COVERED);
        if (!coveredScreen) {
            focusForTyping(field);
        } else if (isCovered) {
            observer.observe(coveredScreen, {attributeFilter: ['data-inactive', 'inert']});
        }
    };
    const observer = new MutationObserver(focusOrWait);
    const stop = afterFrame(focusOrWait);
    return () => {
        stop();
        observer.disconnect();
    };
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
        if ((isText || isPaste) && !field?.closest(COVERED) && !replacements) {
            focusForTyping(field);
        }
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}
