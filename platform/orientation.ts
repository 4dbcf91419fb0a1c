let isLocked = false;

/** Keeps the app upright, where the browser lets a page say so. */
export function lockPortrait(): void {
    isLocked = true;
    globalThis.screen?.orientation?.lock?.('portrait').catch(() => undefined);
}

/** Suspends `lockPortrait`. Returns a function that restores it. */
export function allowRotation(): () => void {
    if (!isLocked) {
        return () => undefined;
    }
    globalThis.screen?.orientation?.unlock?.();
    return lockPortrait;
}

/** Tells when the device was turned; a keyboard that opens changes the window's size too. Returns the way to stop. */
export function onRotation(listener: () => void): () => void {
    const orientation = globalThis.screen?.orientation;
    orientation?.addEventListener('change', listener);
    return () => orientation?.removeEventListener('change', listener);
}
