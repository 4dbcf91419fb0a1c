import {type DocumentStorage, openStorage} from '@platform/storage';
import {findChangedParts, joinParts, serialize} from './parts';

/** Gets the error or null. That of `getItem` also gets the value as JSON text, and is not called without a value. */
type Callback = (error: unknown, text?: string) => void;

/** Stores values as JSON text, and writes only the changed parts. Stored values must be immutable. */
export interface KeyValueStorageAdapter {
    getItem: (key: string, callback?: Callback) => Promise<unknown>;
    /** Rejects null and undefined. */
    setItem: (key: string, value: unknown, callback?: Callback) => Promise<void>;
    /** Removes the value for good: other tabs that have read it can't write it back, and restart. */
    removeItem: (key: string, callback?: Callback) => Promise<void>;
    /** For data that several tabs change at the same time. If it is missing, local data is not stored. */
    documents?: DocumentStorage;
}

const describeMissingValue = (key: string, value: unknown) =>
    `[KeyValueStorageAdapter] Passing null/undefined as value is not supported. If you want to remove value, Use .remove method instead.\nPassed value: ${value}\nPassed key: ${key}\n`;

async function withErrorCallback<T>(callback: Callback | undefined, work: () => Promise<T>): Promise<T> {
    try {
        return await work();
    } catch (error) {
        callback?.(error);
        throw error;
    }
}

const hasText = (entry: Array<string | undefined>): entry is [string, string] => entry[1] !== undefined;

function createAdapter(storage: DocumentStorage): KeyValueStorageAdapter {
    /** Key to the value that was last read or written. */
    const stored = new Map<string, unknown>();

    async function write(key: string, value: unknown): Promise<void> {
        const before = stored.get(key);
        const {changed, dropped} = findChangedParts(before, value);
        const texts = new Map([...changed].map(([path, part]) => [path, serialize(part)]).filter(hasText));
        if (before && !texts.size && !dropped.length) {
            return;
        }
        const deletions = dropped.map((path): [string, undefined] => [path, undefined]);
        stored.set(key, value);
        try {
            await (before ? storage.change(key, new Map([...deletions, ...texts])) : storage.replace(key, texts));
        } catch (error) {
            const isRemoved = stored.get(key) !== value;
            stored.delete(key);
            if (!before || isRemoved) {
                throw error;
            }
            // Another tab has changed the stored value, so all parts are written again.
            await write(key, value);
        }
    }

    return {
        getItem: (key, callback) =>
            withErrorCallback(callback, async () => {
                const texts = await storage.read(key);
                if (!texts.size) {
                    return undefined;
                }
                const parts = new Map([...texts].map(([path, text]) => [path, JSON.parse(text)]));
                const value = joinParts(parts);
                // Earlier versions of the app stored one text. The next write replaces it by parts.
                if (!parts.has('')) {
                    stored.set(key, value);
                }
                callback?.(null, JSON.stringify(value));
                return value;
            }),
        async setItem(key, value, callback) {
            if (value === undefined || value === null) {
                throw new Error(describeMissingValue(key, value));
            }
            await withErrorCallback(callback, () => write(key, value));
            callback?.(null);
        },
        removeItem(key, callback) {
            callback?.(null);
            stored.delete(key);
            return storage.remove(key);
        },
        documents: storage,
    };
}

/** Opens the device's storage, which all tabs share. Rejects if the browser denies access to it. */
export async function createKeyValueStorageAdapter(instanceId = 'default'): Promise<KeyValueStorageAdapter> {
    const storage = openStorage(instanceId);
    await storage.open();
    return createAdapter(storage);
}
