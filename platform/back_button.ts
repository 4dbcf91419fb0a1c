/**
 * Calls the listener at the next press of the phone's Back button or of Escape, in place of the browser's own action.
 * Returns a function that removes it. Browsers without `CloseWatcher` never call it.
 */
export function onBack(listener: () => void): () => void {
    if (!('CloseWatcher' in globalThis)) {
        return () => undefined;
    }
    const watcher = new CloseWatcher();
    watcher.onclose = listener;
    return () => watcher.destroy();
}
