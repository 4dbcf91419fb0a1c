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

/**
 * Calls the listener before the user leaves the page, but also after a tap on a link to another app, such as "mailto:". If
 * another website follows, Firefox can lose what the page stores later, even in `localStorage`. Returns a function that
 * removes the listener.
 */
export function onBeforeLeaving(listener: () => void): () => void {
    globalThis.addEventListener?.('beforeunload', listener);
    return () => globalThis.removeEventListener?.('beforeunload', listener);
}
