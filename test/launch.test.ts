/*
 * Plays whole sessions in a real browser against a chat server that the tests can reach directly.
 * A test usually signs in through `app`, changes the server's data through `app.chat` or its
 * answers through `app.controls`, and then waits for the page to follow. What the browser keeps is
 * read with `readDevice` and compared before and after a step such as a reload or a sign-out. Init
 * scripts act only on pages loaded after they were added, so a reload or another navigation
 * follows them. Waiters and failures are set up before the action that triggers them.
 */
import type {BrowserContext, Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {getMember} from '../server/chat/rules/channels/channel_access';
import {createDirectChannel} from '../server/chat/rules/channels/conversations';
import {addFile} from '../server/chat/rules/files';
import {createPost} from '../server/chat/rules/posts/posts';
import {createTeam, joinTeam} from '../server/chat/rules/teams';
import {createUser, getUserByUsername} from '../server/chat/rules/users/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';
import {openDrawer, waitForChannel} from './support/drawer';

/**
 * Starts while the module loads, so the app is ready before a test runs. All tests below use this
 * one instance.
 */
const app = await startApp();

/** The title of the first channel. Ignores screens that are closing. */
const townSquare = (page: Page) =>
    page.locator('.nav-layer:not([data-leaving]) [data-screen=Channel] h1', {hasText: 'Town Square'});
const signInButton = (page: Page) => page.getByRole('button', {name: 'Sign in'});

/**
 * Signs out through the menu, as a user does. It returns only once the sign-in button is there, so
 * whatever a test reads next is the state after the sign-out.
 */
async function signOut(page: Page): Promise<void> {
    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Logout').click();
    await signInButton(page).waitFor();
}

/** Returns all data that the browser has stored for the app and a page can read. */
const readDevice = (page: Page): Promise<string> =>
    page.evaluate(async () => {
        // IndexedDB reports results by events. The handlers are attached in the same task that
        // makes the request, so no event can be missed.
        const done = <T>(request: IDBRequest<T>) =>
            new Promise<T>((resolve, reject) => {
                request.onsuccess = () => resolve(request.result);
                request.onerror = () => reject(request.error);
            });
        // `document.cookie` leaves out HTTP-only cookies, and `caches.keys()` gives the names of
        // the caches without their contents. Tests that care about those have to ask in another
        // way.
        const found: unknown[] = [{...localStorage}, {...sessionStorage}, document.cookie, await caches.keys()];
        for (const {name = ''} of await indexedDB.databases()) {
            // Opening without a version takes the database as it is and causes no upgrade.
            const database = await done(indexedDB.open(name));
            for (const store of database.objectStoreNames) {
                const entries = database.transaction(store).objectStore(store);
                // The second request is made right after the first one has succeeded, while the
                // transaction is still active. Awaiting something unrelated between the two would
                // let the transaction end, and `getAll` would throw.
                found.push(name, await done(entries.getAllKeys()), await done(entries.getAll()));
            }
            // A connection left open could block the app when it deletes or upgrades this
            // database.
            database.close();
        }
        // Blobs, array buffers and crypto keys become `{}` here, so a search in the result finds
        // only text in plain values.
        return JSON.stringify(found);
    });

test('shows stored content at the start before the server has answered', async () => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    const {channel, user} = byName(app.chat);
    // A post from the first second of a connection could be a missed one, and gets a line above it.
    await page.waitForTimeout(1500);
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message: 'Good morning'});
    await page.getByRole('article').getByText('Good morning').waitFor();
    // Showing a post and storing it are separate steps. The reload has to wait for the second one.
    await expect.poll(() => readDevice(page)).toContain('Good morning');
    // Both answers are held back across the reload, so the post has to appear while the app still
    // knows neither the user nor the channels from the server.
    for (const route of ['GET /users/me', 'GET /users/me/teams/:id/channels']) {
        app.controls.hold(route);
    }
    await page.reload();
    await page.getByRole('article').getByText('Good morning').waitFor();
    // `count` doesn't wait, so this looks at the page just as the stored post has appeared.
    expect(await page.getByText('New Messages').count()).toBe(0);
    for (const route of ['GET /users/me', 'GET /users/me/teams/:id/channels']) {
        app.controls.release(route);
    }
});

