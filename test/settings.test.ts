/*
 * Checks settings, statuses and profiles end to end: pages act in a browser, and the tests compare
 * what they show with the records of a chat server that they can read and change directly. One
 * app, started once, serves all the tests. Changes from "another device" come either from a second
 * sign-in of the same user or from a direct call of the server's rules. Requests are held,
 * released or refused through app.controls, which has to be told before the action that sends the
 * request.
 */
import type {Page} from 'playwright-core';
import sharp from 'sharp';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {viewChannel} from '../server/chat/rules/channels/reading';
import {addEmoji} from '../server/chat/rules/emojis';
import {createPost} from '../server/chat/rules/posts/posts';
import {setCustomStatus} from '../server/chat/rules/users/custom_status';
import {chooseStatus, updateUser} from '../server/chat/rules/users/users';
import {startApp} from './support/app';
import {activeScreen} from './support/open_screen';
import {PICTURE} from './support/share';
import {showPage} from './support/show_page';

/**
 * Pages run without a service worker unless a test passes its own option to signIn, as the first
 * test does for the tablet.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, team, user} = byName(app.chat);

const openSettingsDrawer = (page: Page) => page.getByTestId('settings_sidebar_drawer.button').click();

/**
 * Rows have to be given in the order in which their screens open, since a row can be clicked only
 * once the one before it has led there. With the display and theme rows, for example, it clicks
 * the drawer button, the settings, the display row and the theme row.
 */
const openSetting = async (page: Page, ...rows: string[]) => {
    await openSettingsDrawer(page);
    for (const row of ['settings_sidebar.settings', ...rows]) {
        await page.getByTestId(row).click();
    }
};

/**
 * Gives the text of the custom property and not a normalised colour, so it is only good for
 * comparing with another reading of the same property.
 */
const getSidebarColour = (page: Page) =>
    page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--sidebar-bg'));

test('applies changed settings on the user’s other devices', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    // Only a service worker can show notifications.
    const allow = {serviceWorkers: 'allow'} as const;
    const [phone, tablet] = await Promise.all([app.signIn('ada'), app.signIn('ada', allow)]);
    const before = await getSidebarColour(tablet);

    await openSetting(phone, 'general_settings.display.action', 'display_settings.theme.action');
    await phone.getByTestId('theme_settings.onyx').click();
    // The wait has to come first: before the tablet has heard of the change, the old colour is
    // still a valid answer, and the comparison below reads each page only once.
    await expect.poll(() => getSidebarColour(tablet)).not.toBe(before);
    expect(await getSidebarColour(phone)).toBe(await getSidebarColour(tablet));
    // Screens underneath stay in the page with their own back buttons, so the last button belongs
    // to the top one. Two presses lead from the theme over the display settings to the general
    // settings.
    await phone.getByTestId('screen.back.button').last().click();
    await phone.getByTestId('screen.back.button').last().click();

    const mobile = ['general_settings.notifications.action', 'notification_settings.mobile.action'];
    await openSetting(tablet, ...mobile);
    const push = tablet.getByTestId('notification_settings_mobile.push.action');
    await push.getByText('Only for mentions').waitFor();
    await tablet.getByRole('switch', {name: 'Thread reply notifications', checked: true}).waitFor();
    await tablet.getByText('Send me a test notification').click();
    await tablet.getByText('not allowed to show notifications').waitFor();
    await tablet.getByRole('button', {name: 'OK'}).click();
    // The phone is still on the general settings after its two steps back, so it continues from
    // there without the drawer.
    for (const row of [...mobile, 'notification_settings_mobile.push.action']) {
        await phone.getByTestId(row).click();
    }
    await phone.getByText('Never').click();
    await phone.getByRole('button', {name: 'SAVE'}).click();
    // The locator belongs to the tablet and searches again at each use, so this waits for the
    // choice that was saved on the phone.
    await push.getByText('Never').waitFor();
});

