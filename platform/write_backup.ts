import type {Life, TextChanges} from './document_entries';

/*
 * Browsers can drop database writes that a page starts while it is being closed, and Safari always does. Such writes
 * are backed up in `localStorage`, which is synchronous. The next page finishes them.
 */

/** Changes of a document's texts. Those from before its last removal are ignored. */
export interface Merge extends Life {
    changes: TextChanges;
}

const PREFIX = 'unfinished ';

/** Each text has its own entry, so that a later change replaces it. */
const getStorageKey = (database: string, {key, life}: Merge, name: string) =>
    PREFIX + JSON.stringify([database, key, life, name]);

/** Ignores errors of the browser, which may block `localStorage` or have no space for it. */
function attempt<T>(access: () => T): T | undefined {
    try {
        return access();
    } catch {
        return undefined;
    }
}

/** Stores the changes until `removeBackup`. Errors are ignored, since `localStorage` may be full or blocked. */
export const backUp = (database: string, merge: Merge): void =>
    attempt(() => {
        for (const [name, text = ''] of merge.changes) {
            localStorage.setItem(getStorageKey(database, merge, name), text);
        }
    });

export const removeBackup = (database: string, merge: Merge): void =>
    attempt(() => {
        for (const name of merge.changes.keys()) {
            localStorage.removeItem(getStorageKey(database, merge, name));
        }
    });

/** Returns the backups of a database, one for each text. */
export const findBackups = (database: string): Merge[] =>
    attempt(() =>
        Object.keys(localStorage)
            .filter(storageKey => storageKey.startsWith(PREFIX))
            .flatMap(storageKey => {
                const [owner, key, life, name] = JSON.parse(storageKey.slice(PREFIX.length));
                const changes: TextChanges = new Map([[name, localStorage.getItem(storageKey) || undefined]]);
                return owner === database ? [{key, life, changes}] : [];
            }),
    ) ?? [];
