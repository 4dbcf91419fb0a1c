import {type DocumentStorage, openStorage} from '@platform/storage';
import {compare, join, serialize} from './parts';

type Callback = (error: unknown, text?: string) => void;

/** Keeps values as JSON text, and writes what changed in them. A value must not change in place once it was stored. */
export interface KeyValueStorageAdapter {
    getItem: (key: string, callback?: Callback) => Promise<unknown>;
    setItem: (key: string, value: unknown, callback?: Callback) => Promise<void>;
    removeItem: (key: string, callback?: Callback) => Promise<void>;
    /** For documents that several windows change at the same time. Without it, local data is neither loaded nor stored. */
    shared?: Pick<DocumentStorage, 'read' | 'merge' | 'onMerge' | 'remove'>;
}

const refusal = (key: string, value: unknown) =>
    `[KeyValueStorageAdapter] Passing null/undefined as value is not supported. If you want to remove value, Use .remove method instead.\nPassed value: ${value}\nPassed key: ${key}\n`;

async function reporting<T>(callback: Callback | undefined, work: () => Promise<T>): Promise<T> {
    try {
        return await work();
    } catch (error) {
        callback?.(error);
        throw error;
    }
}

const hasText = (entry: Array<string | undefined>): entry is [string, string] => entry[1] !== undefined;

function adapt(storage: DocumentStorage): KeyValueStorageAdapter {
    /** What is on the device, as far as it was read or written here. */
    const stored = new Map<string, unknown>();

    async function write(key: string, value: unknown): Promise<void> {
        const before = stored.get(key);
        const {changed, dropped} = compare(before, value);
        const texts = new Map([...changed].map(([path, part]) => [path, serialize(part)]).filter(hasText));
        if (before && !texts.size && !dropped.length) {
            return;
        }
        stored.set(key, value);
        try {
            await (before ? storage.change(key, texts, dropped) : storage.replace(key, texts));
        } catch (error) {
            const isRemoved = stored.get(key) !== value;
            stored.delete(key);
            if (!before || isRemoved) {
                throw error;
            }
            // Another tab has written since.
            await write(key, value);
        }
    }

    return {
        getItem: (key, callback) =>
            reporting(callback, async () => {
                const texts = await storage.read(key);
                if (!texts.size) {
                    return undefined;
                }
                const parts = new Map([...texts].map(([path, text]) => [path, JSON.parse(text)]));
                const value = join(parts);
                // Earlier versions of the app kept it in one text, which the next write replaces.
                if (!parts.has('')) {
                    stored.set(key, value);
                }
                callback?.(null, JSON.stringify(value));
                return value;
            }),
        async setItem(key, value, callback) {
            if (value === undefined || value === null) {
                throw new Error(refusal(key, value));
            }
            await reporting(callback, () => write(key, value));
            callback?.(null);
        },
        removeItem(key, callback) {
            callback?.(null);
            stored.delete(key);
            return storage.remove(key);
        },
        shared: storage,
    };
}

/** The device's storage, which all tabs share. Fails when the device gives the app no access to it. */
export async function createKeyValueStorageAdapter(instanceId = 'default'): Promise<KeyValueStorageAdapter> {
    const storage = openStorage(instanceId);
    await storage.open();
    return adapt(storage);
}
