import {afterFrame} from './frames';
import {canFocusQuietly, isFocusKey, isTextField, usesInputMethod} from './keyboard';
import {findTextBox, isTypingAhead} from './typed_ahead';
import {hasLostField} from './typing';

/*
 * Lets the user write without a click on the text box first:
 * - Characters and Backspace belong to the text box of the open screen, wherever the focus is.
 * - Space and Enter press a control if the focus came there by key, by a screen reader or by a script. After a mouse or a
 *   touch, they belong to the text box, too.
 */

/** Screens below the one on top, and closing ones. They become `inert` only after a moment, and can have the focus until then. */
const COVERED = '[data-inactive], [inert]';

/**
 * Whether the user can write in the element. Those outside of the app belong to browser extensions, whose text fields the
 * page can't see.
 */
const isWritable = (element: Element): boolean => isTextField(element) || !element.matches('body, #root :defined');

/** The elements that last got the focus by a mouse or touch. */
const pointed = new WeakSet<Element>();

/**
 * Returns the focus to an element after a screen has closed, or gives it to the neighbour of a removed one. Space and Enter
 * do what they did before. After a mouse press, users of an input method get the focus in the message box instead, because
 * an input method misses the letters that are typed outside of text fields.
 */
export function returnFocus(element: HTMLElement, options: FocusOptions, removed = element): void {
    const isPointed = pointed.has(removed);
    element.focus(options);
    if (isPointed) {
        pointed.add(element);
        const textBox = findTextBox();
        if (usesInputMethod() && textBox?.matches('textarea')) {
            focusForTyping(textBox);
        }
    }
}

/** Lets the user type into a new text field at once, unless that would bring up the keyboard or interrupt other typing. */
export function focusForTyping(field: HTMLElement | null): void {
    const focused = document.activeElement;
    const isTypingElsewhere = focused && !isTypingAhead() && isWritable(focused);
    if (field && canFocusQuietly(field) && !isTypingElsewhere && !hasLostField()) {
        field.focus({preventScroll: true});
    }
}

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

/** Elements without anything to press: the page, a screen, and the text box of a closing one. */
const UNPRESSABLE = 'body, [data-screen], textarea';

/** Whether a key outside of text fields belongs to the text box. */
function isForTextBox({key, code, ctrlKey, metaKey}: KeyboardEvent, focused: Element, textBox: Element): boolean {
    if (ctrlKey || metaKey) {
        // The keys have other names on keyboards without Latin letters.
        const pastes = key === 'v' || code === 'KeyV';
        const selectsAll = key === 'a' || code === 'KeyA';
        // In a conversation, whose text box is a textarea, Ctrl+A selects the messages for copying.
        return pastes || (selectsAll && textBox.matches('input'));
    }
    const isPress = key === ' ' || key === 'Enter';
    return isPress ? pointed.has(focused) || focused.matches(UNPRESSABLE) : key.length === 1 || key === 'Backspace';
}

/** Moves the focus to the text box if the key belongs there, and presses the key again. */
function passToTextBox(event: KeyboardEvent): void {
    const focused = event.target as Element;
    const isInField = isWritable(focused) && !isTypingAhead() && !focused.closest(COVERED);
    const textBox = isInField ? undefined : findTextBox();
    if (!textBox || textBox === focused || !isForTextBox(event, focused, textBox)) {
        return;
    }
    // Keys on an alert answer it. Keys on a locked app may be the PIN of the device.
    if (hasLostField() || document.querySelector('dialog[open]')) {
        return;
    }
    event.stopPropagation();
    // A screen that was covered becomes reachable only after the next frame.
    textBox.closest('[inert]')?.removeAttribute('inert');
    textBox.focus({preventScroll: true});
    // If nothing handles the key, the browser writes its character into the field that has the focus by now.
    if (!textBox.dispatchEvent(new KeyboardEvent('keydown', event))) {
        event.preventDefault();
    }
}

/** Notices the keys and touches on which the other functions of this file depend. */
export function watchTextBoxes(): void {
    /** What moves the focus now. Undefined for scripts and screen readers. */
    let mover: 'pointer' | 'key' | undefined;
    /** What had the focus last outside of dialogs. The browser returns the focus there after a dialog, and with the window. */
    let lastFocused: Element | undefined;
    const onPointerDown = () => {
        mover = 'pointer';
    };
    const onMouseDown = ({target, detail}: MouseEvent) => {
        const focused = document.activeElement;
        // The element has the focus already. Chromium reports a press of a screen reader with a `detail` of 0.
        if (detail > 0 && focused?.contains(target as Element)) {
            pointed.add(focused);
        }
    };
    const onClick = () => {
        mover = undefined;
    };
    const onKeyDown = (event: KeyboardEvent) => {
        mover = isFocusKey(event) ? 'key' : undefined;
        passToTextBox(event);
    };
    const onFocusIn = ({target}: FocusEvent) => {
        const focused = target as Element;
        if (mover === 'pointer') {
            pointed.add(focused);
        } else if (mover === 'key' || focused !== lastFocused) {
            pointed.delete(focused);
        }
        if (!focused.closest('dialog')) {
            lastFocused = focused;
        }
    };
    const onFocusOut = ({relatedTarget}: FocusEvent) => {
        if (!relatedTarget && document.hasFocus()) {
            lastFocused = undefined;
        }
    };
    // Before the handlers of the elements.
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('mousedown', onMouseDown, true);
    window.addEventListener('click', onClick, true);
    window.addEventListener('keydown', onKeyDown, true);
    window.addEventListener('focusin', onFocusIn, true);
    window.addEventListener('focusout', onFocusOut, true);
}
