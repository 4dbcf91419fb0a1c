/** Handles the next press of the phone's Back, or of Escape, in place of the browser. Returns a function that stops this. */
export function onBack(listener: () => void): () => void {
    if (!('CloseWatcher' in globalThis)) {
        return () => undefined;
    }
    const watcher = new CloseWatcher();
    watcher.onclose = listener;
    return () => watcher.destroy();
}
