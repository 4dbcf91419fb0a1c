/*
 * Drives the app's login form in a real browser against a chat server that runs with the tests.
 * The tests share one `app`, whose `controls` make requests fail or hang, end sessions, and change
 * the configuration or terms, while each test opens its own pages as new devices. Between tests,
 * `startApp` closes the pages and clears faults, but does not set back the configuration, so the
 * order of the tests matters where they change it. Steps mostly wait for text, a screen or the
 * focus to appear, since the app reacts asynchronously.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {joinTeam} from '../server/chat/rules/teams';
import {savePreferences} from '../server/chat/rules/users/preferences';
import {createUser, getUserByUsername} from '../server/chat/rules/users/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';
import {coverPage} from './support/cover_page';
import {openScreen} from './support/open_screen';

/**
 * Has to run at the top level, because `startApp` also registers the hooks that clean up after
 * each test and close the server at the end.
 */
const app = await startApp({serviceWorkers: 'block'});

/**
 * Without `exact`, Playwright would accept any button whose name contains the text, in upper or
 * lower case.
 */
const button = (page: Page, name: string) => page.getByRole('button', {name, exact: true});

/**
 * Leaves the focus in the password field, so Enter goes there. It does not wait for an outcome,
 * because callers expect different ones: the channel, an error, or the form for a token.
 */
async function enter(page: Page, loginId: string, password = PASSWORD) {
    await page.getByLabel(/Username/).fill(loginId);
    await page.getByLabel('Password', {exact: true}).fill(password);
    await page.keyboard.press('Enter');
}

/** Presses Enter on the on-screen keyboard. */
async function pressOnScreenEnter(page: Page) {
    const keyboard = await page.context().newCDPSession(page);
    // The `text` makes the browser handle the key as typed input, and not only as a key that goes
    // down.
    const enter = {key: 'Enter', text: '\r', windowsVirtualKeyCode: 13};
    await keyboard.send('Input.dispatchKeyEvent', {type: 'keyDown', ...enter});
}

const waitForChannel = (page: Page) => page.locator('[data-screen=Channel]').waitFor();

test('signs in after a wrong password', async () => {
    const page = await app.open();
    // Other tests write this name in lower case. The sign-in below thus also shows that capitals
    // make no difference.
    await enter(page, 'Ada', 'guess');
    await page.getByText('Your password is incorrect.').waitFor();
    // With a physical keyboard, the user can correct it at once.
    await page.getByLabel('Password', {exact: true}).and(page.locator(':focus')).waitFor();
    await enter(page, 'Ada');
    await waitForChannel(page);
});

test('shows an error in the visible part of the screen, and again after each attempt', async () => {
    const page = await app.open({viewport: {width: 740, height: 240}});
    await button(page, 'Sign in').click();
    // A handle stays bound to this one element, whereas a locator would find the new alert after
    // the next attempt.
    const first = await page.getByRole('alert').elementHandle();
    // The position is relative to the viewport, so a line that is scrolled out at the top has a
    // negative one. A missing box gives undefined, which fails as well.
    expect((await first?.boundingBox())?.y).toBeGreaterThan(0);
    await button(page, 'Sign in').press('Enter');
    // The old line must leave the document, which shows that the second attempt does not just keep
    // the first error in place.
    await expect.poll(() => first?.evaluate(line => line.isConnected)).toBe(false);
    await page.getByText('Please enter your email or username').waitFor();
});

test('keeps the password in sight above a keyboard that covers the page', async () => {
    const page = await app.open();
    const password = page.getByLabel('Password', {exact: true});
    await password.tap();
    await coverPage(page, 200, 350);
    // If the field has no box, the zeros fail the first expectation below, as 0 is not greater
    // than 200.
    const {y = 0, height = 0} = (await password.boundingBox()) ?? {};
    expect(y).toBeGreaterThan(200);
    // The field has to end at 200 + 350 = 550. The limit of 551 leaves room for a fraction of a
    // pixel.
    expect(y + height).toBeLessThan(551);
});

test('"Next" on a phone leads to the password while the name is still being composed', async () => {
    const page = await app.open();
    await page.getByLabel(/Username/).tap();
    const keyboard = await page.context().newCDPSession(page);
    // Leaves "ada" as text that is not committed yet, with the caret behind its third letter.
    // `fill` would set a finished value and miss this case.
    await keyboard.send('Input.imeSetComposition', {text: 'ada', selectionStart: 3, selectionEnd: 3});
    await pressOnScreenEnter(page);
    await page.getByLabel('Password', {exact: true}).and(page.locator(':focus')).waitFor();
    // This text goes to whichever element has the focus, so the wait above must come first.
    await keyboard.send('Input.insertText', {text: 'guess'});
    await pressOnScreenEnter(page);
    await button(page, 'Sign in').and(page.locator(':focus')).waitFor();
});

