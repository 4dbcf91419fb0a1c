/*
 * Checks which language the page uses as the user's setting changes on the server, and what
 * happens to typed text and failed downloads meanwhile. The `lang` attribute of the document tells
 * which texts are in use.
 */
import {expect, test} from 'vitest';
import {getStatus} from '../server/chat/rules/users/statuses';
import {getUserByUsername, updateUser} from '../server/chat/rules/users/users';
import {startApp} from './support/app';

const app = await startApp();

test('uses the language of the device, then that of the user, and keeps typed text when it changes', async () => {
    const page = await app.open({locale: 'en-AU'});
    await page.locator('html[lang=en-AU]').waitFor();
    // In a page that the browser has translated, the title would keep the name of the last channel.
    expect(await page.locator('html').evaluate((element: HTMLElement) => element.translate)).toBe(false);
    // Ada's own setting is English, which replaces the Australian English of the device.
    await app.enter(page, 'ada');
    await page.locator('html[lang=en]').waitFor();

    await page.getByTestId('main_sidebar_drawer.button').click();
    await page.getByRole('button', {name: 'Add Channels: CHANNELS'}).click();
    await page.getByText('Create', {exact: true}).click();
    const name = page.getByTestId('edit_channel_info.name.input');
    await name.pressSequentially('Holi');
    // The language changes in the middle of a word. "days" is typed without focusing the field
    // again, so "Holidays" requires that both the text and the focus survive.
    updateUser(app.chat, getUserByUsername(app.chat, 'ada'), {locale: 'en-AU'});
    await page.getByPlaceholder("E.g.: 'A channel to file bugs and improvements'").waitFor();
    await page.keyboard.type('days');
    expect(await name.inputValue()).toBe('Holidays');
});

test('shows English texts until a translation can be loaded', async () => {
    // A service worker could fetch the translation without passing the route below.
    const page = await app.signIn('ben', {serviceWorkers: 'block'});
    await page.route('**/en-AU-*.js', route => route.abort());
    const refused = page.waitForEvent('requestfailed', request => request.url().includes('/en-AU-'));
    const ben = getUserByUsername(app.chat, 'ben');
    // The app gets no events before its websocket is open.
    await expect.poll(() => getStatus(app.chat, ben.id).status).toBe('online');
    updateUser(app.chat, ben, {locale: 'en-AU'});
    await refused;
    expect(await page.locator('html').getAttribute('lang')).toBe('en');
    // The setting isn't changed again: the app must retry the download on its own.
    await page.unroute('**/en-AU-*.js');
    await page.locator('html[lang=en-AU]').waitFor();
});
