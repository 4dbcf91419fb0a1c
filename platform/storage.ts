/** Texts under keys, kept on the device. Tabs of one browser share an instance. */
export interface KeyValueStorage {
    /** Fails when the device gives the app no access. Everything else opens the storage by itself. */
    open: () => Promise<void>;
    getString: (key: string) => Promise<string | undefined>;
    setString: (key: string, text: string) => Promise<void>;
    /** Final: a tab that still holds what was removed cannot write it back, and starts anew. */
    remove: (key: string) => Promise<void>;
}

/** Removing a text ends the key's life and begins the next. */
interface Entry {
    key: string;
    life: number;
    text?: string;
}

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

function completion(transaction: IDBTransaction): Promise<void> {
    return new Promise((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
    });
}

function databaseStorage(name: string, restart: () => void): KeyValueStorage {
    const lives = new Map<string, number>();
    const lifeOf = (key: string) => lives.get(key) ?? 0;
    const otherTabs = new BroadcastChannel(name);
    otherTabs.onmessage = ({data}: MessageEvent<Entry>) => {
        if (lives.get(data.key) === data.life) {
            restart();
        }
    };

    let database: Promise<IDBDatabase> | undefined;
    const forget = () => {
        database = undefined;
    };
    async function entries(mode: IDBTransactionMode): Promise<IDBObjectStore> {
        if (!database) {
            database = openDatabase(name);
            // A browser can refuse to open it, or close it at any time; the next call tries again.
            database.then(opened => opened.addEventListener('close', forget), forget);
        }
        return (await database).transaction(ENTRIES, mode).objectStore(ENTRIES);
    }

    async function write(change: (store: IDBObjectStore) => void): Promise<void> {
        const store = await entries('readwrite');
        const completed = completion(store.transaction);
        change(store);
        // The last write of a page that is being closed is kept only if nothing has to come back to the page.
        store.transaction.commit();
        try {
            await completed;
        } catch (error) {
            if (error instanceof DOMException && error.name === 'ConstraintError') {
                restart();
            }
            throw error;
        }
    }

    return {
        async open() {
            await entries('readonly');
        },
        async getString(key) {
            const request: IDBRequest<Entry | undefined> = (await entries('readonly')).get(key);
            await completion(request.transaction as IDBTransaction);
            lives.set(key, request.result?.life ?? 0);
            return request.result?.text;
        },
        setString: (key, text) => write(store => store.put({key, life: lifeOf(key), text}, key)),
        async remove(key) {
            const life = lifeOf(key);
            lives.set(key, life + 1);
            await write(store => {
                store.put({key, life: life + 1}, key);
                // The index takes each life once: this entry shuts out whoever still writes in the old one.
                store.add({key, life}, [key, life]);
            });
            otherTabs.postMessage({key, life});
        },
    };
}

const memories = new Map<string, Map<string, string>>();

/** Where there is no database, texts last as long as the program. */
function memoryStorage(name: string): KeyValueStorage {
    const texts = memories.get(name) ?? new Map<string, string>();
    memories.set(name, texts);
    return {
        open: async () => {},
        getString: async key => texts.get(key),
        setString: async (key, text) => {
            texts.set(key, text);
        },
        remove: async key => {
            texts.delete(key);
        },
    };
}

export const openStorage = (instanceId: string, restart = () => location.reload()): KeyValueStorage =>
    globalThis.indexedDB ? databaseStorage(`corvantis-${instanceId}`, restart) : memoryStorage(instanceId);
