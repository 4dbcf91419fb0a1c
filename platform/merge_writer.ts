import {onAppStateChange} from './app_state';
import type {createDatabase} from './database';
import {isConflict, removalKey, writeTexts} from './document_entries';
import {backUp, findBackups, type Merge, removeBackup} from './write_backup';

function writeMerge(store: IDBObjectStore, merge: Merge): void {
    // Fails if the document was removed since, because `remove` has added this entry.
    store.add('', removalKey(merge));
    store.delete(removalKey(merge));
    writeTexts(store, merge.key, merge.changes);
}

/** Writes merges. Those that are not in the database yet are backed up when the page may be closed. */
export function createMergeWriter(name: string, {write}: ReturnType<typeof createDatabase>) {
    /** By the key of the document. */
    const unfinished = new Map<string, Merge>();
    onAppStateChange(state => {
        if (state === 'background') {
            unfinished.forEach(merge => {
                backUp(name, merge);
            });
        }
    });

    /** Writes the backup that a closed page has left, unless the document was removed since. */
    async function finishWrite(merge: Merge): Promise<void> {
        try {
            await write(store => writeMerge(store, merge));
        } catch (error) {
            if (!isConflict(error)) {
                return;
            }
        }
        removeBackup(name, merge);
    }

    /** The writes that wait for the running one, by the key of the document. */
    const waiting = new Map<string, Promise<void>>();
    let last = Promise.resolve();

    async function writeUnfinished(key: string): Promise<void> {
        waiting.delete(key);
        const merge = unfinished.get(key);
        if (!merge) {
            return;
        }
        const attempt = () => write(store => writeMerge(store, merge));
        try {
            // The browser may have closed the database. The second attempt opens it again.
            await attempt().catch(attempt);
        } catch (error) {
            if (!isConflict(error)) {
                backUp(name, merge);
            }
            throw error;
        }
        if (unfinished.get(key) === merge) {
            removeBackup(name, merge);
            unfinished.delete(key);
        }
    }

    return {
        finishBackups: () => Promise.all(findBackups(name).map(finishWrite)),
        forget(key: string) {
            unfinished.delete(key);
        },
        /**
         * Writes the changes, and earlier ones that could not be written. Changes that arrive during a write follow
         * together in the next one: with a write for each, a slow device would fall behind by minutes.
         */
        write({key, life, changes}: Merge): Promise<void> {
            const earlier = unfinished.get(key)?.changes ?? [];
            unfinished.set(key, {key, life, changes: new Map([...earlier, ...changes])});
            const result = waiting.get(key) ?? last.then(() => writeUnfinished(key));
            waiting.set(key, result);
            last = result.catch(() => undefined);
            return result;
        },
    };
}
