/** The only object store of the app's databases. */
const ENTRIES = 'entries';

/** Raise it to add an object store or an index. ARCHITECTURE.md says how. */
const VERSION = 1;

/** Thrown if the database must be upgraded, but a tab with an old version of the app keeps it open. */
export class DatabaseInUseError extends Error {}

function openDatabase(name: string, version?: number): Promise<IDBDatabase> {
    const request = indexedDB.open(name, version);
    return new Promise((resolve, reject) => {
        request.onupgradeneeded = ({oldVersion}) => {
            if (oldVersion < 1) {
                request.result.createObjectStore(ENTRIES).createIndex('life', ['key', 'life'], {unique: true});
            }
        };
        request.onsuccess = () => resolve(request.result);
        request.onblocked = () => reject(new DatabaseInUseError());
        request.onerror = () => {
            // After a downgrade of the app, the newer database is used as it is.
            const isNewer = request.error?.name === 'VersionError';
            return isNewer ? resolve(openDatabase(name)) : reject(request.error);
        };
    });
}

/** Resolves when the changes of a transaction are stored. Rejects if it was aborted, or if the database was closed. */
export function completion(transaction: IDBTransaction): Promise<void> {
    const settled = new AbortController();
    return new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
        // On a full device, Chromium closes the database. It sends no event to a transaction that begins meanwhile.
        const onClose = () => reject(new Error('The browser has closed the database.'));
        transaction.db.addEventListener('close', onClose, {signal: settled.signal});
    }).finally(() => settled.abort());
}

/**
 * Returns functions that use a database, which is opened when it is first used. If the browser refuses to open it, or
 * closes it later, `onClosed` is called, and the next access opens it again. The same happens when a newer version of the
 * app in another tab upgrades the database. Then `onUpgrade` is called, too.
 */
export function createDatabase(name: string, {onClosed, onUpgrade}: {onClosed: () => void; onUpgrade: () => void}) {
    let database: Promise<IDBDatabase> | undefined;
    const reset = () => {
        database = undefined;
        onClosed();
    };
    /** Begins a transaction, and returns its object store. */
    async function beginTransaction(mode: IDBTransactionMode): Promise<IDBObjectStore> {
        if (!database) {
            database = openDatabase(name, VERSION);
            database.then(opened => {
                opened.addEventListener('close', reset);
                opened.addEventListener('versionchange', () => {
                    // The upgrade waits until all tabs have closed the database.
                    opened.close();
                    reset();
                    onUpgrade();
                });
            }, reset);
        }
        return (await database).transaction(ENTRIES, mode).objectStore(ENTRIES);
    }
    return {
        beginTransaction,
        /** Makes a change in one transaction. */
        async write(change: (store: IDBObjectStore) => void): Promise<void> {
            const store = await beginTransaction('readwrite');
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
