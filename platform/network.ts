/** Whether the device has a network at all; a server can still be out of reach. */
export const isOnline = (): boolean => globalThis.navigator?.onLine ?? true;

export function onNetworkChange(listener: (online: boolean) => void): () => void {
    const onOnline = () => listener(true);
    const onOffline = () => listener(false);
    globalThis.addEventListener?.('online', onOnline);
    globalThis.addEventListener?.('offline', onOffline);
    return () => {
        globalThis.removeEventListener?.('online', onOnline);
        globalThis.removeEventListener?.('offline', onOffline);
    };
}

/** Waits for a network, but no longer than the given milliseconds. */
export function untilOnline(patience: number): Promise<void> {
    return new Promise(resolve => {
        if (!patience || isOnline()) {
            resolve();
            return;
        }
        const done = () => {
            clearTimeout(timer);
            stop();
            resolve();
        };
        const timer = setTimeout(done, patience);
        const stop = onNetworkChange(done);
    });
}
