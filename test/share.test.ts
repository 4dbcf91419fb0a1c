/*
 * Follows shares from their arrival on the page to the post on the chat server, including lost
 * connections, refusals, other tabs and changes of user. A test hands over a text and files with
 * share, edits or sends them, and then compares either the posts on the server or what the device
 * still stores. Posts are found by their exact text, so the texts looked up this way differ from
 * test to test.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {archiveChannel} from '../server/chat/rules/channels/channels';
import {startApp} from './support/app';
import {openDrawer, waitForChannel} from './support/drawer';
import {PICTURE, share} from './support/share';

const app = await startApp();

/**
 * The name has no extension on purpose: the post is expected to contain "report.pdf", with the
 * ending taken from the type.
 */
const DOCUMENT = {name: 'report', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.7')};

const send = (page: Page) => page.getByRole('button', {name: 'Send'}).click();

/** Returns the channels and files of the posts with that text on the server. */
const findPosts = (text: string) =>
    [...app.chat.db.posts.values()]
        .filter(({message}) => message === text)
        .map(({channel_id, file_ids = []}) => ({
            channel: app.chat.db.channels.get(channel_id)?.display_name,
            files: file_ids.map(id => {
                // An id without a stored file gives undefined values, so the comparison fails with
                // a readable difference instead of an exception.
                const {name, mime_type, size} = app.chat.db.files.get(id) ?? {};
                return [name, mime_type, size];
            }),
        }));

/** Returns what the device has stored of shares. */
const findShares = (page: Page) =>
    page.evaluate(async () => [
        ...(await (await caches.open('corvantis-shares')).keys()),
        ...Object.keys(localStorage).filter(key => key.startsWith('corvantis-share')),
    ]);

test('posts a text, a picture and a document', async () => {
    const page = await app.signIn('ada');
    await share(page, 'From the lake', PICTURE, DOCUMENT);
    await page.getByText('lake.png').waitFor();
    // "From the lake" has 13 characters, so the counter also shows that the text has arrived
    // whole.
    await page.getByText('13/4000').waitFor();
    // Receiving a share must not post anything before the user presses Send.
    expect(findPosts('From the lake')).toEqual([]);

    await send(page);
    await page.getByText('Sent to Town Square').waitFor();
    const files = [
        ['lake.png', 'image/png', PICTURE.buffer.length],
        ['report.pdf', 'application/pdf', DOCUMENT.buffer.length],
    ];
    // Comparing the sizes with the lengths of the buffers shows that no bytes were lost on the
    // way.
    expect(findPosts('From the lake')).toEqual([{channel: 'Town Square', files}]);

    await page.getByRole('button', {name: 'Close'}).last().click();
    await page.getByText('From the lake').waitFor();
});

test('starts with the channel of its own window, and returns there', async () => {
    const page = await app.signIn('ada');
    // The index in the window's history. If it is the same at the end, the share has left no extra
    // entry to go back through.
    const getPosition = () => page.evaluate(() => navigation.currentEntry?.index);
    const position = await getPosition();
    const other = await page.context().newPage();
    await other.goto('/');
    await openDrawer(other);
    await other.getByRole('navigation').getByText('Planning').click();
    await waitForChannel(other, 'Planning');
    // The reload shows that the browser has remembered Planning for this window. The first window
    // shares the same storage, and must still start with its own channel.
    await other.reload();
    await waitForChannel(other, 'Planning');

    await share(page, 'For everybody');
    await page.getByPlaceholder('Write to Town Square').waitFor();
    await page.getByRole('button', {name: 'Close'}).click();
    await waitForChannel(page, 'Town Square');
    expect(await getPosition()).toBe(position);
});

test('receives shares again after the browser has deleted the service worker', async () => {
    const page = await app.signIn('ada');
    await page.evaluate(async () => (await navigator.serviceWorker.ready).unregister());
    // Opened without a share and without a worker, the page can only report an error. The test
    // doesn't register a worker itself, so the next share arrives only if the app has done so.
    await page.goto('/share.html');
    await page.getByText('error reading').waitFor();
    await share(page, 'Once more');
    await page.getByPlaceholder('Write to Town Square').waitFor();
});

test('sends an edited share from a device with a full storage', async () => {
    const page = await app.signIn('ada');
    // Runs before the page's own scripts at each later navigation, so the share page already finds
    // a storage that refuses to write. The edited text then has to be sent without having been
    // stored.
    await page.addInitScript(() => {
        Storage.prototype.setItem = () => {
            throw new DOMException('Full.', 'QuotaExceededError');
        };
    });
    await share(page, 'Found', PICTURE);
    await page.getByPlaceholder('Write to Town Square').fill('Found it');
    await send(page);
    await page.getByText('Sent to Town Square').waitFor();
    expect(findPosts('Found it')).toHaveLength(1);
});

test('can send a share to another channel after an error', async () => {
    const page = await app.signIn('ada');
    await share(page, 'For somebody else', PICTURE);
    await page.getByRole('button', {name: 'Team'}).click();
    await page.getByText('Beta').click();
    // The text is edited before the refusal, so it has to survive both the error and the choice of
    // another channel.
    await page.getByPlaceholder('Write to Town Square').fill('For Beta');

    app.controls.fail('POST /posts', 403, 1, 'refused', 'This channel is for others.');
    await send(page);
    await page.getByText('This channel is for others.').waitFor();
    await page.getByRole('button', {name: 'Channel'}).click();
    await page.getByPlaceholder('Search').fill('off');
    await page.getByText('Off-Topic').click();
    await send(page);
    await page.getByText('Sent to Off-Topic').waitFor();
    // Expects exactly one post, with its picture: the refused attempt must leave nothing behind in
    // team beta.
    expect(findPosts('For Beta')).toMatchObject([
        {channel: 'Off-Topic', files: [['lake.png', 'image/png', PICTURE.buffer.length]]},
    ]);
});

test('sends a share that was cancelled too late and changed as a second message', async () => {
    const page = await app.signIn('ada');
    await share(page, 'At nine', PICTURE);
    app.controls.hold('POST /posts');
    // Registered before Send is pressed, so that the request can't slip past.
    const requested = page.waitForRequest(/\/posts$/);
    await send(page);
    // Cancelling is too late only once the request is on its way. Without this wait, the
    // cancellation could come first and nothing would be posted.
    await requested;
    await page.getByRole('button', {name: 'Cancel'}).click();
    await page.getByPlaceholder('Write to Town Square').fill('At ten');
    // The server now accepts the first message although the page has cancelled it, and the page
    // has to find that out.
    app.controls.release('POST /posts');
    await page.getByText('already sent').waitFor();
    await send(page);
    await page.getByText('Sent to Town Square').waitFor();
    // Each text has to be posted once and with its own picture, so the second message can't do
    // without the file that went out with the first.
    for (const text of ['At nine', 'At ten']) {
        expect(findPosts(text)).toMatchObject([{files: [['lake.png', 'image/png', PICTURE.buffer.length]]}]);
    }
});

test('sends a share once after the network is back, even if its window was closed', async () => {
    const page = await app.signIn('ada');
    await share(page, 'From the train', PICTURE);
    // The picture has to be on the page before the connection is cut.
    await page.getByText('lake.png').waitFor();
    await page.context().setOffline(true);
    await send(page);
    await page.getByText('No internet connection').waitFor();
    // Reloading without a network shows that the share is kept on the device and is still waiting
    // to be sent.
    await page.reload();
    await page.getByText('No internet connection').waitFor();
    const context = page.context();
    // Belongs to the same context, so it shares the storage of the window that is closed next, and
    // is still offline itself.
    const other = await context.newPage();
    await page.close();
    await context.setOffline(false);

    await other.goto('/');
    await other.getByRole('button', {name: 'Yes'}).waitFor();
    // Pressing Enter without a click also shows that the focus is on the button.
    await other.keyboard.press('Enter');
    await other.getByText('Sent to Town Square').waitFor();
    expect(findPosts('From the train')).toHaveLength(1);
    await other.getByRole('button', {name: 'Close'}).last().click();
    await other.getByText('From the train').waitFor();
    // After sending, the app must not offer the same share again.
    expect(await other.getByText('from another app').count()).toBe(0);
});

test('returns to the share after signing in', async () => {
    const page = await app.open();
    await share(page, 'From a new phone');
    await page.getByRole('button', {name: 'Sign in'}).click();
    await app.submitLogin(page, 'ada');
    // The app itself is visible for a moment, with the same field.
    await page.waitForURL(/share\.html/);
    await page.getByPlaceholder('Write to Town Square').waitFor();
    // Signing in only leads back to the share. Sending it remains the user's decision.
    expect(findPosts('From a new phone')).toEqual([]);

    // The page still takes Ada for signed in, and learns only from the failed sending that her
    // session is over. After the new login, Send has to be pressed again.
    app.controls.endSessions('ada');
    await send(page);
    await page.getByRole('button', {name: 'Sign in'}).click();
    await app.submitLogin(page, 'ada');
    await page.waitForURL(/share\.html/);
    await send(page);
    await page.getByText('Sent to Town Square').waitFor();
    expect(findPosts('From a new phone')).toHaveLength(1);
});

test('shows an unfinished share to nobody else, and keeps it for its user', async () => {
    const page = await app.signIn('ada');
    await share(page, 'My salary');
    await page.getByPlaceholder('Write to Town Square').waitFor();
    const address = page.url();
    // Ends the session without a logout, so the share stays on the device while Ben signs in.
    await page.context().clearCookies();
    await page.goto('/');
    await app.enter(page, 'ben');
    // Ben opens the very address of Ada's share, and has to end up at the start of the app
    // instead.
    await page.goto(address);
    await page.waitForURL(`${app.url}/`);
    await page.getByRole('button', {name: 'More Options'}).click();
    // Ben's logout is part of the test: it must not remove the share that is kept for Ada.
    await page.getByText('Logout').click();
    await page.locator('[data-screen=Channel]').waitFor({state: 'detached'});
    await app.enter(page, 'ada');
    await page.goto('/');
    await page.getByRole('button', {name: 'Yes'}).waitFor();
});

test('forgets a share that arrived before somebody signed in in another tab', async () => {
    const page = await app.open();
    await share(page, 'Found on the table');
    await page.getByRole('button', {name: 'Sign in'}).waitFor();
    const other = await page.context().newPage();
    await other.goto('/');
    await app.enter(other, 'ada');
    // The tab with the share has to move to the app by itself as soon as the other tab has signed
    // in.
    await waitForChannel(page, 'Town Square');
    // Looks into the cache and the local storage, so neither the files nor the notes about them
    // may remain.
    expect(await findShares(page)).toEqual([]);
});

test('signing out asks before it deletes a share that is open in another tab', async () => {
    const page = await app.signIn('ada');
    await share(page, 'My salary');
    await page.getByPlaceholder('Write to Town Square').fill('My salary, and my address');
    const other = await page.context().newPage();
    await other.goto('/');
    await waitForChannel(other, 'Town Square');
    await other.getByRole('button', {name: 'More Options'}).click();
    await other.getByText('Logout').click();
    // Limited to the alert, because the menu has an entry with the same word.
    await other.getByRole('alertdialog').getByRole('button', {name: 'Logout'}).click();
    // This is the tab with the share, not the one where the logout was pressed. It has to reach
    // the login form too.
    await page.locator('[name=username]').waitFor();
    expect(await findShares(page)).toEqual([]);
});

test('discards the share if the device can’t verify the user', async () => {
    const page = await app.signIn('ada');
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('WebAuthn.enable');
    // The authenticator offers user verification, but isUserVerified is left out and defaults to
    // false, so each attempt to verify the user fails.
    await devtools.send('WebAuthn.addVirtualAuthenticator', {
        options: {protocol: 'ctap2', transport: 'internal', hasUserVerification: true, hasResidentKey: true},
    });
    // Asks for the check only on the share page: the value is the string "true" there and "false"
    // elsewhere. The app itself therefore still opens, which the heading below needs.
    await page.addInitScript(() => {
        const getManagedConfiguration = async () => ({inAppPinCode: String(location.pathname === '/share.html')});
        const managed = Object.assign(new EventTarget(), {getManagedConfiguration});
        Object.defineProperty(navigator, 'managed', {value: managed});
    });
    await share(page, 'For the right user');
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    expect(await findShares(page)).toEqual([]);
});

test('offers an unfinished share after another one was sent', async () => {
    const page = await app.signIn('ada');
    const {channel, user} = byName(app.chat);
    await openDrawer(page);
    await page.getByRole('navigation').getByText('Planning').click();
    await waitForChannel(page, 'Planning');
    // Archives the channel that is open on the page, so the share can't start there and has to
    // fall back to Town Square.
    archiveChannel(app.chat, user('ada'), channel('planning'));
    await page.getByText('archived channel').waitFor();

    await share(page, 'The first one');
    await page.getByPlaceholder('Write to Town Square').fill('The first one, edited');
    // Arrives while the first share is still unsent. The edited text of the first one has to be
    // kept until it is offered again.
    await share(page, 'The second one');
    await send(page);
    await page.getByText('Sent to Town Square').waitFor();
    await page.getByRole('button', {name: 'Close'}).last().click();
    await page.getByRole('button', {name: 'Yes'}).click();
    // The app itself is visible for a moment, with the same field.
    await expect.poll(() => page.getByPlaceholder('Write to Town Square').inputValue()).toBe('The first one, edited');
});
