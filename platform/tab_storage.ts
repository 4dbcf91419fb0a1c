/* Texts in `sessionStorage`: each tab has its own, and they outlive a reload of the page. */

const PREFIX = 'corvantis:';

/** Returns the stored text, or "" if there is none or the browser blocks access to the storage. */
export function readTabText(key: string): string {
    try {
        return sessionStorage.getItem(PREFIX + key) ?? '';
    } catch {
        return '';
    }
}

/** Stores a text. Does nothing if the browser blocks access to the storage. */
export function writeTabText(key: string, text: string): void {
    try {
        sessionStorage.setItem(PREFIX + key, text);
    } catch {
        // The tab then starts like a new one.
    }
}
