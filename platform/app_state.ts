export type AppStateStatus = 'active' | 'background';

/** Whether the app is locked, or hidden from the system's list of open apps. */
let isCovered = false;
const COVER_EVENT = 'appcoverchange';

/** Returns "background" while the page is hidden. */
export const currentPageState = (): AppStateStatus =>
    globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active';

/** Returns "background" while the user can't see the app: the page is hidden, or `screen_cover.ts` covers it. */
export const currentAppState = (): AppStateStatus => (isCovered ? 'background' : currentPageState());

/** Call this when the screens are covered, or no longer are. */
export function setCovered(covered: boolean): void {
    isCovered = covered;
    document.dispatchEvent(new Event(COVER_EVENT));
}

/**
 * Calls the listener when the page is shown, hidden or closed. Closing can report "background" twice. Returns a function
 * that removes the listener. With `first`, it runs before the others, one of which saves the store. So its own changes
 * of the store are saved too.
 */
export function onPageStateChange(listener: (state: AppStateStatus) => void, {first = false} = {}): () => void {
    if (!globalThis.document) {
        return () => undefined;
    }
    const onVisibility = () => listener(currentPageState());
    const onLeave = () => listener('background');
    document.addEventListener('visibilitychange', onVisibility, first);
    window.addEventListener('pagehide', onLeave, first);
    return () => {
        document.removeEventListener('visibilitychange', onVisibility, first);
        window.removeEventListener('pagehide', onLeave, first);
    };
}

/** Resolves as soon as the page is visible. */
export const waitUntilShown = (): Promise<void> =>
    new Promise(resolve => {
        if (currentPageState() === 'active') {
            resolve();
            return;
        }
        const stop = onPageStateChange(state => {
            if (state === 'active') {
                stop();
                resolve();
            }
        });
    });

/** Like `onPageStateChange`, but also calls the listener when the screens are covered, or no longer are. */
export function onAppStateChange(listener: (state: AppStateStatus) => void, options?: {first?: boolean}): () => void {
    const onChange = () => listener(currentAppState());
    const stopWatchingPage = onPageStateChange(
        state => listener(state === 'active' ? currentAppState() : state),
        options,
    );
    globalThis.document?.addEventListener(COVER_EVENT, onChange);
    return () => {
        stopWatchingPage();
        globalThis.document?.removeEventListener(COVER_EVENT, onChange);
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
