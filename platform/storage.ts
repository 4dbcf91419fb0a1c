import {completion, createDatabase} from './database';
import {
    deleteDocument,
    getLastPart,
    getRange,
    isConflict,
    type Life,
    removalKey,
    type TextChanges,
    type Texts,
    versionKey,
    type WholeDocument,
    writeTexts,
} from './document_entries';
import {createMergeWriter} from './merge_writer';
import {findBackups, type Merge, removeBackup} from './write_backup';

export type {TextChanges, Texts};

type MergeListener = (key: string, changes: TextChanges, replaced?: TextChanges) => void;

/** Stores documents on the device, for all tabs. Each consists of several texts, which can be changed separately. */
export interface DocumentStorage {
    /**
     * Finishes writes that a closed page has left. Throws if the browser blocks access to the storage. The other
     * methods work without this call.
     */
    open: () => Promise<void>;
    /** Resolves to an empty map without a document. One of an earlier version of the app is a single text named "". */
    read: (key: string) => Promise<Texts>;
    /** Replaces all texts of the document. */
    replace: (key: string, texts: Texts) => Promise<void>;
    /**
     * Writes and deletes some texts in one transaction. Throws if another tab has changed the document, because the
     * texts of both tabs may not fit together. The document must be read or replaced first.
     */
    change: (key: string, changes: TextChanges) => Promise<void>;
    /**
     * Writes and deletes some texts, even if another tab has changed the document. For texts that are independent.
     * Throws if the write fails, which the next `merge` or start of the app then repeats. Other tabs also get the
     * `replaced` texts, which show them whether both have changed the same text.
     */
    merge: (key: string, changes: TextChanges, replaced?: TextChanges) => Promise<void>;
    /** Sets the callback for what other tabs merge into the documents that this tab has read. */
    onMerge: (listener: MergeListener) => void;
    /** Sets the callback for when another tab, with a newer version of the app, upgrades the database. */
    onUpgrade: (listener: () => void) => void;
    /** Removes the document for good. Other tabs that have read it can't write it again, and restart. */
    remove: (key: string) => Promise<void>;
}

function applyChanges(texts: Texts, changes: TextChanges): Texts {
    const changed = new Map(texts);
    for (const [name, text] of changes) {
        if (text === undefined) {
            changed.delete(name);
        } else {
            changed.set(name, text);
        }
    }
    return changed;
}

/** The message to other tabs about a merge. Tabs with an earlier version of the app send it without `replaced`. */
interface MergeMessage extends Merge {
    replaced?: TextChanges;
}

