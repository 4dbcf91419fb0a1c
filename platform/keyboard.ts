const isTextField = (element: Element): boolean => element.matches('input, textarea, [contenteditable]');

/** On a touch screen a text field in focus brings up the keyboard; a real one is there all the time. */
export const bringsUpKeyboard = (element: Element): boolean =>
    matchMedia('(pointer: coarse)').matches && isTextField(element);

/** Lets the user type into a new text field at once, unless that would bring up the keyboard or interrupt other typing. */
export function focusForTyping(field: HTMLElement | null): void {
    const focused = document.activeElement;
    if (field && !bringsUpKeyboard(field) && !(focused && isTextField(focused))) {
        field.focus({preventScroll: true});
    }
}

/** Puts the on-screen keyboard away. Whoever types on a real one stays where they are. */
export function dismissKeyboard(): void {
    const focused = globalThis.document?.activeElement as HTMLElement | null | undefined;
    if (focused && bringsUpKeyboard(focused)) {
        focused.blur();
    }
}

/**
 * Drops the caret of each text field that loses the focus. After every change of the page the browser would work out its
 * place anew, and look through much of the page for it once the field is gone.
 */
export function dropCaretsLeftBehind(): void {
    document.addEventListener('focusout', ({target}) => {
        const selection = getSelection();
        // Words that were selected elsewhere are not its caret.
        if (selection?.isCollapsed && isTextField(target as Element)) {
            selection.removeAllRanges();
        }
    });
}
