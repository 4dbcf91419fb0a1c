/* Small settings in `localStorage`. Signing out deletes them all. */

const PREFIX = 'corvantis:';

/** Returns the stored text, or null. Throws if the browser blocks access to the storage. */
export async function getItem(key: string): Promise<string | null> {
    return localStorage.getItem(PREFIX + key);
}

/** Whether there is an item, without waiting for a promise. False if the browser blocks access to the storage. */
export function hasItem(key: string): boolean {
    try {
        return localStorage.getItem(PREFIX + key) !== null;
    } catch {
        return false;
    }
}

/** Stores a text. Throws if the browser blocks access to the storage, or if that is full. */
export async function setItem(key: string, value: string): Promise<void> {
    localStorage.setItem(PREFIX + key, value);
}

export async function removeItem(key: string): Promise<void> {
    localStorage.removeItem(PREFIX + key);
}

export async function getAllKeys(): Promise<string[]> {
    return Object.keys(localStorage)
        .filter(key => key.startsWith(PREFIX))
        .map(key => key.slice(PREFIX.length));
}

/** Deletes all items that `setItem` has stored. Other entries of `localStorage` stay. */
export async function clear(): Promise<void> {
    for (const key of await getAllKeys()) {
        localStorage.removeItem(PREFIX + key);
    }
}
