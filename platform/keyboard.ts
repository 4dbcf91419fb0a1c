import {isPageZoomed} from './page_zoom';

export const isTextField = (element: Element): boolean => element.matches(':read-write');

/** The code that browsers report for each key that an input method handles. */
const INPUT_METHOD_KEY_CODE = 229;

/**
 * Whether a key belongs to an input method, in which Enter completes a word and Escape discards it. The event's own
 * `isComposing` doesn't tell: it is also true for "Next" and "Done" on Android, whose keyboards compose every word, and
 * false for the last key in Safari.
 */
export const isComposing = ({keyCode}: KeyboardEvent): boolean => keyCode === INPUT_METHOD_KEY_CODE;

/**
 * Whether the key is one of an on-screen keyboard. Browsers report no known `code` for these. Chromium also reports a key
 * without `code` and `key` when it fills in a form.
 */
export const isOnScreenKey = ({code}: {code?: string}): boolean => !code || code === 'Unidentified';

/** Whether focusing the element opens the on-screen keyboard. */
export const bringsUpKeyboard = (element: Element): boolean =>
    matchMedia('(pointer: coarse)').matches && isTextField(element);

/** Whether the user has pressed a key of a physical keyboard since the last touch. */
let usesPhysicalKeyboard = false;

let writesWithInputMethod = false;

/** Whether the last letter was typed with an input method, as for Chinese. */
export const usesInputMethod = (): boolean => writesWithInputMethod;

/** Notices how the user types. */
export function watchKeyboard(): void {
    const onKeyDown = (event: KeyboardEvent) => {
        usesPhysicalKeyboard = !isOnScreenKey(event);
        const isLetter = /^\p{L}$/u.test(event.key) && !event.ctrlKey && !event.metaKey;
        if (isLetter || isComposing(event)) {
            writesWithInputMethod = isComposing(event);
        }
    };
    const onPointerDown = () => {
        usesPhysicalKeyboard = false;
    };
    // Before the handlers of the elements.
    window.addEventListener('keydown', onKeyDown, true);
    window.addEventListener('pointerdown', onPointerDown, true);
}

/** Whether the app may focus the element by itself, because the on-screen keyboard stays closed. */
export const canFocusQuietly = (element: Element): boolean => usesPhysicalKeyboard || !bringsUpKeyboard(element);

/**
 * Closes the on-screen keyboard by moving the focus from the text field to the button that submits its form, if there is
 * one. Does nothing on devices with a mouse, or while the user types on a physical keyboard.
 */
export function dismissKeyboard(): void {
    const focused = globalThis.document?.activeElement as HTMLInputElement | null | undefined;
    if (focused && !canFocusQuietly(focused)) {
        focused.blur();
        focused.form?.querySelector<HTMLElement>('[type=submit]')?.focus({preventScroll: true});
    }
}

/**
 * Removes the caret from each text field that loses the focus. Otherwise the browser computes the caret's position
 * after every change of the page, which is slow once the field is removed.
 */
export function removeUnusedCarets(): void {
    document.addEventListener('focusout', ({target}) => {
        const selection = getSelection();
        // Keeps text that is selected elsewhere. In Firefox, a mouse press starts a selection before it moves the focus.
        if (selection?.isCollapsed && selection.anchorNode?.contains(target as Element)) {
            selection.removeAllRanges();
        }
    });
}

/**
 * Call this when a modal dialog has closed. Chromium can return the focus to a text field without its caret, and then
 * ignores what is typed.
 */
export function restoreCaret(): void {
    const focused = document.activeElement as HTMLElement;
    if (isTextField(focused) && getSelection()?.anchorNode !== focused.parentNode) {
        focused.blur();
        focused.focus({preventScroll: true});
    }
}

/** Whether the key moves the focus. */
export const isFocusKey = ({key}: KeyboardEvent): boolean => key === 'Tab' || key === 'F6';

/**
 * Sets the attribute "data-touched" on the focused element after a mouse or touch, until a key moves the focus. The style
 * sheets then hide its focus ring. An attribute of the page would restyle all elements.
 */
export function hideFocusRingAfterTouch(): void {
    let isTouched = true;
    const mark = (element: Element | null) => element?.toggleAttribute('data-touched', isTouched);
    const setTouched = (value: boolean) => {
        if (value !== isTouched) {
            isTouched = value;
            mark(document.activeElement);
        }
    };
    document.addEventListener('focusin', ({target}) => mark(target as Element));
    document.addEventListener('pointerdown', () => setTouched(true), true);
    document.addEventListener('keydown', event => isFocusKey(event) && setTouched(false), true);
}

/**
 * Keeps an element that fills the page above the on-screen keyboard. In Safari, the keyboard covers the page and moves
 * its upper end out of view; other browsers shrink the page instead. Returns a function that stops this.
 */
export function keepAboveKeyboard(element: HTMLElement): () => void {
    const view = window.visualViewport;
    const listening = new AbortController();
    const {signal} = listening;
    const place = () => {
        const {height = 0, offsetTop = 0} = view ?? {};
        // Zooming in also makes the visible part smaller. The heights can differ by a fraction of a pixel.
        const isCovered = !isPageZoomed() && height < document.documentElement.clientHeight - 1;
        const isShortened = isCovered && height < element.clientHeight - 1;
        element.style.top = isCovered ? `${offsetTop}px` : '';
        element.style.height = isCovered ? `${height}px` : '';
        element.style.setProperty('--inset-bottom', isCovered ? '0px' : '');
        element.style.setProperty('--free-height', isCovered ? `${height}px` : '');
        if (isShortened) {
            // Safari moved the page to show the focused field. The element has followed, so the field is covered again.
            document.activeElement?.scrollIntoView({block: 'nearest'});
        }
    };
    view?.addEventListener('resize', place, {signal});
    view?.addEventListener('scroll', place, {signal});
    return () => listening.abort();
}
