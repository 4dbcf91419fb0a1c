/** Texts kept on the device, by name. */
export type Texts = Map<string, string>;

/** Documents under keys, each in several texts, kept on the device. Tabs of one browser share an instance. */
export interface DocumentStorage {
    /** Fails when the device gives the app no access. Everything else opens the storage by itself. */
    open: () => Promise<void>;
    read: (key: string) => Promise<Texts>;
    /** Puts these texts in place of the document. */
    replace: (key: string, texts: Texts) => Promise<void>;
    /** Changes some texts, all of them or none. Fails once another tab has written, whose texts may not fit these. */
    change: (key: string, texts: Texts, dropped: string[]) => Promise<void>;
    /** Final: a tab that still holds what was removed cannot write it back, and starts anew. */
    remove: (key: string) => Promise<void>;
}

/** Removing a document ends the key's life and begins the next. */
interface Life {
    key: string;
    life: number;
}

/** Earlier versions of the app kept a document in one text. */
interface WholeDocument extends Life {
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

const isConflict = (error: unknown) => error instanceof DOMException && error.name === 'ConstraintError';

const textKey = (key: string, name: string) => [key, 'text', name];
const versionKey = (key: string, version: string) => [key, 'version', version];
const lastOf = (entryKey?: IDBValidKey) => String([entryKey].flat(2).at(-1));
/** All entries of one kind. Lists come after every text in the order of keys. */
const allOf = (key: string, kind: 'text' | 'version') => IDBKeyRange.bound([key, kind], [key, kind, []]);

function databaseStorage(name: string, restart: () => void): DocumentStorage {
    const lives = new Map<string, number>();
    const lifeOf = (key: string) => lives.get(key) ?? 0;
    /** The last versions that this tab knows. */
    const versions = new Map<string, string>();
    const otherTabs = new BroadcastChannel(name);
    otherTabs.onmessage = ({data}: MessageEvent<Life>) => {
        if (lives.get(data.key) === data.life) {
            restart();
        }
    };

    let database: Promise<IDBDatabase> | undefined;
    const forget = () => {
        database = undefined;
        // What was in it may be gone, and a change of it would stand there alone.
        versions.clear();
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
        try {
            change(store);
        } catch (error) {
            // What was asked for before would be done: a document would be cleared, and nothing put in its place.
            store.transaction.abort();
            completed.catch(() => {});
            throw error;
        }
        // The last write of a page that is being closed is kept only if nothing has to come back to the page.
        store.transaction.commit();
        await completed;
    }

    /** For what nothing but the end of the key's life can stop. */
    async function insist(change: (store: IDBObjectStore) => void): Promise<void> {
        try {
            await write(change);
        } catch (error) {
            if (isConflict(error)) {
                restart();
            }
            throw error;
        }
    }

    /** The index takes a key's life once: whoever does not know the last version, or that the life has ended, fails. */
    function beginVersion(store: IDBObjectStore, key: string): void {
        const version = `${Date.now()} ${Math.random()}`;
        store.add({key, life: lifeOf(key)}, versionKey(key, version));
        versions.set(key, version);
    }

    function clear(store: IDBObjectStore, key: string): void {
        store.delete(key);
        store.delete(allOf(key, 'version'));
        store.delete(allOf(key, 'text'));
    }

    const putAll = (store: IDBObjectStore, key: string, texts: Texts) =>
        texts.forEach((text, part) => {
            store.put(text, textKey(key, part));
        });

    return {
        async open() {
            await entries('readonly');
        },
        async read(key) {
            const store = await entries('readonly');
            const whole: IDBRequest<WholeDocument | undefined> = store.get(key);
            const version = store.getAllKeys(allOf(key, 'version'));
            const life: IDBRequest<Life[]> = store.getAll(allOf(key, 'version'));
            const names = store.getAllKeys(allOf(key, 'text'));
            const texts: IDBRequest<string[]> = store.getAll(allOf(key, 'text'));
            await completion(store.transaction);
            lives.set(key, (life.result[0] ?? whole.result)?.life ?? 0);
            versions.set(key, lastOf(version.result[0]));
            const {text} = whole.result ?? {};
            return text === undefined
                ? new Map(texts.result.map((part, index) => [lastOf(names.result[index]), part]))
                : new Map([['', text]]);
        },
        replace: (key, texts) =>
            insist(store => {
                clear(store, key);
                beginVersion(store, key);
                putAll(store, key, texts);
            }),
        change: (key, texts, dropped) =>
            write(store => {
                const last = versions.get(key);
                if (last === undefined) {
                    throw new Error('It is not known what would be changed.');
                }
                store.delete(versionKey(key, last));
                beginVersion(store, key);
                for (const part of dropped) {
                    store.delete(textKey(key, part));
                }
                putAll(store, key, texts);
            }),
        async remove(key) {
            const life = lifeOf(key);
            lives.set(key, life + 1);
            await insist(store => {
                clear(store, key);
                // Stays for good, to shut out whoever still writes in the old life.
                store.add({key, life}, [key, life]);
                beginVersion(store, key);
            });
            otherTabs.postMessage({key, life});
        },
    };
}

const memories = new Map<string, Map<string, Texts>>();

/** Where there is no database, texts last as long as the program. */
function memoryStorage(name: string): DocumentStorage {
    const documents = memories.get(name) ?? new Map<string, Texts>();
    memories.set(name, documents);
    return {
        open: async () => {},
        read: async key => new Map(documents.get(key)),
        replace: async (key, texts) => {
            documents.set(key, new Map(texts));
        },
        change: async (key, texts, dropped) => {
            const kept = [...(documents.get(key) ?? [])].filter(([part]) => !dropped.includes(part));
            documents.set(key, new Map([...kept, ...texts]));
        },
        remove: async key => {
            documents.delete(key);
        },
    };
}

export const openStorage = (instanceId: string, restart = () => location.reload()): DocumentStorage =>
    globalThis.indexedDB ? databaseStorage(`corvantis-${instanceId}`, restart) : memoryStorage(instanceId);