test('saves the time zone of the device at the start', async () => {
    const {user} = byName(app.chat);
    // A function, because each poll has to read the server's current value again.
    const zone = () => user('ben').timezone?.automaticTimezone;
    const page = await app.signIn('ben', {timezoneId: 'Asia/Tokyo'});
    await expect.poll(zone).toBe('Asia/Tokyo');
    // Puts another zone on the server, so that the second poll can't pass with the value from the
    // first start. The zone goes from Tokyo to Rome and, after the reload, back to Tokyo.
    user('ben').timezone = {useAutomaticTimezone: 'true', automaticTimezone: 'Europe/Rome', manualTimezone: ''};
    await page.reload();
    await expect.poll(zone).toBe('Asia/Tokyo');
});

test('deletes messages from the device once the server’s policy has expired them', async () => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    const {channel, user} = byName(app.chat);
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message: 'Soon gone'});
    await expect.poll(() => readDevice(page)).toContain('Soon gone');
    const {retention} = app.chat.db;
    // With the cutoff at the present moment, the post above is already too old at the next start.
    retention.global = {message_deletion_enabled: true, message_retention_cutoff: Date.now()};
    await page.reload();
    await expect.poll(() => readDevice(page)).not.toContain('Soon gone');
    // The policy belongs to the server's data and not to the page, so closing the page wouldn't
    // end it.
    retention.global.message_deletion_enabled = false;
});

test('loads missing pictures and statuses when the network is back', async () => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    await page.goto('/alpha/channels/planning');
    // Matches an image only where the same picture also has a status icon. One wait therefore
    // covers both the picture and the status.
    const picture = page
        .locator('[data-item] .picture', {has: page.getByTestId('user_status.icon.offline')})
        .locator('img');
    await picture.first().waitFor();
    // Without an active service worker, nothing could answer the reload while the browser is
    // offline.
    await page.evaluate(() => navigator.serviceWorker.ready);
    await page.context().setOffline(true);
    await page.reload();
    await page.getByText('I booked the large room.').waitFor();
    // The images have to be gone first. Otherwise the last wait could be met by one that was never
    // lost.
    await picture.first().waitFor({state: 'detached'});
    await page.context().setOffline(false);
    await picture.first().waitFor();
});

test('Back stays in the app after a screen was opened during a reload', async () => {
    // `page.route` doesn't see requests that a service worker handles, so the worker is blocked
    // for the route below to take effect.
    const page = await app.signIn('ada', {serviceWorkers: 'block'});
    const settings = page.getByRole('button', {name: 'More Options'});
    // The timer lets the click happen after the reload has begun but while the old page is still
    // alive. The old page then opens a screen during the reload.
    await settings.evaluate((button: HTMLElement) =>
        addEventListener('beforeunload', () => setTimeout(() => button.click())),
    );
    // Sends the request for the page through the test process, which gives the timer of the old
    // page time to run.
    await page.route('/', route => route.continue());
    await page.reload();
    await settings.click();
    await page.goBack();
    // If Back had left the app, this button wouldn't be there to click.
    await settings.click();
    await page.getByText('Logout').waitFor();
});

/** Returns the URLs whose answers are in the browser's cache. */
const findCached = (page: Page, addresses: string[]): Promise<string[]> =>
    page.evaluate(async addresses => {
        const answers = addresses.map(async address => {
            // `only-if-cached` never asks the network and is allowed only with `same-origin`. A
            // miss shows up as a rejected promise or as an answer with an error status, and both
            // count as not cached.
            const answer = await fetch(address, {cache: 'only-if-cached', mode: 'same-origin'}).catch(() => undefined);
            return answer?.ok ? [address] : [];
        });
        // A hit yields a list of one and a miss an empty list, so `[['a'], []]` becomes `['a']`.
        return (await Promise.all(answers)).flat();
    }, addresses);

