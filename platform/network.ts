/** Whether the device is connected to a network. The server may still be unreachable. */
export const isOnline = (): boolean => globalThis.navigator?.onLine ?? true;

/** Calls the listener when the device goes online or offline. Returns a function that removes it. */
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

/** Waits until the device is online, or the time has passed. */
export function waitUntilOnline(maxWaitMs: number): Promise<void> {
    return new Promise(resolve => {
        if (!maxWaitMs || isOnline()) {
            resolve();
            return;
        }
        const done = () => {
            clearTimeout(timer);
            stop();
            resolve();
        };
        const timer = setTimeout(done, maxWaitMs);
        const stop = onNetworkChange(done);
    });
}
