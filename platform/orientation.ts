/** Keeps the app upright, where the browser lets a page say so. */
export function lockPortrait(): void {
    globalThis.screen?.orientation?.lock?.('portrait').catch(() => undefined);
}

/** Tells when the device was turned; a keyboard that opens changes the window's size too. Returns the way to stop. */
export function onRotation(listener: () => void): () => void {
    const orientation = globalThis.screen?.orientation;
    orientation?.addEventListener('change', listener);
    return () => orientation?.removeEventListener('change', listener);
}