test('signing out deletes all data of the user', async () => {
    const page = await app.signIn('ada');
    const asked: string[] = [];
    // Listens before the reload, so that the requests of the start are recorded too.
    page.on('request', request => request.url().includes('/api/v4/') && asked.push(request.url()));
    await page.reload();
    await townSquare(page).waitFor();
    const traces = ['ada@', 'Planning', 'HVCSRF', 'currentServerUrl', 'server http'];
    await expect.poll(() => readDevice(page)).toContain('Planning');
    const before = await readDevice(page);
    // All traces must be found before the sign-out. One that was never stored would make the check
    // for its absence worthless.
    expect(traces.filter(trace => before.includes(trace))).toEqual(traces);

    await signOut(page);
    // Reads once instead of polling, because everything has to be deleted by the time the sign-in
    // button appears.
    const after = await readDevice(page);
    expect(traces.filter(trace => after.includes(trace))).toEqual([]);
    // Unlike `document.cookie`, this list includes HTTP-only cookies.
    expect(await page.context().cookies()).toEqual([]);
    // With an empty list of addresses, the next check would pass without testing anything.
    expect(asked.length).toBeGreaterThan(10);
    expect(await findCached(page, asked)).toEqual([]);
    await page.reload();
    await signInButton(page).waitFor();
});

test('opens a file of a message as text and under its name, until the user signs out', async () => {
    const {channel, user} = byName(app.chat);
    // An unescaped `#` would cut the name off as the fragment of the URL. The tags in the content
    // show whether the browser treats the file as text or as a page.
    const file = {name: 'Grüße #1.txt', content: Buffer.from('<h1>Beträge</h1>')};
    // The post refers to the file by its id, so the file has to exist first.
    const {id} = addFile(app.chat, user('ben'), channel('town-square'), file);
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message: '', file_ids: [id]});
    const page = await app.signIn('ada');
    // A worker can be active without controlling the page yet. This waits for control, not just
    // for activation.
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    const opening = page.waitForEvent('popup');
    await page.getByRole('button', {name: file.name}).click();
    const opened = await opening;
    // The tags can be found as text only if the browser hasn't interpreted them as a heading.
    await opened.getByText('<h1>Beträge</h1>').waitFor();
    expect(decodeURIComponent(opened.url())).toMatch(/\/Grüße #1\.txt$/);

    await signOut(page);
    // The tab with the file outlives the sign-out. Its address must no longer give the content.
    await opened.reload();
    expect(await opened.content()).not.toContain('Beträge');
});

test('stays signed in without https, and stores no token', async () => {
    const page = await app.open();
    // Browsers offer `crypto.subtle` only in secure contexts. Hiding it imitates a page without
    // https, though only from the next load on.
    await page.addInitScript(() => Object.defineProperty(Crypto.prototype, 'subtle', {value: undefined}));
    await page.reload();
    await app.enter(page, 'ada');
    await townSquare(page).waitFor();
    await page.reload();
    await townSquare(page).waitFor();
    const [session] = (await page.context().cookies()).filter(({httpOnly}) => httpOnly);
    // Scripts can't read an HTTP-only cookie. If its value turned up here, the app itself would
    // have stored it.
    expect(await readDevice(page)).not.toContain(session?.value);
    await signOut(page);
});

test('asks the user to sign in again after the browser has deleted the cookies, and keeps drafts', async () => {
    const page = await app.signIn('ada');
    const box = page.getByPlaceholder('Write to Town Square');
    await box.fill('a draft');
    // Removes only the cookies. Local storage and the databases stay, and the draft has to come
    // from there.
    await page.context().clearCookies();
    await page.reload();
    await app.enter(page, 'ada');
    await expect.poll(() => box.inputValue()).toBe('a draft');
    // The new session has to survive a reload as well, without the form appearing again.
    await page.reload();
    await townSquare(page).waitFor();
});

