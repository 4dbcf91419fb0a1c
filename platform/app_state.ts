export type AppStateStatus = 'active' | 'background';

/** Returns "background" while the page is hidden. */
export const currentAppState = (): AppStateStatus =>
    globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active';

/**
 * Calls the listener when the page is shown, hidden or closed. Closing can report "background" twice. Returns a function
 * that removes the listener. With `first`, it runs before the others, one of which saves the store. So its own changes
 * of the store are saved too.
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
