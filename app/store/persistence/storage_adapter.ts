import {type KeyValueStorage, openStorage} from '@platform/storage';
import {serialize} from './serialize';

type Callback = (error: unknown, text?: string) => void;

/** Keeps values as JSON text. A value must not change in place once it was stored. */
export interface KeyValueStorageAdapter {
    getItem: (key: string, callback?: Callback) => Promise<unknown>;
    setItem: (key: string, value: unknown, callback?: Callback) => Promise<void>;
    removeItem: (key: string, callback?: Callback) => Promise<void>;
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

const adapt = (storage: KeyValueStorage): KeyValueStorageAdapter => ({
    getItem: (key, callback) =>
        reporting(callback, async () => {
            const text = await storage.getString(key);
            const value: unknown = text === undefined ? undefined : JSON.parse(text);
            callback?.(null, text);
            return value;
        }),
    async setItem(key, value, callback) {
        const text = serialize(value ?? undefined);
        if (text === undefined) {
            throw new Error(refusal(key, value));
        }
        await reporting(callback, () => storage.setString(key, text));
        callback?.(null);
    },
    removeItem(key, callback) {
        callback?.(null);
        return storage.remove(key);
    },
});

/** The device's storage, which all tabs share. Fails when the device gives the app no access to it. */
export async function createKeyValueStorageAdapter(instanceId = 'default'): Promise<KeyValueStorageAdapter> {
    const storage = openStorage(instanceId);
    await storage.open();
    return adapt(storage);
}
