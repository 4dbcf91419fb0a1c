import {createStore, del, get, set, update} from 'idb-keyval';

export interface Credentials {
    username: string;
    password: string;
}

/**
 * Stored instead of a session's token if the app doesn't know the token, because it is in a cookie that scripts can't read.
 */
export const TOKEN_IN_COOKIE = 'cookie';

/** Stores the credentials for each server. */
export interface Vault {
    get: (server: string) => Promise<Credentials | undefined>;
    set: (server: string, credentials: Credentials) => Promise<void>;
    remove: (server: string) => Promise<void>;
}

interface EncryptedEntry {
    iv: BufferSource;
    content: ArrayBuffer;
}

const database = createStore('corvantis-credentials', 'entries');
const ENCRYPTION_KEY_ID = 'key';
const ALGORITHM = 'AES-GCM';

const getEntryKey = (server: string) => `server ${server}`;

/** Returns the encryption key. It can't be exported, so a copy of the database can't be decrypted. */
async function getKey(): Promise<CryptoKey> {
    const key = await get<CryptoKey>(ENCRYPTION_KEY_ID, database);
    if (key) {
        return key;
    }
    const created = await crypto.subtle.generateKey({name: ALGORITHM, length: 256}, false, ['encrypt', 'decrypt']);
    // Another tab may have stored a key in the meantime.
    await update<CryptoKey>(ENCRYPTION_KEY_ID, stored => stored ?? created, database);
    return getKey();
}

const encryptedVault: Vault = {
    async get(server) {
        const sealed = await get<EncryptedEntry>(getEntryKey(server), database);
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
        await set(getEntryKey(server), {iv, content} satisfies EncryptedEntry, database);
    },
    remove: server => del(getEntryKey(server), database),
};

/** Stores only the username, for pages opened without https: they can't encrypt. The token is then only in a cookie. */
const plainVault: Vault = {
    get: server => get(getEntryKey(server), database),
    set: (server, {username}) => set(getEntryKey(server), {username, password: TOKEN_IN_COOKIE}, database),
    remove: encryptedVault.remove,
};

/** The vault on this device. On pages opened without https, which can't encrypt, it stores only usernames. */
export const deviceVault: Vault = crypto.subtle ? encryptedVault : plainVault;