test('counts mentions in threads of other teams after collapsed threads are switched on', async () => {
    const {chat, controls} = app;
    const [ada, ben] = [user('ada'), user('ben')];
    controls.changeConfig({CollapsedThreads: 'always_on'});
    const channels = [...chat.db.channels.values()].filter(({id}) => chat.db.channelMembers.get(id)?.has(ada.id));
    // The thread has to be in team beta to count as one of another team. The empty string only
    // satisfies the type, as Ada is expected to have a channel there.
    const channel_id = channels.find(({team_id}) => team_id === team('beta').id)?.id ?? '';
    const {id: root_id} = createPost(chat, ada, {channel_id, message: 'Who is in?'});
    createPost(chat, ben, {channel_id, root_id, message: '@ada me.'});
    // Marks the channels as read while threads are collapsed, so the reply stays unread in its
    // thread. Its mention is then the only one left to count.
    for (const channel of channels) {
        viewChannel(chat, ada, channel);
    }
    // The page loads while threads are off, so it can't get the count from its first loading. It
    // has to react to the switch that follows.
    controls.changeConfig({CollapsedThreads: 'disabled'});
    const page = await app.signIn('ada');
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    controls.changeConfig({CollapsedThreads: 'always_on'});
    // The exact match keeps counts such as 10 or 11 from passing as 1.
    await page.getByTestId('main_sidebar_drawer.button.badge').getByText('1', {exact: true}).waitFor();
});

test('shows and clears a custom status on all devices of the user', async () => {
    const [phone, tablet] = await Promise.all([app.signIn('ben'), app.signIn('ben')]);
    // The tablet's drawer is open before the phone sets the status, so the change has to reach a
    // drawer that is already shown.
    await openSettingsDrawer(tablet);
    await openSettingsDrawer(phone);
    await phone.getByTestId('settings_sidebar.custom_status').click();
    await phone.getByTestId('custom_status_suggestion.In a meeting').click();
    await phone.getByTestId('custom_status.clear_after.action').click();
    await phone.getByTestId('clear_after.menu_item.four_hours').click();
    await phone.getByTestId('clear_after.done.button').click();
    await phone.getByTestId('custom_status.done.button').click();

    const status = tablet.getByTestId('settings_sidebar.custom_status');
    await status.getByText('In a meeting').waitFor();
    // Needs a digit somewhere after "(Until ", and leaves the end open because the form of the
    // time can differ: "(Until 14:30)" matches with its bracket, and "(Until 2:30 PM)" matches as
    // far as the 30.
    await status.getByText(/^\(Until .*\d\)?/).waitFor();

    // Choosing the same status again restarts its time.
    await openSettingsDrawer(phone);
    await phone.getByTestId('settings_sidebar.custom_status').click();
    const suggestion = phone.getByTestId('custom_status_suggestion.In a meeting');
    // Hovering waits until the suggestion is visible and has stopped moving, so the focus is
    // checked on a screen that has settled.
    await suggestion.hover();
    // The focus would open the on-screen keyboard.
    expect(await phone.locator('input:focus').count()).toBe(0);
    await suggestion.click();
    // The wait starts together with the click, since one started afterwards could miss a quick
    // response. Without it, the tablet could clear the status before the phone has saved it again.
    await Promise.all([
        phone.waitForResponse('**/users/me/status/custom'),
        phone.getByTestId('custom_status.done.button').click(),
    ]);

    // The next status starts without the old one, though the server hasn't answered yet.
    app.controls.hold('DELETE /users/me/status/custom');
    await tablet.getByRole('button', {name: 'Clear status'}).click();
    await status.getByText('Set a Status').click();
    expect(await tablet.getByTestId('custom_status.input').inputValue()).toBe('');
    // Released only after the empty field was checked. The phone can't show the cleared status
    // before the server has handled the deletion.
    app.controls.release('DELETE /users/me/status/custom');
    await tablet.getByRole('button', {name: 'Back'}).click();
    await openSettingsDrawer(phone);
    const phoneStatus = phone.getByTestId('settings_sidebar.custom_status');
    await phoneStatus.getByText('Set a Status').waitFor();

    // A status that the phone could not save doesn't return after the tablet has set another.
    await phoneStatus.click();
    await phone.getByTestId('custom_status_suggestion.In a meeting').click();
    // The tablet saves through the same route further down, so the phone has to use up this
    // failure first. That is why its error message is awaited before the tablet goes on.
    app.controls.fail('PUT /users/me/status/custom');
    await phone.getByTestId('custom_status.done.button').click();
    await phone.getByText('Failed to update status.').waitFor();
    await status.click();
    await tablet.getByTestId('custom_status_suggestion.Working from home').click();
    await tablet.getByTestId('custom_status.done.button').click();
    await phoneStatus.getByText('Working from home').waitFor();
    await phoneStatus.click();
    // The field has to follow the tablet's status. The refused "In a meeting" would still be here
    // if the phone had kept its failed attempt.
    expect(await phone.getByTestId('custom_status.input').inputValue()).toBe('Working from home');
});

