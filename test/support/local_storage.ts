/** Replaces the browser's `localStorage`. Entries are own properties, so `Object.keys` lists them. */
class MemoryStorage {
    [key: string]: unknown;

    getItem(key: string) {
        return this[key] ?? null;
    }

    setItem(key: string, value: string) {
        this[key] = value;
    }

    removeItem(key: string) {
        delete this[key];
    }
}

Reflect.set(globalThis, 'localStorage', new MemoryStorage());
