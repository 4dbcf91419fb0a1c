/**
 * Handles the next press of the phone's Back button, or of Escape. Returns a function that gives it back to the browser.
 */
export function onBack(listener: () => void): () => void {
    if (!('CloseWatcher' in globalThis)) {
        return () => undefined;
    }
    const watcher = new CloseWatcher();
    watcher.onclose = listener;
    return () => watcher.destroy();
}
