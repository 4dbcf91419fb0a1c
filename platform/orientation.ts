let isLocked = false;

/** Locks the app to portrait orientation, if the browser supports it. */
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

/** Calls the listener when the device is rotated. Returns a function that removes it. */
export function onRotation(listener: () => void): () => void {
    const orientation = globalThis.screen?.orientation;
    orientation?.addEventListener('change', listener);
    return () => orientation?.removeEventListener('change', listener);
}
