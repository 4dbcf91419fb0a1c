import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {startApp} from './support/app';

const app = await startApp();

const openOwnDrawer = (page: Page) => page.getByTestId('settings_sidebar_drawer.button').click();

const openSetting = async (page: Page, ...rows: string[]) => {
    await openOwnDrawer(page);
    for (const row of ['settings_sidebar.settings', ...rows]) {
        await page.getByTestId(row).click();
    }
};

const colours = (page: Page) =>
    page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--sidebar-bg'));

test('what a user chooses on one device shows on another', async () => {
    const [phone, tablet] = await Promise.all([app.signIn('ada'), app.signIn('ada')]);
    const before = await colours(tablet);

    await openSetting(phone, 'general_settings.display.action', 'display_settings.theme.action');
    await phone.getByTestId('theme_settings.onyx').click();
    await expect.poll(() => colours(tablet)).not.toBe(before);
    expect(await colours(phone)).toBe(await colours(tablet));
    await phone.getByTestId('screen.back.button').last().click();
    await phone.getByTestId('screen.back.button').last().click();

    const mobile = ['general_settings.notifications.action', 'notification_settings.mobile.action'];
    await openSetting(tablet, ...mobile);
    const push = tablet.getByTestId('notification_settings_mobile.push.action');
    await push.getByText('Only for mentions').waitFor();
    for (const row of [...mobile, 'notification_settings_mobile.push.action']) {
        await phone.getByTestId(row).click();
    }
    await phone.getByText('Never').click();
    await phone.getByRole('button', {name: 'SAVE'}).click();
    await push.getByText('Never').waitFor();
});

test('a status with an end shows on another device, and goes from both', async () => {
    const [phone, tablet] = await Promise.all([app.signIn('ben'), app.signIn('ben')]);
    await openOwnDrawer(tablet);
    await openOwnDrawer(phone);
    await phone.getByTestId('settings_sidebar.custom_status').click();
    await phone.getByTestId('custom_status_suggestion.In a meeting').click();
    await phone.getByTestId('custom_status.clear_after.action').click();
    await phone.getByTestId('clear_after.menu_item.four_hours').click();
    await phone.getByTestId('clear_after.done.button').click();
    await phone.getByTestId('custom_status.done.button').click();

    const status = tablet.getByTestId('settings_sidebar.custom_status');
    await status.getByText('In a meeting').waitFor();
    await status.getByText(/^\(Until .*\d\)?/).waitFor();

    await tablet.getByRole('button', {name: 'Clear status'}).click();
    await status.getByText('Set a Status').waitFor();
    await openOwnDrawer(phone);
    await phone.getByTestId('settings_sidebar.custom_status').getByText('Set a Status').waitFor();
});

test('the end of a status stays when its field is emptied, and is offered again', async () => {
    const page = await app.signIn('ada');
    await openOwnDrawer(page);
    await page.getByTestId('settings_sidebar.custom_status').click();
    await page.getByTestId('custom_status_suggestion.In a meeting').click();
    await page.getByTestId('custom_status.clear_after.action').click();
    await page.getByTestId('clear_after.menu_item.date_and_time').click();
    const day = page.getByLabel('Select Date');
    await day.fill('2099-05-06');
    await day.fill('');
    expect(await day.inputValue()).toBe('2099-05-06');

    await page.getByTestId('clear_after.done.button').click();
    await page.getByTestId('custom_status.done.button').click();
    await openOwnDrawer(page);
    await page.getByTestId('settings_sidebar.custom_status').click();
    await page.getByTestId('custom_status.clear_after.action').click();
    expect(await day.inputValue()).toBe('2099-05-06');
});

test('whoever turns on automatic replies can word them at once', async () => {
    const page = await app.signIn('ada');
    await openSetting(page, 'general_settings.notifications.action');
    await page.getByRole('button', {name: 'Automatic Direct Message Replies'}).click();
    await page.getByTestId('notification_settings_auto_responder.enabled').click();
    await page.locator('textarea:focus').waitFor();
});

const refuse = (route: string) => app.controls.fail(route, 400, 1, 'test.refusal', 'Not today.');

async function hearRefusal(page: Page): Promise<void> {
    await page.getByRole('alertdialog').getByText('Not today.').waitFor();
    await page.getByRole('button', {name: 'OK'}).click();
}

test('a theme that the server refuses goes again', async () => {
    const page = await app.signIn('ben');
    await openSetting(page, 'general_settings.display.action', 'display_settings.theme.action');
    const before = await colours(page);
    refuse('PUT /users/:id/preferences');
    await page.getByTestId('theme_settings.quartz').click();
    await hearRefusal(page);
    expect(await colours(page)).toBe(before);
    // The alert is still on its way out.
    await page.getByTestId('screen.back.button').last().click();
    await page.getByTestId('theme_settings.quartz').waitFor({state: 'detached'});
});

test('whoever leaves while a profile is saved hears of a refusal, and can edit on', async () => {
    const page = await app.signIn('ada');
    const edit = async (nickname: string) => {
        await openOwnDrawer(page);
        await page.getByTestId('settings_sidebar.edit_profile').click();
        await page.getByLabel('Nickname').fill(nickname);
    };
    await edit('Addie');
    app.controls.delay('PUT /users/me/patch', 2000);
    refuse('PUT /users/me/patch');
    await page.getByTestId('edit_profile.save.button').click();
    await page.goBack();
    await page.locator('[data-screen=EditProfile]').waitFor({state: 'detached'});
    await edit('Kern');
    await hearRefusal(page);
    expect(await page.getByLabel('Nickname').inputValue()).toBe('Kern');
});