test('asks for the token of multi-factor authentication', async () => {
    const page = await app.open();
    await enter(page, 'cleo');
    await page.getByLabel('MFA Token').fill('000000');
    await button(page, 'Proceed').click();
    await page.getByText('Invalid multi-factor token.').waitFor();
    // The same digits work without a space in the next test, so a token may be typed in groups.
    await page.getByLabel('MFA Token').fill('123 456');
    await page.keyboard.press('Enter');
    await waitForChannel(page);
});

test('stops a login when the user leaves the form for the token', async () => {
    const page = await app.open();
    await enter(page, 'cleo');
    await page.getByLabel('MFA Token').fill('123456');
    // Set only when the form for the token is there, so that it holds the request of "Proceed" and
    // not one from the first step.
    app.controls.hold('POST /users/login');
    // Starts to wait before the click, or a quick request could be missed.
    const [request] = await Promise.all([page.waitForRequest('**/users/login'), button(page, 'Proceed').click()]);
    // After ten seconds, the request would fail by itself.
    const stopped = page.waitForEvent('requestfailed', {predicate: failed => failed === request, timeout: 8000});
    await button(page, 'Back').click();
    await stopped;
});

test('requests a new password only for a valid e-mail address', async () => {
    const page = await app.open();
    await button(page, 'I forgot my password').click();
    const address = page.getByLabel('Email', {exact: true});
    await address.fill('ada@');
    await button(page, 'Reset my password').click();
    await page.getByText('Please enter a valid email address.').waitFor();
    await address.fill('ada@example.org');
    await page.keyboard.press('Enter');
    await page.getByText('Please check your inbox.').waitFor();
});

test('waits for an unreachable server, and signs in again after a lost connection', async () => {
    const message = 'Cannot connect to the server. Please check your server URL and internet connection.';
    // Must be set before the app opens, since the test is about its start. The infinite count
    // keeps the pings failing until `clearFaults`.
    app.controls.fail('GET /system/ping', 503, Number.POSITIVE_INFINITY);
    const page = await app.open();
    await page.getByText(message).waitFor();
    app.controls.clearFaults();

    // Nothing reloads the page here: the app has to notice by itself that the server is back.
    await button(page, 'Sign in').waitFor();
    await page.getByText(message).waitFor({state: 'hidden'});
    await page.context().setOffline(true);
    await enter(page, 'ada');
    await page.getByText(message).waitFor();
    await page.context().setOffline(false);
    // The form must have kept the name and password, as they are not filled in again.
    await button(page, 'Sign in').click();
    await waitForChannel(page);
});

test('shows a message when the session has expired, and then opens the link for which the user came', async () => {
    const page = await app.signIn('ben');
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    // The app must be closed, or it would find out before its next start does.
    await page.goto('about:blank');
    app.controls.endSessions('ben');
    await page.goto('/alpha/channels/books');
    await page.getByText('Invalid or expired session, please login again.').waitFor();
    await button(page, 'OK').click();
    await button(page, 'Sign in').waitFor();
    // Drops what the page holds in memory. The link to "Books" must outlast this, or the user
    // would not get there after signing in.
    await page.reload();
    await enter(page, 'ben');
    await page.locator('h1', {hasText: 'Books'}).waitFor();
});

test('after an expired session, closes messages to the user, and lets the next one type at once', async () => {
    // These options override those of the phone in `open`, which makes this device a desktop.
    const page = await app.signIn('ben', {isMobile: false, hasTouch: false});
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    await page.getByPlaceholder('Write to Town Square').fill('a draft');
    await button(page, 'More Options').click();
    await page.getByText('Logout').click();
    await page.getByText('Log out all the same?').waitFor();
    await openScreen(page, 'Notification');
    app.controls.endSessions('ben');
    const username = page.getByLabel(/Username/);
    await username.waitFor();
    // `count` does not wait, so it is only meaningful once the login form is there.
    expect(await page.getByTestId('notification').count()).toBe(0);
    await button(page, 'OK').click();
    // Without the focus there, the password would be typed into this field, where others can read it.
    await username.and(page.locator(':focus')).waitFor();
});

test('warns of an old server at each start, until the server is upgraded', async () => {
    app.controls.changeConfig({Version: '5.36.0'});
    const page = await app.signIn('ada');
    const warning = page.getByText('Server upgrade required');
    // The click waits for the button, and so also proves that the warning has appeared. The same
    // holds after the reload.
    await button(page, 'Dismiss').click();
    await page.reload();
    await button(page, 'Dismiss').click();
    await warning.waitFor({state: 'detached'});

    app.controls.changeConfig({Version: '6.3.0'});
    await page.reload();
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    // A trial click checks that the field can be clicked, with nothing covering it, but does not
    // click. It also ensures that the app is ready before the warnings are counted.
    await page.getByPlaceholder('Write to Town Square').click({trial: true});
    expect(await warning.count()).toBe(0);
});

test('a password that is typed before the form appears is not shown in another field', async () => {
    const page = await app.open();
    const username = page.locator('[name=username]');
    await username.waitFor();
    app.controls.hold('GET /config/client');
    const request = page.waitForRequest('**/config/client*');
    await page.reload();
    // Once the new page asks for the configuration, the old form is gone, and the held answer
    // keeps the new one from appearing. The keys below thus find no field.
    await request;
    await page.keyboard.type('ada');
    await page.keyboard.press('Tab');
    await page.keyboard.type(PASSWORD);
    app.controls.release('GET /config/client');
    await username.and(page.locator(':focus')).waitFor();
    expect(await username.inputValue()).toBe('');
});

