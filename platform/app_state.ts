export type AppStateStatus = 'active' | 'background';

/** A page that nobody can see is in the background. */
export const currentAppState = (): AppStateStatus =>
    globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active';

/**
 * Also tells of a page that is about to go for good. Returns the way to stop listening. Whoever still has something to
 * store is told `first`, before the store is written for the last time.
 */
export function onAppStateChange(listener: (state: AppStateStatus) => void, {first = false} = {}): () => void {
    if (!globalThis.document) {
        return () => undefined;
    }
    const onVisibility = () => listener(currentAppState());
    const onLeave = () => listener('background');
    document.addEventListener('visibilitychange', onVisibility, first);
    window.addEventListener('pagehide', onLeave, first);
    return () => {
        document.removeEventListener('visibilitychange', onVisibility, first);
        window.removeEventListener('pagehide', onLeave, first);
    };
}
