/*
 * Checks the app on a device that an organisation manages, where content stays covered until the
 * device has verified its user. `openManagedApp` signs in, adds a virtual authenticator and
 * prepares the managed configuration, which takes effect at the next page load. Tests then switch
 * the result of the verification with `setFinger` and imitate an absence with `leaveFor6Seconds`.
 * Some look at the accessibility tree, because covered content must not be read aloud either. The
 * last test needs no lock and changes the configured server address instead.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {getMember} from '../server/chat/rules/channels/channel_access';
import {createPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {openDrawer} from './support/drawer';
import {PICTURE, share} from './support/share';
import {showPage} from './support/show_page';

const app = await startApp();
const {channel, user} = byName(app.chat);
/**
 * The server's own record. Its message count, when read later, includes the posts created in the
 * meantime.
 */
const townSquare = channel('town-square');

/** Signs in on a device whose organisation wants the app to be locked. `setFinger` says whose finger is on the sensor. */
async function openManagedApp() {
    // Signs in before the device counts as managed, so no prompt gets in the way of the form.
    const page = await app.signIn('ada');
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('WebAuthn.enable');
    // Answers the prompts in place of real hardware. `internal` makes it part of the device, like
    // a fingerprint sensor, and not a separate key.
    const {authenticatorId} = await devtools.send('WebAuthn.addVirtualAuthenticator', {
        options: {protocol: 'ctap2', transport: 'internal', hasUserVerification: true, hasResidentKey: true},
    });
    await page.addInitScript(() => {
        const getManagedConfiguration = async () => ({inAppPinCode: 'true', vendor: 'Larkfield'});
        // An event target, because the app can also listen for changes of the configuration.
        const managed = Object.assign(new EventTarget(), {getManagedConfiguration});
        Object.defineProperty(navigator, 'managed', {value: managed});
    });
    // With `false`, verification fails until it is switched back. The authenticator itself stays
    // in place.
    const setFinger = (isUserVerified: boolean) =>
        devtools.send('WebAuthn.setUserVerified', {authenticatorId, isUserVerified});
    await setFinger(true);
    return {
        page,
        setFinger,
        /** Returns what a screen reader finds on the page. */
        async readAloud() {
            const {nodes} = await devtools.send('Accessibility.getFullAXTree');
            // Nodes without a name give `undefined`, which `join` turns into an empty string.
            return nodes.map(({name}) => name?.value).join(' ');
        },
    };
}

const tryAgain = (page: Page) => page.getByRole('button', {name: 'Try again'});

async function leaveFor6Seconds(page: Page): Promise<void> {
    await page.evaluate(() => {
        // Keeps the clock found at the start, since the replacement below would otherwise call
        // itself. A second absence on the same page builds on the shifted clock and ends 12
        // seconds ahead.
        const {now} = Date;
        // The page is hidden at the current time, and then the clock jumps by 6000 ms before it
        // becomes visible. The second jump sets the same offset again and adds nothing.
        for (const value of ['hidden', 'visible']) {
            // Has to be configurable, or the second round couldn't define it again.
            Object.defineProperty(document, 'visibilityState', {configurable: true, value});
            document.dispatchEvent(new Event('visibilitychange'));
            Date.now = () => now() + 6000;
        }
    });
    // Callers take the finger off first, because a successful prompt would unlock the app and
    // remove this button.
    await tryAgain(page).waitFor();
}

test('hides everything and reads no messages until the device has verified its user', async () => {
    createPost(app.chat, user('ada'), {channel_id: townSquare.id, message: 'Lunch at 1?'});
    const {page, setFinger, readAloud} = await openManagedApp();
    await setFinger(false);
    await page.reload();
    await tryAgain(page).waitFor();
    // The channel is in the document although it is covered. The next check therefore tests the
    // hiding and not a page that is still empty.
    await page.locator('h1', {hasText: 'Town Square'}).waitFor({state: 'attached'});
    expect(await readAloud()).not.toContain('Town Square');
    await setFinger(true);
    await tryAgain(page).click();

    await page.getByText('Lunch at 1?').click({button: 'right'});
    await page.getByText('Delete', {exact: true}).click();
    const question = page.getByRole('alertdialog', {name: 'Delete Post'});
    await question.waitFor();
    await setFinger(false);
    await leaveFor6Seconds(page);
    createPost(app.chat, user('ben'), {channel_id: townSquare.id, message: 'At 12.'});
    // Neither Escape nor Back may get past the lock, and nor may a prompt that fails.
    await page.keyboard.press('Escape');
    await page.goBack();
    await tryAgain(page).click();
    await tryAgain(page).waitFor();
    expect(await readAloud()).not.toMatch(/Delete|At 12/);
    const countRead = () => getMember(app.chat, townSquare.id, user('ada').id)?.msg_count;
    // Only Ben's new message is unread. With 10 messages in the channel, the count has to be 9
    // while the app is locked, and 10 after unlocking.
    expect(countRead()).toBe(townSquare.total_msg_count - 1);

    await setFinger(true);
    await tryAgain(page).press('Enter');
    // The answer is held back and will be an error. It can then arrive while the app is locked
    // again.
    app.controls.hold('DELETE /posts/:id');
    app.controls.fail('DELETE /posts/:id');
    const deletion = page.waitForRequest(request => request.method() === 'DELETE');
    await question.getByRole('button', {name: 'Delete'}).click();
    // The request has to be on its way before the app is locked.
    await deletion;
    await expect.poll(countRead).toBe(townSquare.total_msg_count);

    await setFinger(false);
    await leaveFor6Seconds(page);
    app.controls.release('DELETE /posts/:id');
    // The error is in the document but still under the lock. Its button can be pressed only after
    // unlocking.
    await page.locator('dialog', {hasText: 'Failed.'}).waitFor({state: 'attached'});
    await setFinger(true);
    await tryAgain(page).click();
    await page.getByRole('button', {name: 'OK'}).click();
});