test('shows the custom emoji of a status', async () => {
    const {chat} = app;
    // Emoji, status and post exist before Ada signs in, so her page has to load them and can't
    // learn of them from events.
    addEmoji(chat, user('ben'), 'teapot_sprig', {content: PICTURE.buffer, type: PICTURE.mimeType});
    setCustomStatus(chat, user('ben'), {emoji: 'teapot_sprig', text: 'Tea', duration: '', expires_at: ''});
    createPost(chat, user('ben'), {channel_id: channel('town-square').id, message: 'Tea is ready'});
    const page = await app.signIn('ada');
    // The picture may appear in several places, and waiting on a locator with more than one match
    // would throw without first().
    await page.getByRole('img', {name: 'teapot_sprig'}).first().waitFor();
});

test('shows the expiry date of a status that is used after a past date or none was entered', async () => {
    const page = await app.signIn('ada');
    await openSettingsDrawer(page);
    await page.getByTestId('settings_sidebar.custom_status').click();
    await page.getByTestId('custom_status_suggestion.In a meeting').click();
    await page.getByTestId('custom_status.clear_after.action').click();
    await page.getByTestId('clear_after.menu_item.date_and_time').click();
    // A locator and not an element: it finds the field again after the screen has been closed and
    // reopened, as the last check needs.
    const day = page.getByLabel('Select Date');
    // The date offered at first is remembered, because the field has to return to it after a date
    // in the past.
    const earliest = await day.inputValue();
    await day.fill('2020-05-06');
    await day.blur();
    expect(await day.inputValue()).toBe(earliest);
    await day.focus();
    // Keys fill the parts of the date field in the order month, day, year: 05, 06 and 2099 give
    // the value 2099-05-06.
    await page.keyboard.type('05062099');
    // Emptying the field counts as entering no date, so the last usable one has to stay.
    await day.fill('');
    expect(await day.inputValue()).toBe('2099-05-06');

    await page.getByTestId('clear_after.done.button').click();
    // The first attempt is refused so that the status has to be sent a second time, from the
    // screen that comes back. The date must survive both the failure and the reopening of the
    // screen.
    app.controls.fail('PUT /users/me/status/custom');
    await page.getByTestId('custom_status.done.button').click();
    await page.getByText('Failed to update status.').click();
    await activeScreen(page, 'CustomStatus').getByTestId('custom_status.done.button').click();
    await openSettingsDrawer(page);
    await page.getByTestId('settings_sidebar.custom_status').click();
    await page.getByTestId('custom_status.clear_after.action').click();
    expect(await day.inputValue()).toBe('2099-05-06');
});

