/*
 * Checks how a session outlives a restart of the app, on a simulated IndexedDB and local storage.
 * Each `start` makes a new client and a new store over the same device vault, so a later call acts
 * as the next run, and two side by side act as two tabs. `RuntimeState` belongs to the module and
 * is shared by them all.
 */
import 'fake-indexeddb/auto';
import {clear, getItem, setItem} from '@platform/app_storage';
import {deviceVault} from '@platform/credentials';
import {createStore, values} from 'idb-keyval';
import {beforeEach, expect, test} from 'vitest';
import {createClient} from '@/client/client';
import '../../../test/support/local_storage';
import {RuntimeState} from '@/runtime_state';
import {CredentialsStore} from './credentials_store';

const SERVER = 'https://chat.example';
const LEGACY = '';

/** Starts the app with what the previous run left on the device. */
function start() {
    const client = createClient();
    return {client, credentials: new CredentialsStore(client, deviceVault)};
}

beforeEach(async () => {
    // The vault outlasts a test, and a leftover legacy entry would be migrated by the next test
    // that has no stored URL.
    await Promise.all([clear(), deviceVault.remove(SERVER), deviceVault.remove(LEGACY)]);
});

test('a session is stored encrypted until it is removed', async () => {
    // Contains a comma with a space, which also separates the two parts of the stored username.
    // Unencoded, the token would be cut off after `"a"`.
    const deviceToken = '{"endpoint":"https://push.example","keys":["a", "b"]}';
    await start().credentials.setAppCredentials(deviceToken, 'ada', 'secret', SERVER);
    for (const value of await values(createStore('corvantis-credentials', 'entries'))) {
        // The database holds a key beside the entries: the key must not be exportable, and the
        // bytes of an entry must not show the session token.
        expect(value instanceof CryptoKey ? value.extractable : Buffer.from(value.content).includes('secret')).toBe(
            false,
        );
    }

    // Without this, the check below would pass with the value left over from storing the session.
    RuntimeState.deviceToken = null;
    const {client, credentials} = start();
    expect(await credentials.getAppCredentials()).toMatchObject({username: expect.stringMatching(/, ada$/)});
    expect(client).toMatchObject({url: SERVER, token: 'secret'});
    expect(RuntimeState).toMatchObject({deviceToken, currentServerUrl: SERVER});

    await credentials.removeAppCredentials();
    expect(client).toMatchObject({url: '', token: ''});
    expect(await start().credentials.getAppCredentials()).toBeNull();
    expect(await deviceVault.get(SERVER)).toBeUndefined();
});

test('signing out in one tab keeps the session of another tab', async () => {
    const [adas, bens] = [start(), start()];
    await adas.credentials.setAppCredentials('', 'ada', 'secret', SERVER);
    await bens.credentials.setAppCredentials('', 'ben', 'other', SERVER);
    // Ada's store remembers its own session, finds Ben's under the same URL and leaves it there.
    expect(await adas.credentials.removeAppCredentials()).toBe(false);
    expect(await start().credentials.getAppCredentials()).toMatchObject({password: 'other'});
    expect(await bens.credentials.removeAppCredentials()).toBe(true);
});

// Earlier entries are split at commas and need exactly two parts on both sides. `secret` alone has
// no URL, a third part such as `more` makes the entry ambiguous, and the text `undefined` counts
// as no token.
test.each([
    ['token,ada', `secret,${SERVER}`, SERVER],
    ['token,ada', 'secret', ''],
    ['token,ada', `secret,${SERVER},more`, ''],
    ['ada', `secret,${SERVER}`, ''],
    ['token,ada', `undefined,${SERVER}`, ''],
])('an entry of an earlier version, %s with %s, connects to "%s"', async (username, password, url) => {
    await deviceVault.set(LEGACY, {username, password});
    const {client, credentials} = start();
    expect(Boolean(await credentials.getAppCredentials())).toBe(url !== '');
    expect(client.getUrl()).toBe(url);
    expect(await getItem('@currentServerUrl')).toBe(url || null);
    if (url) {
        expect(await deviceVault.get(LEGACY)).toBeUndefined();
    }
});

// The legacy entry is only looked up when no URL is stored, so it can't bring back a session here.
test('a stored server URL without credentials means signed out, also with a legacy entry', async () => {
    await setItem('@currentServerUrl', SERVER);
    await deviceVault.set(LEGACY, {username: 'token,ada', password: `secret,${SERVER}`});
    expect(await start().credentials.getAppCredentials()).toBeNull();
});
