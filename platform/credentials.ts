import {createStore, del, get, set, update} from 'idb-keyval';

export interface Credentials {
    username: string;
    password: string;
}

/** Keeps one sign-in for each server. */
export interface Vault {
    get: (server: string) => Promise<Credentials | undefined>;
    set: (server: string, credentials: Credentials) => Promise<void>;
    remove: (server: string) => Promise<void>;
}

interface Sealed {
    iv: BufferSource;
    content: ArrayBuffer;
}

const database = createStore('corvantis-credentials', 'entries');
const KEY = 'key';
const ALGORITHM = 'AES-GCM';

const entryOf = (server: string) => `server ${server}`;

/** The browser works with the key but hands it to no one, so a copy of the database gives nothing away. */
async function getKey(): Promise<CryptoKey> {
    const key = await get<CryptoKey>(KEY, database);
    if (key) {
        return key;
    }
    const created = await crypto.subtle.generateKey({name: ALGORITHM, length: 256}, false, ['encrypt', 'decrypt']);
    // Another tab may have been quicker.
    await update<CryptoKey>(KEY, stored => stored ?? created, database);
    return getKey();
}

export const deviceVault: Vault = {
    async get(server) {
        const sealed = await get<Sealed>(entryOf(server), database);
        if (!sealed) {
            return undefined;
        }
        const text = await crypto.subtle.decrypt({name: ALGORITHM, iv: sealed.iv}, await getKey(), sealed.content);
        return JSON.parse(new TextDecoder().decode(text));
    },
    async set(server, credentials) {
        const iv = crypto.getRandomValues(new Uint8Array(12));
        const text = new TextEncoder().encode(JSON.stringify(credentials));
        const content = await crypto.subtle.encrypt({name: ALGORITHM, iv}, await getKey(), text);
        await set(entryOf(server), {iv, content} satisfies Sealed, database);
    },
    remove: server => del(entryOf(server), database),
};
