export type AppStateStatus = 'active' | 'background';

/** A page that nobody can see is in the background. */
export const currentAppState = (): AppStateStatus =>
    globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active';

/** Also tells of a page that is about to go for good. Returns the way to stop listening. */
export function onAppStateChange(listener: (state: AppStateStatus) => void): () => void {
    if (!globalThis.document) {
        return () => undefined;
    }
    const onVisibility = () => listener(currentAppState());
    const onLeave = () => listener('background');
    document.addEventListener('visibilitychange', onVisibility);
    window.addEventListener('pagehide', onLeave);
    return () => {
        document.removeEventListener('visibilitychange', onVisibility);
        window.removeEventListener('pagehide', onLeave);
    };
}
