import {getItem, removeItem, setItem} from '@platform/app_storage';
import {type Credentials, TOKEN_IN_COOKIE, type Vault} from '@platform/credentials';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import {RuntimeState} from '@/runtime_state';

/** The key under which the device stores the URL of the session's server. */
export const CURRENT_SERVER_URL = '@currentServerUrl';

/** The entry in which earlier versions stored the only session, for any server. */
const LEGACY_ENTRY = '';

/** Encodes the device token, which may contain commas. */
const formatUsername = (deviceToken: string, userId: string) => `${encodeURIComponent(deviceToken)}, ${userId}`;

/** Reads the device token and the user id, which are stored together as the `username` of the credentials. */
export function readSession({username}: Credentials): {deviceToken: string; userId: string} {
    const [deviceToken = '', userId = ''] = username.split(', ');
    return {deviceToken: decodeURIComponent(deviceToken), userId};
}

/**
 * Ignores the device token, which may change during a session. Session tokens in a cookie are not readable, so they
 * count as equal.
 */
const isSameSession = (a: Credentials, b: Credentials): boolean =>
    readSession(a).userId === readSession(b).userId &&
    (a.password === b.password || [a.password, b.password].includes(TOKEN_IN_COOKIE));

const isMissing = (text: string | undefined): boolean => !text || text === 'undefined';

/** Stores the session on the device for the next start of the app. */
export class CredentialsStore {
    /** The credentials that this tab has stored or read last. */
    private own?: Credentials;

    constructor(
        private readonly client: Client,
        private readonly vault: Vault,
    ) {}

    getCurrentServerUrl(): Promise<string | null> {
        return getItem(CURRENT_SERVER_URL);
    }

    /**
     * Stores the session, unless the user, the token or the URL is empty. A failure is ignored: the user then has to
     * sign in again at the next start.
     */
    async setAppCredentials(deviceToken: string, userId: string, token: string, serverUrl: string): Promise<void> {
        await this.write(deviceToken, userId, token, serverUrl).catch(() => undefined);
    }

    /** Restores the client's URL and token from the stored session. Null when there is none or it can't be read. */
    getAppCredentials(): Promise<Credentials | null> {
        return this.readAppCredentials().catch(() => null);
    }

    /** Does the same, but throws if the storage can't be read: then the user may well be signed in. */
    async readAppCredentials(): Promise<Credentials | null> {
        const url = (await this.getCurrentServerUrl()) ?? (await this.migrateLegacyEntry());
        return url ? this.restore(url) : null;
    }

    /** Whether the browser has deleted the session's cookies. Pictures don't load without them. */
    async hasLostCookies({hasCookies}: Credentials): Promise<boolean> {
        return hasCookies === true && !(await this.client.getCSRFCookie(this.client.getUrl()));
    }

    /**
     * Removes the session from the client and the device. If another tab has signed in since, keeps the stored session
     * and returns false.
     */
    async removeAppCredentials(): Promise<boolean> {
        // The client first: it may get its next server URL while the storage is still being cleared.
        this.client.setCSRF('');
        this.client.serverVersion = '';
        this.client.setToken('');
        this.client.setUrl('');
        RuntimeState.currentServerUrl = null;
        const url = await this.getCurrentServerUrl();
        const stored = url === null ? undefined : await this.vault.get(url).catch(() => undefined);
        if (stored && this.own && !isSameSession(stored, this.own)) {
            return false;
        }
        await Promise.all([
            removeItem(CURRENT_SERVER_URL),
            ...[url, LEGACY_ENTRY].map(entry => entry !== null && this.vault.remove(entry)),
        ]);
        return true;
    }

    private async write(deviceToken: string, userId: string, token: string, serverUrl: string): Promise<void> {
        if (!userId || !token || !serverUrl) {
            return;
        }
        RuntimeState.deviceToken = deviceToken;
        RuntimeState.currentServerUrl = serverUrl;
        const hasCookies = (await this.client.getCSRFCookie(serverUrl)) !== undefined;
        this.own = {username: formatUsername(deviceToken, userId), password: token, hasCookies};
        await Promise.all([setItem(CURRENT_SERVER_URL, serverUrl), this.vault.set(serverUrl, this.own)]);
    }

    private async restore(url: string): Promise<Credentials | null> {
        RuntimeState.currentServerUrl = url;
        const stored = await this.vault.get(url);
        if (!stored || isMissing(stored.password)) {
            return null;
        }
        this.own = stored;
        const {deviceToken, userId} = readSession(stored);
        RuntimeState.deviceToken = deviceToken;
        analytics.setUserId(userId);
        this.client.setUrl(url);
        this.client.setToken(stored.password);
        await this.client.setCSRFFromCookie(url);
        return stored;
    }

    private async migrateLegacyEntry(): Promise<string | undefined> {
        const {username = '', password = ''} = (await this.vault.get(LEGACY_ENTRY)) ?? {};
        const [deviceToken = '', userId, ...noMoreUser] = username.split(',');
        const [token = '', url = '', ...noMoreSession] = password.split(',');
        if (userId === undefined || [...noMoreUser, ...noMoreSession].length || isMissing(token) || isMissing(url)) {
            return undefined;
        }
        await this.write(deviceToken, userId, token, url);
        await this.vault.remove(LEGACY_ENTRY);
        return url;
    }
}
