import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {openDrawer, waitForAnimations, waitForChannel} from './support/drawer';

const app = await startApp({serviceWorkers: 'block'});
const {channel, user} = byName(app.chat);

const WIDE = {width: 1280, height: 800};
const NARROW = {width: 600, height: 800};

test('the channel sidebar is beside the channel while the window is wide and the user wants it', async () => {
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    const sidebar = page.getByRole('navigation', {name: 'Channels and teams'});
    const textBox = page.getByTestId('channel.post_draft.post.input');
    const focusedTextBox = textBox.and(page.locator(':focus'));

    await sidebar.getByText('Budget').click();
    await waitForChannel(page, 'Budget');
    await sidebar.getByText('Planning').click();
    await waitForChannel(page, 'Planning');
    // A closed drawer is updated every ten seconds. Two updates can't both be early.
    for (const name of ['budget', 'town-square']) {
        createPost(app.chat, user('ben'), {channel_id: channel(name).id, message: '@ada look!'});
        await sidebar
            .getByTestId(`channel_item.${channel(name).id}`)
            .getByText('1')
            .waitFor({timeout: 9000});
    }

    await focusedTextBox.waitFor();
    await page.keyboard.type('Half a ');
    await page.setViewportSize(NARROW);
    await page.keyboard.type('sentence');
    await sidebar.waitFor({state: 'detached'});
    expect(await focusedTextBox.inputValue()).toBe('Half a sentence');
    await page.setViewportSize(WIDE);
    await sidebar.waitFor();

    await page.keyboard.press('F6');
    await sidebar.locator('[aria-current=page]:focus').waitFor();
    await page.keyboard.press('F6');
    await page.locator('main:focus').waitFor();
    await page.keyboard.press('F6');
    await focusedTextBox.waitFor();
    // The keyboard passes the search field on the way to what the search replaces.
    await sidebar.getByRole('searchbox').focus();
    await sidebar.getByRole('button', {name: 'Cancel'}).waitFor();
    await page.keyboard.press('Tab');
    await sidebar.getByRole('button', {name: 'Add Channels: CHANNELS'}).waitFor();
    await sidebar.getByRole('searchbox').click();
    await sidebar.getByRole('button', {name: 'Add Channels: CHANNELS'}).waitFor({state: 'detached'});
    await waitForAnimations(sidebar.getByRole('search'), {subtree: true});
    await sidebar.getByRole('button', {name: 'Cancel'}).click();

    await page.getByTestId('settings_sidebar_drawer.button').click();
    for (const row of ['settings_sidebar.settings', 'general_settings.display.action']) {
        await page.getByTestId(row).click();
    }
    await page.getByTestId('display_settings.sidebar.action').click();
    await page.getByRole('switch', {name: 'Permanent Sidebar'}).click();
    await page.reload();
    await openDrawer(page);
    await sidebar.getByText('Budget').click();
    await waitForChannel(page, 'Budget');
    await sidebar.waitFor({state: 'detached'});
});