test('asks for the device’s prompt only when the user returns, if the app has reloaded in the background', async () => {
    const {page} = await openManagedApp();
    await page.addInitScript(() => {
        // Defined at each load, so the app already starts hidden. It stays configurable for the
        // switch to visible below.
        Object.defineProperty(document, 'visibilityState', {configurable: true, value: 'hidden'});
        const create = navigator.credentials.create.bind(navigator.credentials);
        // As browsers do for a page that is really hidden.
        navigator.credentials.create = async options => {
            if (document.visibilityState === 'hidden') {
                throw new DOMException('The page does not have focus.', 'NotAllowedError');
            }
            return create(options);
        };
    });
    await page.reload();
    await page.locator('h1', {hasText: 'Town Square'}).waitFor({state: 'attached'});
    await page.evaluate(() => {
        Object.defineProperty(document, 'visibilityState', {value: 'visible'});
        document.dispatchEvent(new Event('visibilitychange'));
    });
    // No button is pressed. The return alone has to bring up the prompt, and its success removes
    // the cover.
    await page.locator('dialog.cover').waitFor({state: 'hidden'});
});

test.each(['textbox', 'searchbox'] as const)('a text in a %s goes on each time the user returns', async role => {
    const {page} = await openManagedApp();
    await page.reload();
    // The search field is in the drawer, while the text box is in the channel.
    if (role === 'searchbox') {
        await openDrawer(page);
    }
    await page.getByRole(role).fill('plan');
    // Without a caret, Chromium ignores real keys, but not those of playwright. It keeps the caret only the first time.
    for (const [state, selection] of [
        ['hidden', 'None'],
        ['visible', 'Caret'],
        ['hidden', 'None'],
        ['visible', 'Caret'],
    ] as const) {
        await showPage(page, state);
        // The caret has to be gone while the page is hidden and back afterwards, without a click
        // into the field.
        await expect.poll(() => page.evaluate(() => getSelection()?.type)).toBe(selection);
    }
    expect(await page.locator(':focus').inputValue()).toBe('plan');
});

test('is also locked after a long choice of files, and keeps them', async () => {
    const {page, setFinger} = await openManagedApp();
    await page.reload();
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('channel.post_draft.quick_actions.file_action').click();
    // The chooser has to be open before the user leaves.
    await chooser;
    await setFinger(false);
    await leaveFor6Seconds(page);
    // The files arrive while the app is locked. They must be kept until it is unlocked.
    await (await chooser).setFiles(PICTURE);
    await setFinger(true);
    await tryAgain(page).click();
    await page.getByText('lake.png').waitFor();
});

test('locks the share page again, and keeps the text', async () => {
    const {page, setFinger, readAloud} = await openManagedApp();
    await share(page, 'From the lake');
    const text = page.getByPlaceholder('Write to Town Square');
    await text.fill('From the big lake');
    await setFinger(false);
    await leaveFor6Seconds(page);
    // The word occurs in the shared text as well as in the edited one, so neither may be read
    // aloud.
    expect(await readAloud()).not.toContain('lake');
    await setFinger(true);
    await tryAgain(page).click();
    // `inputValue` also reads a covered field, so the end of the lock has to be awaited
    // separately.
    await tryAgain(page).waitFor({state: 'hidden'});
    expect(await text.inputValue()).toBe('From the big lake');
});

test('leaves a wrong server as soon as the organisation corrects its address', async () => {
    const page = await app.open();
    await page.addInitScript(() => {
        const managed = Object.assign(new EventTarget(), {
            // The title serves as a switch that the test can flip in the running page. Until then,
            // the configured address has a path that is wrong.
            getManagedConfiguration: async () => ({
                serverUrl: document.title === 'corrected' ? origin : `${origin}/wrong`,
            }),
        });
        Object.defineProperty(navigator, 'managed', {value: managed});
    });
    await page.reload();
    await page.getByRole('alert').waitFor();
    await page.evaluate(() => {
        document.title = 'corrected';
        // The event carries no address. The app has to ask for the configuration again and gets
        // the corrected one.
        (navigator as unknown as {managed: EventTarget}).managed.dispatchEvent(new Event('managedconfigurationchange'));
    });
    await page.locator('[name=username]').waitFor();
});