test.each(['corvantis-default', 'corvantis-credentials'])('shows an error if %s can’t be opened', async database => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    await page.addInitScript(refused => {
        // The script runs at each load, but session storage survives a reload of the tab. Only the
        // first load fails, so a later attempt can succeed.
        if (!sessionStorage.getItem('failed')) {
            sessionStorage.setItem('failed', 'true');
            const {open} = IDBFactory.prototype;
            IDBFactory.prototype.open = function (name, version) {
                if (name === refused) {
                    throw new Error('No storage.');
                }
                // The original needs the real factory as `this`, which is why the replacement is a
                // `function` and not an arrow function.
                return open.call(this, name, version);
            };
        }
    }, database);
    await page.reload();
    await page.getByText('The storage could not be opened').waitFor();
    const background = await page.getByRole('alertdialog').evaluate(card => getComputedStyle(card).backgroundColor);
    // Browsers report this value for an element without a background. The dialog has to have its
    // styles even when the app fails this early.
    expect(background).not.toBe('rgba(0, 0, 0, 0)');
    await page.getByRole('button', {name: 'Try again'}).click();
    await townSquare(page).waitFor();
});

test('shows an error if Firefox lets the site store nothing', async () => {
    const page = await app.open();
    await page.addInitScript(() => {
        // Firefox refuses these together with the databases.
        globalThis.BroadcastChannel = function refuse() {
            // Only the constructor of the channel fails here, while the databases still work. The
            // app has to show the same error for either.
            throw new Error('No storage.');
        } as never;
    });
    await page.reload();
    await page.getByText('The storage could not be opened').waitFor();
});

test('loads everything once the server answers, if nothing is stored', async () => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    // Requests for one database are handled in order. This deletion is asked for before the app's
    // own scripts run, so the app finds the database empty.
    await page.addInitScript(() => indexedDB.deleteDatabase('corvantis-default'));
    app.controls.fail('GET /users/me', 503, 3);
    await page.reload();
    await page.getByText('Teams could not be loaded.').waitFor();
    // Nobody presses a button after the error. The channel has to appear through the app's own
    // retries.
    await townSquare(page).waitFor();
});

test('retries a failed request at the start and after a restart', async () => {
    const page = await app.signIn('ben');
    await townSquare(page).waitFor();
    // Leaves the app first, so that the failure set up below meets the next start and not a
    // request of the running page.
    await page.goto('about:blank');
    createTeam(app.chat, getUserByUsername(app.chat, 'ben'), {name: 'gamma', display_name: 'Gamma'});
    app.controls.fail('GET /users/me/teams', 503);
    await page.goto('/');
    const newTeam = page.getByText('Gamma', {exact: true});
    await openDrawer(page);
    await newTeam.waitFor({state: 'attached'});

    // Set before the configuration changes, because that change makes the app start again and ask
    // for the teams.
    app.controls.fail('GET /users/me/teams', 503);
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    await openDrawer(page);
    // This entry depends on the new configuration. Waiting for it keeps the check of the team from
    // passing on the list shown before the restart.
    await page.getByTestId('threads_sidebar_entry').waitFor();
    await newTeam.waitFor({state: 'attached'});
});

test('opens a link after signing in, and a link over the list of threads, without reading other channels', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {channel, user} = byName(app.chat);
    // Returns a function, so that the count is read at the end of the test and not right after the
    // post.
    const receiveMention = (channelId: string) => {
        createPost(app.chat, user('ben'), {channel_id: channelId, message: '@ada'});
        return () => getMember(app.chat, channelId, user('ada').id).mention_count;
    };
    const countInTownSquare = receiveMention(channel('town-square').id);
    const page = await app.open();
    // The link is opened while signed out. After the form, it has to lead to the direct channel
    // without opening Town Square on the way.
    await page.goto('/alpha/messages/@ben');
    await app.enter(page, 'ada');
    await waitForChannel(page, 'Ben Ortiz');
    await openDrawer(page);
    await page.getByTestId('threads_sidebar_entry').click();
    await waitForChannel(page, 'Threads');
    const countInDirectChannel = receiveMention(createDirectChannel(app.chat, user('ada'), user('ben')).id);
    await page.goto('/alpha/channels/planning');
    await waitForChannel(page, 'Planning');
    // Waits until requests have stopped, so that a late one that marks a channel as read still
    // counts.
    await page.waitForLoadState('networkidle');
    // Reading a channel would clear its count. Passing through Town Square, for example, would
    // give `[0, 1]`.
    expect([countInTownSquare(), countInDirectChannel()]).toEqual([1, 1]);
});