test('focuses the text of automatic replies, and returns it if the app is closed there', async () => {
    const page = await app.signIn('ada');
    const open = async () => {
        await openSetting(page, 'general_settings.notifications.action');
        await page.getByRole('button', {name: 'Automatic Direct Message Replies'}).click();
    };
    // Matches only while the text field has the focus, so each fill and each reading through it
    // also proves that the focus was set.
    const field = page.locator('textarea:focus');
    const turnOn = () => page.getByTestId('notification_settings_auto_responder.enabled').click();
    await open();
    await turnOn();
    await field.fill('Back on Monday.');
    // Adds a line break without leaving the field. The rest is typed, because fill would replace
    // the first line: "Back on Monday." and "Ask Ben." become one text of two lines.
    await field.press('Shift+Enter');
    await page.keyboard.type('Ask Ben.');
    // Fails until clearFaults is called, however often the app tries. The text found after the
    // reload can therefore only come from the device.
    app.controls.fail('PUT /users/me/patch', 500, Number.POSITIVE_INFINITY);
    await page.reload();
    await open();
    // Nothing could be saved before the reload, so the switch is off again and has to be turned on
    // once more.
    await turnOn();
    await expect.poll(() => field.inputValue()).toBe('Back on Monday.\nAsk Ben.');
    // Has to precede the Escape, since leaving the screen is what sends the text now.
    app.controls.clearFaults();
    await page.keyboard.press('Escape');
    await expect.poll(() => user('ada').notify_props?.auto_responder_message).toBe('Back on Monday.\nAsk Ben.');
    // Waits until the closing screen is gone, then checks that the focus is back on the button
    // that had opened it.
    await page.locator('[data-leaving]').waitFor({state: 'detached'});
    await page.getByRole('button', {name: 'Automatic Direct Message Replies'}).and(page.locator(':focus')).waitFor();

    // Another device changes the text while the screen is open.
    await page.getByRole('button', {name: 'Automatic Direct Message Replies'}).click();
    // The other notification settings are copied along, so that the update changes nothing but the
    // text.
    const notify_props = {...user('ada').notify_props, auto_responder_message: 'Back on Friday'};
    updateUser(app.chat, user('ada'), {notify_props});
    await expect.poll(() => field.inputValue()).toBe('Back on Friday');

    // Without a connection, the user is shown as offline.
    await page.context().setOffline(true);
    // The row only has to exist, as it needn't be visible behind the open screen. It shows that
    // the page has processed the change of status, which must not disturb the text below.
    await page.getByTestId('settings_sidebar.status').getByText('Offline').waitFor({state: 'attached'});
    expect(await field.inputValue()).toBe('Back on Friday');
});

test('saves changed notification settings when the user leaves the app, and undoes none from another device', async () => {
    const page = await app.signIn('ben');
    // Reads the server's record at each call. These settings are strings, so the expected value is
    // 'true' and not a boolean.
    const isOn = () => user('ben').notify_props?.auto_responder_active;
    const saved: unknown[] = [];
    // Collects the body of each patch that the page sends. The number of them at the end shows
    // whether a screen was saved without a change.
    page.on('request', request => request.url().endsWith('/users/me/patch') && saved.push(request.postDataJSON()));
    const openReplies = () => page.getByRole('button', {name: 'Automatic Direct Message Replies'}).click();
    await openSetting(page, 'general_settings.notifications.action');
    await openReplies();
    await page.getByTestId('notification_settings_auto_responder.enabled').click();
    // Hides the page while the screen is still open, so the setting has to be saved without any
    // step back.
    await showPage(page, 'hidden');
    await expect.poll(isOn).toBe('true');
    await showPage(page, 'visible');
    await page.getByRole('switch', {checked: true}).waitFor();

    // The wait begins before the status changes, because the change makes the page request the
    // user again. Choosing "online" also ends the automatic replies, which is why the switch is
    // off afterwards.
    const reload = page.waitForResponse('**/users/me');
    chooseStatus(app.chat, user('ben'), 'online');
    await reload;
    await page.getByRole('switch', {checked: false}).waitFor();
    // One Escape closes one screen, from the replies back to the settings, so that the drawer can
    // be opened again below.
    for (const _screen of ['replies', 'notifications', 'settings']) {
        await page.keyboard.press('Escape');
    }

    // As if the app had just started, it knows only the new status of what another device has changed.
    Object.assign(user('ben').notify_props ?? {}, {auto_responder_active: 'true', mention_keys: 'ben,exam'});
    chooseStatus(app.chat, user('ben'), 'ooo');
    await openSettingsDrawer(page);
    await page.getByText('Out Of Office').waitFor();
    await page.getByTestId('settings_sidebar.settings').click();
    await page.getByTestId('general_settings.notifications.action').click();
    await openReplies();
    // The page still believes the replies are off, while the server has them on. Leaving now must
    // send nothing, or it would undo the other device's change.
    await page.getByRole('switch', {checked: false}).waitFor();
    await page.keyboard.press('Escape');
    const openMentions = () => page.getByTestId('notification_settings.mentions_replies.action').click();
    // Opened and left once without a change, which must not cause a request. Only the second visit
    // changes something.
    await openMentions();
    await page.keyboard.press('Escape');
    await openMentions();
    await page.getByRole('switch', {name: '@channel'}).click();
    await page.keyboard.press('Escape');
    await expect.poll(() => user('ben').notify_props?.channel).toBe('false');
    // The patch may contain only what was changed here. Had it carried the page's old values, the
    // replies and keywords set on the server would be lost.
    expect(user('ben').notify_props).toMatchObject({auto_responder_active: 'true', mention_keys: 'ben,exam'});
    await expect.poll(() => saved).toHaveLength(2);
    // Puts Ben's status back, since the tests after this one use the same app.
    chooseStatus(app.chat, user('ben'), 'online');
});

