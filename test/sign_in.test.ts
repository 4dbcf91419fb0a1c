import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {savePreferences} from '../server/chat/rules/users/preferences';
import {createUser, userNamed} from '../server/chat/rules/users/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';

const app = await startApp();

const button = (page: Page, name: string) => page.getByRole('button', {name, exact: true});

async function enter(page: Page, loginId: string, password = PASSWORD) {
    await page.getByLabel(/Username/).fill(loginId);
    await page.getByLabel('Password', {exact: true}).fill(password);
    await page.keyboard.press('Enter');
}

const arrive = (page: Page) => page.locator('[data-screen=Channel]').waitFor();

test('a refused password can be corrected', async () => {
    const page = await app.open();
    await enter(page, 'Ada', 'guess');
    await page.getByText('Your password is incorrect.').waitFor();
    await enter(page, 'Ada');
    await arrive(page);
});

test('a mistake is told where it can be seen, and anew each time', async () => {
    const page = await app.open({viewport: {width: 740, height: 240}});
    await button(page, 'Sign in').click();
    const first = await page.getByRole('alert').elementHandle();
    expect((await first?.boundingBox())?.y).toBeGreaterThan(0);
    await button(page, 'Sign in').click();
    await expect.poll(() => first?.evaluate(line => line.isConnected)).toBe(false);
    await page.getByText('Please enter your email or username').waitFor();
});

test('an account that asks for a token gets one', async () => {
    const page = await app.open();
    await enter(page, 'cleo');
    await page.getByLabel('MFA Token').fill('000000');
    await button(page, 'Proceed').click();
    await page.getByText('Invalid multi-factor token.').waitFor();
    await page.getByLabel('MFA Token').fill('123456');
    await page.keyboard.press('Enter');
    await arrive(page);
});

test('a link to a new password is sent to an address, and to nothing else', async () => {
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

test('a server that is not there is asked until it is, and one that goes while the user signs in when they try again', async () => {
    const message = 'Cannot connect to the server. Please check your server URL and internet connection.';
    app.controls.fail('GET /system/ping', 503, Number.POSITIVE_INFINITY);
    const page = await app.open();
    await page.getByText(message).waitFor();
    app.controls.undisturb();

    await button(page, 'Sign in').waitFor();
    await page.context().setOffline(true);
    await enter(page, 'ada');
    await page.getByText(message).waitFor();
    await page.context().setOffline(false);
    await button(page, 'Sign in').click();
    await arrive(page);
});

test('a user whose session has ended is told so', async () => {
    const page = await app.signIn('ben');
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    // The app must be closed, or it would find out before its next start does.
    await page.goto('about:blank');
    app.controls.endSessions('ben');
    await page.goto('/');
    await page.getByText('Invalid or expired session, please login again.').waitFor();
    await button(page, 'OK').click();
    await enter(page, 'ben');
    await arrive(page);
});

test('terms are accepted, or the user is signed out', async () => {
    app.controls.publishTerms('ada', 'Be kind. :thumbsup: :nobody:');
    const choice = {category: 'display_settings', name: 'collapsed_reply_threads', value: 'on'};
    savePreferences(app.chat, userNamed(app.chat, 'ada').id, [choice]);
    const page = await app.signIn('ada');
    await page.getByText('Be kind. 👍 :nobody:').waitFor();
    await page.goBack();
    await page.getByText('You must agree to the terms of service').waitFor();
    await button(page, 'OK').click();
    const terms = page.locator('[data-screen=TermsOfService]');
    await terms.waitFor({state: 'detached'});

    await enter(page, 'ada');
    app.controls.fail('POST /users/me/terms_of_service');
    await button(page, 'I Agree').click();
    await button(page, 'Try Again').click();
    await terms.waitFor({state: 'detached'});
    expect(userNamed(app.chat, 'ada').terms_of_service_id).toBe(app.chat.db.terms?.id);
    app.controls.changeConfig({EnableCustomTermsOfService: 'false'});
});

test('with single sign-on the user has a choice: the directory, or a provider in the browser', async () => {
    app.controls.changeConfig({EnableLdap: 'true', EnableSignUpWithGitLab: 'true'});
    createUser(app.chat, {username: 'ida', password: PASSWORD, auth_service: 'gitlab'});

    const office = await app.open();
    await button(office, 'AD/LDAP username').click();
    await enter(office, 'lena');
    await arrive(office);

    const page = await app.open();
    const [provider] = await Promise.all([page.context().waitForEvent('page'), button(page, 'Pellisign').click()]);
    await provider.getByLabel('Username').fill('ida');
    await provider.getByLabel('Password').fill(PASSWORD);
    await Promise.all([provider.waitForEvent('close'), provider.keyboard.press('Enter')]);
    await arrive(page);
});
