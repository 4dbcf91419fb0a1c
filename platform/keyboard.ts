/** Puts the on-screen keyboard away. */
export function dismissKeyboard(): void {
    const focused = globalThis.document?.activeElement;
    if (focused && 'blur' in focused) {
        (focused as HTMLElement).blur();
    }
}