/**
 * Refuses one request with the text that confirmError looks for, and lets the next one through, so
 * a test can try again without clearing anything. The route may name the user as "me" or as ":id".
 */
const failOnce = (route: string) => app.controls.fail(route, 400, 1, 'test.refusal', 'Not today.');

async function confirmError(page: Page): Promise<void> {
    await page.getByRole('alertdialog').getByText('Not today.').waitFor();
    await page.getByRole('button', {name: 'OK'}).click();
}

test('saves each change of the mention settings at once, and returns keywords that the server has refused', async () => {
    const page = await app.signIn('ada');
    const getSaved = () => user('ada').notify_props;
    await openSetting(page, 'general_settings.notifications.action', 'notification_settings.mentions_replies.action');
    // Both switches are pressed before the server has answered the first change. The two have to
    // end up in one record, so neither save may overwrite the other.
    app.controls.hold('PUT /users/me/patch');
    await page.getByRole('switch', {name: '@channel'}).click();
    await page.getByRole('switch', {name: 'non-case sensitive username'}).click();
    app.controls.release('PUT /users/me/patch');
    await expect.poll(getSaved).toMatchObject({channel: 'false', mention_keys: '@ada'});

    const row = page.getByTestId('notification_settings_mentions.keywords');
    const field = page.getByRole('dialog').getByRole('textbox');
    failOnce('PUT /users/me/patch');
    await row.click();
    await field.fill('@ada,harvest');
    await field.press('Enter');
    await page.getByRole('alertdialog').getByRole('button', {name: 'OK'}).click();
    await row.getByText('@ada', {exact: true}).waitFor();
    await row.click();
    // The dialog, unlike the row, still offers the refused text, so pressing Enter is enough to
    // send it again.
    expect(await field.inputValue()).toBe('@ada,harvest');
    await field.press('Enter');
    await expect.poll(getSaved).toMatchObject({mention_keys: '@ada,harvest'});
});

test('returns the text of automatic replies that the server has refused', async () => {
    const page = await app.signIn('ben');
    await openSetting(page, 'general_settings.notifications.action');
    const open = async () => {
        await page.getByRole('button', {name: 'Automatic Direct Message Replies'}).click();
        await page.getByTestId('notification_settings_auto_responder.enabled').click();
    };
    await open();
    await page.locator('textarea:focus').fill('Back on Monday');
    // Set before the Escape, because leaving the screen is what saves the text.
    failOnce('PUT /users/:id/patch');
    await page.keyboard.press('Escape');
    await page.getByRole('alertdialog').getByRole('button', {name: 'OK'}).click();
    // The refused save has left the replies switched off, so open turns them on a second time to
    // reach the text field.
    await open();
    expect(await page.locator('textarea:focus').inputValue()).toBe('Back on Monday');
});

test('restores the old theme if the server refuses the new one', async () => {
    const page = await app.signIn('ben');
    await openSetting(page, 'general_settings.display.action', 'display_settings.theme.action');
    const before = await getSidebarColour(page);
    failOnce('PUT /users/:id/preferences');
    await page.getByTestId('theme_settings.quartz').click();
    await confirmError(page);
    // Read once and without polling: by the time the error is confirmed, the old colour must
    // already be back.
    expect(await getSidebarColour(page)).toBe(before);
    // The alert is still closing.
    await page.getByTestId('screen.back.button').last().click();
    // Proves that the press on the back button took effect and wasn't swallowed by the alert.
    await page.getByTestId('theme_settings.quartz').waitFor({state: 'detached'});
});

