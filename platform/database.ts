/** The only object store of the app's databases. */
const ENTRIES = 'entries';

function openDatabase(name: string): Promise<IDBDatabase> {
    const request = indexedDB.open(name, 1);
    return new Promise((resolve, reject) => {
        request.onupgradeneeded = () =>
            request.result.createObjectStore(ENTRIES).createIndex('life', ['key', 'life'], {unique: true});
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
    });
}

/** Resolves when the changes of a transaction are stored. Rejects if it was aborted. */
export function completion(transaction: IDBTransaction): Promise<void> {
    return new Promise((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
    });
}

/**
 * Returns `getEntries`, which begins a transaction, and `write`, which makes a change in a transaction of its own. The
 * database is opened when it is first used. If the browser refuses to open it, or closes it later, `onClosed` is
 * called, and the next access opens it again.
 */
export function createDatabase(name: string, onClosed: () => void) {
    let database: Promise<IDBDatabase> | undefined;
    const reset = () => {
        database = undefined;
        onClosed();
    };
    /** Begins a transaction. */
    async function getEntries(mode: IDBTransactionMode): Promise<IDBObjectStore> {
        if (!database) {
            database = openDatabase(name);
            database.then(opened => opened.addEventListener('close', reset), reset);
        }
        return (await database).transaction(ENTRIES, mode).objectStore(ENTRIES);
    }
    return {
        getEntries,
        /** Makes a change in one transaction. */
        async write(change: (store: IDBObjectStore) => void): Promise<void> {
            const store = await getEntries('readwrite');
            const completed = completion(store.transaction);
            try {
                change(store);
            } catch (error) {
                // Without this, the requests before the error would be executed, such as deleting the old document.
                store.transaction.abort();
                completed.catch(() => {});
                throw error;
            }
            // Without this, the browser drops the write if the page is being closed.
            store.transaction.commit();
            await completed;
        },
    };
}
