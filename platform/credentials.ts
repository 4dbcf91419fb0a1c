import {createStore, del, get, set, update} from 'idb-keyval';

export interface Credentials {
    username: string;
    password: string;
}

/** In place of a session's token, where the browser alone has it: in a cookie that goes along with every request. */
export const TOKEN_IN_COOKIE = 'cookie';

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

const sealedVault: Vault = {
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

/** Pages without a secure address can't encrypt, so they keep who signed in and leave the token to the browser. */
const openVault: Vault = {
    get: server => get(entryOf(server), database),
    set: (server, {username}) => set(entryOf(server), {username, password: TOKEN_IN_COOKIE}, database),
    remove: sealedVault.remove,
};

export const deviceVault: Vault = crypto.subtle ? sealedVault : openVault;
