/** On a touch screen a text field in focus brings up the keyboard; a real one is there all the time. */
export const bringsUpKeyboard = (element: Element): boolean =>
    matchMedia('(pointer: coarse)').matches && element.matches('input, textarea, [contenteditable]');

/** Puts the on-screen keyboard away. Whoever types on a real one stays where they are. */
export function dismissKeyboard(): void {
    const focused = globalThis.document?.activeElement as HTMLElement | null | undefined;
    if (focused && bringsUpKeyboard(focused)) {
        focused.blur();
    }
}