test('signs out the user unless the terms of service are accepted', async () => {
    const page = await app.signIn('ada');
    const composer = page.getByPlaceholder('Write to Town Square');
    await composer.fill('Not sent yet');
    // The known emoji name becomes a picture, while the unknown one has to stay as it was written.
    app.controls.publishTerms('ada', 'Be kind. :thumbsup: :nobody:');
    await page.getByText('Be kind. 👍 :nobody:').waitFor();
    // Going back counts as a refusal, and leads to the message and the sign-out.
    await page.goBack();
    await page.getByText('You must agree to the terms of service').waitFor();
    await button(page, 'OK').click();
    const terms = page.locator('[data-screen=TermsOfService]');
    await terms.waitFor({state: 'detached'});

    const choice = {category: 'display_settings', name: 'collapsed_reply_threads', value: 'on'};
    savePreferences(app.chat, getUserByUsername(app.chat, 'ada').id, [choice]);
    await enter(page, 'ada');
    // Not cleared before "Try Again", which succeeds: the failure hits only the first attempt.
    app.controls.fail('POST /users/me/terms_of_service');
    await button(page, 'I Agree').click();
    await button(page, 'Try Again').click();
    await terms.waitFor({state: 'detached'});
    expect(getUserByUsername(app.chat, 'ada').terms_of_service_id).toBe(app.chat.db.terms?.id);
    // The draft from before the sign-out has to return. It may be filled in after the terms have
    // closed, hence the polling.
    await expect.poll(() => composer.inputValue()).toBe('Not sent yet');

    // Neither text is accepted, so the second has to replace the first on the open screen.
    for (const text of ['Be kinder.', 'Be kind, please.']) {
        app.controls.publishTerms('ada', text);
        await page.getByText(text).waitFor();
    }
    // Closes the terms without consent, and keeps them from appearing in the tests that follow.
    app.controls.changeConfig({EnableCustomTermsOfService: 'false'});
    await terms.waitFor({state: 'detached'});
});

test('asks for the terms of service before it opens a linked message, and after joining a first team', async () => {
    const {channel, user} = byName(app.chat);
    const {id} = createPost(app.chat, user('ada'), {channel_id: channel('planning').id, message: 'Room 3'});
    app.controls.publishTerms('ada', 'Be on time.');
    const linked = await app.open();
    await linked.goto(`/alpha/pl/${id}`);
    await enter(linked, 'ben');
    await button(linked, 'I Agree').click();
    await linked.getByText('Room 3').waitFor();

    // This user has no team, so `signIn` ends at the list of teams and not in a channel.
    createUser(app.chat, {username: 'nora', password: PASSWORD});
    const page = await app.signIn('nora');
    await page.getByTestId('select_team.custom_list').getByRole('button').first().click();
    app.controls.fail('POST /users/me/terms_of_service', 401, 1, '', 'Your session has expired.');
    await button(page, 'I Agree').click();
    await button(page, 'OK').click();
    await page.getByText('Your session has expired.').waitFor({state: 'detached'});
    expect(await page.getByRole('alertdialog').count()).toBe(0);
    app.controls.changeConfig({EnableCustomTermsOfService: 'false'});
});

test('signs in with an LDAP directory, or with single sign-on', async () => {
    app.controls.changeConfig({EnableLdap: 'true', EnableSignUpWithGitLab: 'true'});
    const ida = createUser(app.chat, {username: 'ida', password: PASSWORD, auth_service: 'gitlab'});
    // Without a team, the user would get the list of teams after signing in, and `waitForChannel`
    // would time out.
    joinTeam(app.chat, ida, byName(app.chat).team('alpha'));

    const office = await app.open();
    await button(office, 'AD/LDAP username').click();
    await enter(office, 'lena');
    await waitForChannel(office);

    const signInWithProvider = async () => {
        const page = await app.open();
        const [provider] = await Promise.all([page.context().waitForEvent('page'), button(page, 'Pellisign').click()]);
        await provider.getByLabel('Username').fill('ida');
        await provider.getByLabel('Password').fill(PASSWORD);
        // The provider's window has to close by itself after the login, so the wait for this
        // starts before Enter is pressed.
        await Promise.all([provider.waitForEvent('close'), provider.keyboard.press('Enter')]);
        await waitForChannel(page);
        return page;
    };
    await signInWithProvider();

    // Refuses the redirect to the app, which the app tries before it opens the provider.
    app.controls.fail('GET /oauth/gitlab/mobile_login', 400);
    const page = await signInWithProvider();
    // When the screen closes, the app goes back in the history, which cancels a reload.
    await page.locator('[data-screen=SSO]').waitFor({state: 'detached'});
    await page.reload();
    await waitForChannel(page);
});