function databaseStorage(name: string, restart: () => void): DocumentStorage {
    /** By document, how often it had been removed when this tab read it: see `Life`. */
    const lives = new Map<string, number>();
    const lifeOf = (key: string) => lives.get(key) ?? 0;
    /** The versions of the documents that this tab has read or written last. */
    const versions = new Map<string, string>();
    let onUpgrade = () => {};
    // If the browser closes the database, it may have deleted the documents. A change would store only a part of one.
    const database = createDatabase(name, {onClosed: () => versions.clear(), onUpgrade: () => onUpgrade()});
    const merges = createMergeWriter(name, database);
    let onMerge: MergeListener = () => {};
    /** Merges of other tabs that arrive while a document is being read, by key. The result may lack them. */
    const mergesDuringRead = new Map<string, Merge[]>();

    /** Called when another tab has removed the document. */
    function restartWithout(key: string): void {
        merges.forget(key);
        restart();
    }
    const otherTabs = new BroadcastChannel(name);
    otherTabs.onmessage = ({data}: MessageEvent<MergeMessage | Life>) => {
        const {key, life} = data;
        if ('changes' in data && mergesDuringRead.has(key)) {
            mergesDuringRead.get(key)?.push(data);
        } else if (lives.get(key) === life) {
            if ('changes' in data) {
                onMerge(key, data.changes, data.replaced);
            } else {
                restartWithout(key);
            }
        }
    };

    /** Writes, and restarts the app if another tab has removed the document. */
    async function writeOrRestart(key: string, change: (store: IDBObjectStore) => void): Promise<void> {
        try {
            await database.write(change);
        } catch (error) {
            if (isConflict(error)) {
                restartWithout(key);
            }
            throw error;
        }
    }

    /**
     * Adds a new version. The index allows one entry for each life of a document. So this fails if the last version was
     * not deleted before, or if another tab has removed the document.
     */
    function beginVersion(store: IDBObjectStore, key: string): void {
        const version = `${Date.now()} ${Math.random()}`;
        store.add({key, life: lifeOf(key)}, versionKey(key, version));
        versions.set(key, version);
    }

    return {
        async open() {
            await database.beginTransaction('readonly');
            await merges.finishBackups();
        },
        async read(key) {
            const received: Merge[] = [];
            mergesDuringRead.set(key, received);
            const store = await database.beginTransaction('readonly');
            const whole: IDBRequest<WholeDocument | undefined> = store.get(key);
            const version = store.getAllKeys(getRange(key, 'version'));
            const life: IDBRequest<Life[]> = store.getAll(getRange(key, 'version'));
            const names = store.getAllKeys(getRange(key, 'text'));
            const texts: IDBRequest<string[]> = store.getAll(getRange(key, 'text'));
            await completion(store.transaction).finally(() => mergesDuringRead.delete(key));
            lives.set(key, (life.result[0] ?? whole.result)?.life ?? 0);
            versions.set(key, getLastPart(version.result[0]));
            const {text} = whole.result ?? {};
            if (text !== undefined) {
                return new Map([['', text]]);
            }
            const stored = new Map(texts.result.map((text, index) => [getLastPart(names.result[index]), text]));
            // There are backups if the database still refuses them.
            return [...findBackups(name), ...received]
                .filter(merge => merge.key === key && merge.life === lifeOf(key))
                .reduce((texts, {changes}) => applyChanges(texts, changes), stored);
        },
        replace: (key, texts) =>
            writeOrRestart(key, store => {
                deleteDocument(store, key);
                beginVersion(store, key);
                writeTexts(store, key, texts);
            }),
        change: (key, changes) =>
            database.write(store => {
                const last = versions.get(key);
                if (last === undefined) {
                    throw new Error('It is not known what would be changed.');
                }
                store.delete(versionKey(key, last));
                beginVersion(store, key);
                writeTexts(store, key, changes);
            }),
        async merge(key, changes, replaced) {
            const merge: Merge = {key, life: lifeOf(key), changes};
            otherTabs.postMessage({...merge, replaced});
            try {
                await merges.write(merge);
            } catch (error) {
                if (!isConflict(error)) {
                    throw error;
                }
                restartWithout(key);
            }
        },
        onMerge(listener) {
            onMerge = listener;
        },
        onUpgrade(listener) {
            onUpgrade = listener;
        },
        async remove(key) {
            const life = lifeOf(key);
            lives.set(key, life + 1);
            merges.forget(key);
            for (const merge of findBackups(name).filter(backup => backup.key === key)) {
                removeBackup(name, merge);
            }
            await writeOrRestart(key, store => {
                deleteDocument(store, key);
                // Makes `beginVersion` fail in tabs with the old number.
                store.add({key, life}, removalKey({key, life}));
                beginVersion(store, key);
            });
            otherTabs.postMessage({key, life});
        },
    };
}

const memories = new Map<string, Map<string, Texts>>();

/** Stores documents in memory, for tests without IndexedDB. */
function memoryStorage(name: string): DocumentStorage {
    const documents = memories.get(name) ?? new Map<string, Texts>();
    memories.set(name, documents);
    const change = async (key: string, changes: TextChanges) => {
        documents.set(key, applyChanges(documents.get(key) ?? new Map(), changes));
    };
    return {
        open: async () => {},
        read: async key => new Map(documents.get(key)),
        replace: async (key, texts) => {
            documents.set(key, new Map(texts));
        },
        change,
        merge: change,
        onMerge: () => {},
        onUpgrade: () => {},
        remove: async key => {
            documents.delete(key);
        },
    };
}

/**
 * Returns the storage with that id, which is created when it is first used. `restart` is called after another tab has
 * removed a document that this one uses.
 */
export const openStorage = (instanceId: string, restart = () => location.reload()): DocumentStorage =>
    globalThis.indexedDB ? databaseStorage(`corvantis-${instanceId}`, restart) : memoryStorage(instanceId);
