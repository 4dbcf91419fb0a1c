import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {joinTeam} from '../server/chat/rules/teams';
import {createUser, userNamed} from '../server/chat/rules/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';

const app = await startApp();

const channels = (page: Page) => page.locator('.nav-layer:not([data-leaving]) [data-screen=Channel]');
const signInButton = (page: Page) => page.getByRole('button', {name: 'Sign in'});

async function signOut(page: Page): Promise<void> {
    await page.getByRole('button', {name: 'Settings'}).click();
    await page.getByText('Logout').click();
    await signInButton(page).waitFor();
}

/** All that the browser keeps for the app and that a page can read. */
const readDevice = (page: Page): Promise<string> =>
    page.evaluate(async () => {
        const done = <T>(request: IDBRequest<T>) =>
            new Promise<T>((resolve, reject) => {
                request.onsuccess = () => resolve(request.result);
                request.onerror = () => reject(request.error);
            });
        const found: unknown[] = [{...localStorage}, {...sessionStorage}, document.cookie, await caches.keys()];
        for (const {name = ''} of await indexedDB.databases()) {
            const database = await done(indexedDB.open(name));
            for (const store of database.objectStoreNames) {
                const entries = database.transaction(store).objectStore(store);
                found.push(name, await done(entries.getAllKeys()), await done(entries.getAll()));
            }
            database.close();
        }
        return JSON.stringify(found);
    });

test('a restart shows what is stored while the server keeps silent', async () => {
    const page = await app.signIn('ada');
    await channels(page).getByText('Planning').waitFor();
    for (const route of ['GET /users/me', 'GET /users/me/teams/:id/channels']) {
        app.controls.hold(route);
    }
    await page.reload();
    await channels(page).getByText('Planning').waitFor();
    for (const route of ['GET /users/me', 'GET /users/me/teams/:id/channels']) {
        app.controls.release(route);
    }
});

test('what was opened while the page reloads does not lead out of the app', async () => {
    const page = await app.signIn('ada', {serviceWorkers: 'block'});
    const settings = page.getByRole('button', {name: 'Settings'});
    await settings.evaluate((button: HTMLElement) =>
        addEventListener('beforeunload', () => setTimeout(() => button.click())),
    );
    await page.route('/', route => route.continue());
    await page.reload();
    await settings.click();
    await page.goBack();
    await settings.click();
    await page.getByText('Logout').waitFor();
});

test('signing out leaves nothing of the user', async () => {
    const page = await app.signIn('ada');
    await channels(page).getByText('Planning').waitFor();
    const traces = ['ada', 'Planning', 'HVCSRF', 'currentServerUrl', 'server http'];
    await expect.poll(() => readDevice(page)).toContain('Planning');
    const before = await readDevice(page);
    expect(traces.filter(trace => before.includes(trace))).toEqual(traces);

    await signOut(page);
    const after = await readDevice(page);
    expect(traces.filter(trace => after.includes(trace))).toEqual([]);
    expect(await page.context().cookies()).toEqual([]);
    await page.reload();
    await signInButton(page).waitFor();
});

test('says that the storage cannot be opened, and tries again', async () => {
    const page = await app.signIn('ada');
    await channels(page).getByText('Planning').waitFor();
    await page.addInitScript(() => {
        if (!sessionStorage.getItem('failed')) {
            sessionStorage.setItem('failed', 'true');
            IDBFactory.prototype.open = () => {
                throw new Error('No storage.');
            };
        }
    });
    await page.reload();
    await page.getByText('The storage could not be opened').waitFor();
    await page.getByRole('button', {name: 'Try again'}).click();
    await channels(page).getByText('Planning').waitFor();
});

test('who finds neither stored content nor the server can try again', async () => {
    const page = await app.signIn('ada');
    await channels(page).getByText('Planning').waitFor();
    await page.addInitScript(() => indexedDB.deleteDatabase('corvantis-default'));
    app.controls.fail('GET /users/me', 503, 2);
    await page.reload();
    const retry = page.getByRole('button', {name: 'Try again'});
    await retry.click();
    await retry.click();
    await channels(page).getByText('Planning').waitFor();
});