test('reopens the channel of a reloaded tab while a second tab shows another one', async () => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    // A page of the same context shares cookies and storage with the first one, as a second tab
    // does.
    const second = await page.context().newPage();
    await second.goto('/alpha/channels/planning');
    await waitForChannel(second, 'Planning');
    const {channel, user} = byName(app.chat);
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: 'Only planned'});
    // The second tab has to be the last one to write. The first tab must still return to its own
    // channel, not to the one stored most recently.
    await expect.poll(() => readDevice(second)).toContain('Only planned');
    await page.bringToFront();
    await page.reload();
    await townSquare(page).waitFor();
    await page.getByPlaceholder('Write to Town Square').waitFor();
});

/** Simulates tabs that the browser has suspended: pages that are loaded from now on don't hear of other tabs. */
const suspend = (tabs: Page | BrowserContext) =>
    tabs.addInitScript(() => Object.defineProperty(BroadcastChannel.prototype, 'onmessage', {set: () => {}}));

test('shows the user who has signed in last in all tabs', async () => {
    const page = await app.open();
    const form = await page.context().newPage();
    // Added before the page is loaded, so this tab doesn't hear of Ben and keeps showing the form.
    await suspend(form);
    await form.goto('/');
    await signInButton(form).waitFor();
    await app.enter(page, 'ben');
    const box = page.getByPlaceholder('Write to Town Square');
    await box.fill('a draft');
    await app.enter(form, 'ada');
    // An empty box means that Ben's draft has gone from the tab in which he was signed in.
    await expect.poll(() => box.inputValue()).toBe('');
});

test('shows no data of another user who has signed in in a second tab', async () => {
    const bens = await app.open();
    // Applies to all tabs of the context. The first tab is already loaded and needs the reload
    // below.
    await suspend(bens.context());
    await bens.reload();
    const adas = await bens.context().newPage();
    await adas.goto('/');
    await signInButton(adas).waitFor();
    await app.enter(bens, 'ben');
    await townSquare(bens).waitFor();
    // Ada signs in last, so the shared cookie is hers while the other tab still shows Ben's app.
    await app.enter(adas, 'ada');
    await townSquare(adas).waitFor();
    // Takes Ada's tab out of the app. From here on, only Ben's tab writes to the storage that both
    // share.
    await adas.goto('about:blank');
    // In a tab that is covered, each tap takes seconds.
    await bens.bringToFront();
    await bens.getByPlaceholder('Write to Town Square').fill('a draft');
    await openDrawer(bens);
    await bens.getByRole('navigation').getByText('Books').click();
    await expect.poll(() => readDevice(bens)).toContain('Books');

    await adas.bringToFront();
    await adas.goto('/');
    await townSquare(adas).waitFor();
    expect(await adas.getByPlaceholder('Write to Town Square').inputValue()).toBe('');
    await openDrawer(adas);
    // Waits until Ada's list is there, because `isVisible` doesn't wait and would also be false
    // for an empty list.
    await adas.getByRole('navigation').getByText('Planning').waitFor();
    expect(await adas.getByRole('navigation').getByText('Books').isVisible()).toBe(false);
});

test.each<[string, (page: Page) => Promise<unknown>]>([
    ['the page is loaded', page => page.reload()],
    ['a message is sent', page => page.getByPlaceholder('Write to Planning').press('Enter')],
])('starts again for the user of a new session cookie when %s', async (_, use) => {
    const page = await app.open();
    await page.addInitScript(() => Object.defineProperty(Crypto.prototype, 'subtle', {value: undefined}));
    await page.reload();
    await app.enter(page, 'ada');
    await page.goto('/alpha/channels/planning');
    await page.getByPlaceholder('Write to Planning').fill('a draft');
    // Signs in past the app. The browser takes the new cookie from the answer, while the running
    // app still believes that it serves Ada.
    await page.evaluate(
        body => fetch('/api/v4/users/login', {method: 'POST', body}),
        JSON.stringify({login_id: 'ben', password: PASSWORD}),
    );
    await use(page);
    // The restart would close the drawer.
    await townSquare(page).waitFor();
    await openDrawer(page);
    // Books is in Ben's list, so it tells whose channels are shown.
    await page.getByRole('navigation').getByText('Books').waitFor();
    await page.getByRole('navigation').getByText('Planning').click();
    expect(await page.getByPlaceholder('Write to Planning').inputValue()).toBe('');
});

