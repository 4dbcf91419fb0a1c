/** Texts kept on the device, by name. */
export type Texts = Map<string, string>;

/** Removing a document ends the key's life and begins the next. */
export interface Life {
    key: string;
    life: number;
}

/** Each time that a document is written, it becomes another version, with a name that no other has. */
export interface Version extends Life {
    version: string;
}

/** Some texts, to take the place of others in a document, and to make another version of it. */
export interface Change extends Version {
    /** The versions that it may follow. */
    after: string[];
    texts: Texts;
    dropped: string[];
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

export function completion(transaction: IDBTransaction): Promise<void> {
    return new Promise((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
    });
}

/** The way to a database, which is opened when something is first asked of it. `onLoss`: what was in it may be gone. */
export function connect(name: string, onLoss = () => {}) {
    let database: Promise<IDBDatabase> | undefined;
    const forget = () => {
        database = undefined;
        onLoss();
    };
    async function entries(mode: IDBTransactionMode): Promise<IDBObjectStore> {
        if (!database) {
            database = openDatabase(name);
            // A browser can refuse to open it, or close it at any time; the next call tries again.
            database.then(opened => opened.addEventListener('close', forget), forget);
        }
        return (await database).transaction(ENTRIES, mode).objectStore(ENTRIES);
    }

    /** All of what the function asks for is done, or nothing. */
    async function write(ask: (store: IDBObjectStore) => void): Promise<void> {
        const store = await entries('readwrite');
        const completed = completion(store.transaction);
        try {
            ask(store);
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
    return {entries, write};
}

const textKey = (key: string, name: string) => [key, 'text', name];
const versionKey = (key: string, version: string) => [key, 'version', version];

/** The index takes a key's life once: whoever has not removed the last version, or writes in a life that has ended, fails. */
export function addVersion(store: IDBObjectStore, {key, life, version}: Version): void {
    store.add({key, life}, versionKey(key, version));
}

export const putAll = (store: IDBObjectStore, key: string, texts: Texts) =>
    texts.forEach((text, name) => {
        store.put(text, textKey(key, name));
    });

/** Asked for twice, it is done once: the second time it fails. */
export function change(store: IDBObjectStore, {after, texts, dropped, ...version}: Change): void {
    const {key} = version;
    for (const name of after) {
        store.delete(versionKey(key, name));
    }
    addVersion(store, version);
    for (const name of dropped) {
        store.delete(textKey(key, name));
    }
    putAll(store, key, texts);
}

/** Does what one change after another does, in one go. */
export const combine = (earlier: Change, later: Change): Change => ({
    ...later,
    after: [...earlier.after, ...later.after],
    texts: new Map([...[...earlier.texts].filter(([name]) => !later.dropped.includes(name)), ...later.texts]),
    dropped: [...earlier.dropped, ...later.dropped],
});