test('a user finds nothing of another who signed in in a second tab', async () => {
    const bens = await app.open();
    const adas = await bens.context().newPage();
    await adas.goto('/');
    await signInButton(adas).waitFor();
    await app.enter(bens, 'ben');
    await channels(bens).getByText('Books').waitFor();
    await app.enter(adas, 'ada');
    await channels(adas).getByText('Planning').waitFor();
    await adas.goto('about:blank');
    await channels(bens).getByText('Books').click();
    const {id} = userNamed(app.chat, 'ben');
    await expect.poll(() => readDevice(bens)).toContain(JSON.stringify(`"currentUserId":"${id}"`).slice(1, -1));

    await adas.goto('/');
    await channels(adas).getByText('Planning').waitFor();
    expect(await channels(adas).getByText('Books').isVisible()).toBe(false);
});

/** A new user, whose teams cannot be loaded. */
async function startWithoutTeams(username: string) {
    const user = createUser(app.chat, {username, password: PASSWORD});
    const page = await app.signIn(username);
    await page.getByRole('heading', {name: 'Select Team'}).waitFor();
    app.controls.fail('GET /users/me/teams', 503, 2);
    await page.reload();
    await page.getByText('Teams could not be loaded.').waitFor();
    return {user, page};
}

test('teams that cannot be loaded are asked for again', async () => {
    const {user, page} = await startWithoutTeams('eva');
    for (const team of app.chat.db.teams.values()) {
        joinTeam(app.chat, user, team);
    }
    await page.getByRole('button', {name: 'Try again'}).click();
    await channels(page).getByText('Town Square').waitFor();
});

test('who signs out while the teams are asked for again stays signed out', async () => {
    const {page} = await startWithoutTeams('finn');
    app.controls.hold('GET /users/me');
    const answer = page.waitForResponse('**/users/me');
    await page.getByRole('button', {name: 'Try again'}).click();
    await page.getByRole('button', {name: 'Logout'}).click();
    await signInButton(page).waitFor();
    app.controls.release('GET /users/me');
    await answer;
    await page.locator('[name=username]').fill('ada');
});

test('a screen that fails offers to begin anew', async () => {
    const page = await app.signIn('ada');
    await channels(page).getByText('Planning').waitFor();
    await page.addInitScript(() => {
        const create = document.createElement.bind(document);
        document.createElement = (name: string) => {
            if (name === 'h1') {
                throw new Error('Broken.');
            }
            return create(name);
        };
        addEventListener('click', () => Object.assign(document, {createElement: create}), true);
    });
    await page.reload();
    await page.getByText('Unexpected error occurred').waitFor();
    expect(app.errors.splice(0).join()).toContain('Broken.');
    await page.getByRole('button', {name: 'Relaunch'}).click();
    await channels(page).getByText('Planning').waitFor();
});

test('nobody reads the screens before the device has made sure of its user', async () => {
    const page = await app.signIn('ada');
    await channels(page).getByText('Planning').waitFor();
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('WebAuthn.enable');
    const {authenticatorId} = await devtools.send('WebAuthn.addVirtualAuthenticator', {
        options: {protocol: 'ctap2', transport: 'internal', hasUserVerification: true, hasResidentKey: true},
    });
    const setFinger = (isUserVerified: boolean) =>
        devtools.send('WebAuthn.setUserVerified', {authenticatorId, isUserVerified});
    await page.addInitScript(() => {
        const managed = Object.assign(new EventTarget(), {
            getManagedConfiguration: async () => ({inAppPinCode: 'true', vendor: 'Larkfield'}),
        });
        Object.defineProperty(navigator, 'managed', {value: managed});
    });

    await setFinger(false);
    await page.reload();
    await channels(page).getByText('Planning').waitFor({state: 'attached'});
    expect(await channels(page).getByText('Planning').isVisible()).toBe(false);
    await setFinger(true);
    await page.reload();
    await channels(page).getByText('Planning').waitFor();
});
