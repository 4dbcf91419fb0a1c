import {addVersion, change, completion, connect, type Life, putAll, type Texts, type Version} from './storage_entries';
import {createWriter} from './storage_writer';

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

/** Earlier versions of the app kept a document in one text. */
interface WholeDocument extends Life {
    text?: string;
}

const isConflict = (error: unknown) => error instanceof DOMException && error.name === 'ConstraintError';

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

    // Once a browser has thrown a document away, a change of it would stand there alone.
    const {entries, write} = connect(name, () => versions.clear());
    const writeChange = createWriter(
        name,
        next => write(store => change(store, next)),
        key => changeTexts(key, new Map(), []).catch(() => {}),
    );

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

    function nextVersion(key: string): Version {
        const version = `${Date.now()} ${Math.random()}`;
        versions.set(key, version);
        return {key, life: lifeOf(key), version};
    }

    async function changeTexts(key: string, texts: Texts, dropped: string[]): Promise<void> {
        const after = versions.get(key);
        if (after === undefined) {
            throw new Error('It is not known what would be changed.');
        }
        await writeChange({...nextVersion(key), after: [after], texts, dropped});
    }

    function clear(store: IDBObjectStore, key: string): void {
        store.delete(key);
        store.delete(allOf(key, 'version'));
        store.delete(allOf(key, 'text'));
    }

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
        replace(key, texts) {
            const version = nextVersion(key);
            return insist(store => {
                clear(store, key);
                addVersion(store, version);
                putAll(store, key, texts);
            });
        },
        change: changeTexts,
        async remove(key) {
            const life = lifeOf(key);
            lives.set(key, life + 1);
            const version = nextVersion(key);
            await insist(store => {
                clear(store, key);
                // Stays for good, to shut out whoever still writes in the old life.
                store.add({key, life}, [key, life]);
                addVersion(store, version);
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
