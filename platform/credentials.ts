import {createStore, del, get, set, update} from 'idb-keyval';

/** A session in the form of a login. The user's own password is never stored. */
export interface Credentials {
    /** The device token and the user id. */
    username: string;
    /** The session's token, or `TOKEN_IN_COOKIE`. */
    password: string;
    /** Whether the server has set cookies that scripts can read. If they are missing later, they were deleted. */
    hasCookies?: boolean;
}

/** Stands for a session's token that the app doesn't know, because it is in a cookie that scripts can't read. */
export const TOKEN_IN_COOKIE = 'cookie';

/** Stores one session for each server. */
export interface Vault {
    /** Rejects if the browser can't open the database, for example because the device is full. */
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
        const key = await getKey();
        // Fails if the browser has lost the key. Then the session is lost, too.
        const text = await crypto.subtle
            .decrypt({name: ALGORITHM, iv: sealed.iv}, key, sealed.content)
            .catch(() => undefined);
        return text && JSON.parse(new TextDecoder().decode(text));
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

/**
 * Stores the sessions encrypted on this device. Pages opened without https can't encrypt, so there it stores no tokens.
 */
export const deviceVault: Vault = crypto.subtle ? encryptedVault : plainVault;