/** Signs in a new user without a team. */
async function startWithoutTeam(username: string) {
    // Returns the server's user as well, so that a test can add it to teams while the page is
    // open.
    const user = createUser(app.chat, {username, password: PASSWORD});
    const page = await app.signIn(username);
    await page.getByRole('heading', {name: 'Select Team'}).waitFor();
    return {user, page};
}

/**
 * Adds the user to every team on the server. The type comes from the parameter of `joinTeam`.
 */
const joinTeams = (user: Parameters<typeof joinTeam>[1]) => {
    for (const team of app.chat.db.teams.values()) {
        joinTeam(app.chat, user, team);
    }
};

test('a user without a team can sign out, or continues once added to a team', async () => {
    const {user, page} = await startWithoutTeam('eva');
    await page.getByRole('button', {name: 'Logout'}).click();
    await signInButton(page).waitFor();
    await app.enter(page, 'eva');
    await page.getByRole('heading', {name: 'Select Team'}).waitFor();
    // No reload follows. The open page has to notice the team by itself.
    joinTeams(user);
    await townSquare(page).waitFor();
});

test.each([
    ['finn', 'stays'],
    ['gwen', 'signs out'],
])('loads teams again after a failure, while %s %s', async (username, action) => {
    const {user, page} = await startWithoutTeam(username);
    // The page may still be loading teams, which would fail in place of the next start.
    await page.goto('about:blank');
    // The teams fail while the answer about the user is still outstanding, so both actions happen
    // in a start that is only half done.
    app.controls.hold('GET /users/me');
    app.controls.fail('GET /users/me/teams', 503);
    await page.goto('/');
    await page.getByText('Teams could not be loaded.').waitFor();
    if (action === 'stays') {
        joinTeams(user);
        app.controls.release('GET /users/me');
        await townSquare(page).waitFor();
        return;
    }
    await page.getByRole('button', {name: 'Logout'}).click();
    await signInButton(page).waitFor();
    // Waits from before the release, so that the answer can't slip past.
    const answer = page.waitForResponse('**/users/me');
    app.controls.release('GET /users/me');
    await answer;
    // The late answer belongs to a user who has signed out. The form has to be still there after
    // it has arrived.
    await page.locator('[name=username]').fill('ada');
});

test('offers a restart when a screen fails', async () => {
    const page = await app.signIn('ada');
    await townSquare(page).waitFor();
    await page.addInitScript(() => {
        // Bound to the document, because browsers reject the method when it is called without it.
        const create = document.createElementNS.bind(document) as (...args: unknown[]) => Element;
        const createUnlessHeading = (...args: unknown[]) => {
            // The second argument of `createElementNS` is the tag name. Only headings fail, so the
            // rest of the page can still show the error.
            if (args[1] === 'h1') {
                throw new Error('Broken.');
            }
            return create(...args);
        };
        Object.assign(document, {createElementNS: createUnlessHeading});
        // Listens in the capture phase, so the original is back before the button's own handler
        // runs. Loading the page anew would run this script again and break the headings once
        // more.
        addEventListener('click', () => Object.assign(document, {createElementNS: create}), true);
    });
    await page.reload();
    await page.getByText('Unexpected error occurred').waitFor();
    // `splice` also empties the list, so this expected error doesn't stay in `app.errors`.
    expect(app.errors.splice(0).join()).toContain('Broken.');
    await page.getByRole('button', {name: 'Relaunch'}).click();
    await townSquare(page).waitFor();
});