test('shows an error of saving the profile after the screen was closed, and keeps later edits', async () => {
    const page = await app.signIn('ada');
    const edit = async (nickname: string) => {
        await openSettingsDrawer(page);
        await page.getByTestId('settings_sidebar.edit_profile').click();
        await page.getByLabel('Nickname').fill(nickname);
    };
    await edit('Addie');
    // Hold and failure work together: the request waits now and is refused only at the release,
    // when the first screen is gone and a second one is being edited.
    app.controls.hold('PUT /users/me/patch');
    failOnce('PUT /users/me/patch');
    await page.getByTestId('edit_profile.save.button').click();
    await page.goBack();
    // Until the old screen is removed, its nickname field could be found in place of the new one.
    await page.locator('[data-screen=EditProfile]').waitFor({state: 'detached'});
    await edit('Kern');
    app.controls.release('PUT /users/me/patch');
    await confirmError(page);
    // The error belongs to "Addie". Showing it must not put that name, or the saved one, over the
    // later edit.
    expect(await page.getByLabel('Nickname').inputValue()).toBe('Kern');
});

test('keeps a nickname that was changed on another device while the profile was being edited', async () => {
    const page = await app.signIn('ben');
    await openSettingsDrawer(page);
    await page.getByTestId('settings_sidebar.edit_profile').click();
    // Phone keyboards add the space.
    await page.getByLabel('Position').fill('Cook ');
    // Without an event, as if the app had just started.
    const ben = Object.assign(user('ben'), {nickname: 'Benny'});
    await page.getByTestId('edit_profile.save.button').click();
    await expect.poll(() => ben.position).toBe('Cook');
    // The page still showed the old nickname when it saved, so it may send only the position.
    expect(ben.nickname).toBe('Benny');
});

test.each([
    ['a small version of a large profile picture, which keeps its transparency', 'png'],
    // The server makes the small version then.
    ['the whole profile picture if Firefox hides what pages draw', 'webp'],
])('sends %s', async (_, format) => {
    const page = await app.signIn('ben');
    if (format === 'webp') {
        // Imitates a browser that gives altered pixels: whatever was drawn, each reading returns
        // the same single pixel, whose four bytes are red, green, blue and alpha. The app can
        // notice that this isn't what it has drawn.
        await page.evaluate(() => {
            CanvasRenderingContext2D.prototype.getImageData = () =>
                new ImageData(new Uint8ClampedArray([83, 171, 48, 110]), 1);
        });
    }
    await openSettingsDrawer(page);
    await page.getByTestId('settings_sidebar.edit_profile').click();
    await activeScreen(page, 'EditProfile').getByRole('button', {name: 'Photo Library'}).click();
    // Waiting begins before the click, since the chooser could otherwise open unnoticed.
    const chooser = page.waitForEvent('filechooser');
    await activeScreen(page, 'OptionsModal').getByText('Photo Library').click();
    const buffer = await sharp({create: {width: 1200, height: 900, channels: 4, background: 'transparent'}})
        .png()
        .toBuffer();
    await (await chooser).setFiles({name: 'leaf.png', mimeType: 'image/png', buffer});
    await page.getByTestId('edit_profile.save.button').click();
    // A picture of 1200 × 900 that is fitted into 512 keeps its ratio: 512 × 900 / 1200 = 384. The
    // size is the same in both cases, so the format tells who made it: PNG comes from the page,
    // WebP from the server.
    await expect
        .poll(() => sharp(user('ben').picture?.content).metadata())
        .toMatchObject({format, width: 512, height: 384, hasAlpha: true});
});

test('marks the username that the server has refused, until it is corrected', async () => {
    const page = await app.signIn('ben');
    await openSettingsDrawer(page);
    await page.getByTestId('settings_sidebar.edit_profile').click();
    await page.getByLabel('Username').fill('ada');
    await page.getByTestId('edit_profile.save.button').click();
    const refused = page.locator('[aria-invalid=true]');
    // Both conditions have to hold for the same element, so the mark must be on the username. The
    // count then rules out a second marked field.
    await refused.and(page.getByLabel('Username')).waitFor();
    expect(await refused.count()).toBe(1);
    // Nothing is saved here: changing the refused name has to be enough to remove the mark.
    await page.getByLabel('Username').fill('ben.ortiz');
    await refused.waitFor({state: 'detached'});
});
