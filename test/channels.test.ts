/*
 * Tests how the app moves between teams, channels and the screens around them, with real pages
 * that share one app. Many tests set up a race: a request is held, or a user is removed on the
 * server, while the page goes on receiving keys, clicks or touches. They then check that the input
 * ended up where the user meant it, and that nothing opened, closed or was sent by accident.
 * Server state is read and changed directly through app.chat, and a test that changes the config
 * puts it back.
 */
import type {Page} from 'playwright-core';
import {expect, onTestFinished, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {joinChannel, leaveChannel} from '../server/chat/rules/channels/channel_members';
import {createChannel, updateChannel} from '../server/chat/rules/channels/channels';
import {createGroupChannel} from '../server/chat/rules/channels/conversations';
import {createPost, deletePost} from '../server/chat/rules/posts/posts';
import {joinTeam, leaveTeam} from '../server/chat/rules/teams';
import {getStatus} from '../server/chat/rules/users/statuses';
import {startApp} from './support/app';
import {doubleClick} from './support/double_click';
import {openChannel, openDrawer, waitForChannel} from './support/drawer';
import {activeScreen, openScreen} from './support/open_screen';
import {showPage} from './support/show_page';
import {createTouch} from './support/touch';

const app = await startApp({serviceWorkers: 'block'});
const {channel, team, user} = byName(app.chat);

/** Swipes from the channels to the teams, and opens one. */
async function openTeam(page: Page, name: string): Promise<void> {
    await openDrawer(page);
    // A trial makes all the checks of a tap, such as that the element has stopped moving, but
    // doesn't tap. The swipe has no such checks of its own and would start too early.
    await page.getByTestId('main_sidebar.channels').tap({trial: true});
    const touch = await createTouch(page);
    // The numbers are the start and the end of the movement: from x = 40 to x = 340 at the height
    // 400, so 300 pixels to the right.
    await touch([40, 400, 340, 400]);
    await page.getByTestId(`teams_list.${team(name).id}`).click();
}

test('switches teams and channels, and opens another one when the user is removed', async () => {
    // A user whom the device doesn't know yet.
    channel('books').creator_id = user('lena').id;
    const ada = await app.signIn('ada');
    await openChannel(ada, 'Planning');

    await openTeam(ada, 'beta');
    // The team's channels are not loaded yet.
    await ada.keyboard.type('Hi');
    await waitForChannel(ada, 'Town Square');
    // The test never focuses the box. The letters typed while the team was loading have to be kept
    // for it.
    await expect.poll(() => ada.getByTestId('channel.post_draft.post.input').inputValue()).toBe('Hi');
    // Returning to a team opens the channel that was last open there, here Planning and not Town
    // Square.
    await openTeam(ada, 'alpha');
    await waitForChannel(ada, 'Planning');

    await openDrawer(ada);
    await ada.getByPlaceholder('Find').fill('books');
    await ada.getByRole('navigation').getByText('Books').click();
    await waitForChannel(ada, 'Books');
    await ada.getByText('Beginning of Books').waitFor();
    // Lena is not known to the device, so her name has to be loaded for this text.
    await ada.getByText('created by Lena Roth').waitFor();

    await openDrawer(ada);
    await ada.getByPlaceholder('Find').fill('gil');
    await ada.getByRole('navigation').getByText('@gil').click();
    await waitForChannel(ada, 'gil');
    await ada.getByText('This is the start of your direct message history with gil').waitFor();
    await ada.getByText('This person is a guest').waitFor();

    await openChannel(ada, 'Planning');
    await ada.getByTestId('channel.nav_bar.title').click();
    await ada.getByTestId('channel_info.screen').waitFor();
    // The fourth argument is the person who removes Ada. In the test of the half-written message
    // it is left out, because there the user leaves on another device.
    leaveChannel(app.chat, user('ada'), channel('planning'), user('ben'));
    await ada.getByText('Removed from Planning').waitFor();
    await ada.getByRole('button', {name: 'OK'}).click();
    await waitForChannel(ada, 'Town Square');

    leaveTeam(app.chat, user('ada'), team('alpha'));
    await ada.getByText('Removed from Alpha').waitFor();
    await ada.getByRole('button', {name: 'OK'}).press('Enter');
    await openDrawer(ada);
    await ada.getByPlaceholder('Find').waitFor();
    // count() doesn't wait, so the drawer's search field is awaited first. Otherwise 0 could just
    // mean that the drawer wasn't there yet.
    expect(await ada.getByRole('button', {name: 'Teams', exact: true}).count()).toBe(0);
});

test('returns to the channel before if archived ones are hidden, also if that is Town Square', async () => {
    app.controls.changeConfig({ExperimentalViewArchivedChannels: 'false'});
    // Without "as const", the type would widen from 'O' to any string.
    const details = {team_id: team('alpha').id, type: 'O', name: 'fair', display_name: 'Summer Fair'} as const;
    createChannel(app.chat, user('ben'), details);
    const ben = await app.signIn('ben');
    // The order matters: Town Square is visited right before Summer Fair, so it is the one to
    // return to, and Planning would be wrong.
    for (const name of ['Planning', 'Town Square', 'Summer Fair']) {
        await openChannel(ben, name);
    }
    await ben.getByTestId('channel.nav_bar.title').click();
    await ben.getByText('Archive Channel').click();
    await ben.getByRole('button', {name: 'Yes'}).click();
    await activeScreen(ben, 'ChannelInfo').waitFor({state: 'detached'});
    await waitForChannel(ben, 'Town Square');
    // Ben archived the channel himself, so the message that others get on a removal must not
    // appear.
    expect(await ben.getByText('Removed from Summer Fair').count()).toBe(0);
    app.controls.changeConfig({ExperimentalViewArchivedChannels: 'true'});
});

test('the second tap of a double tap in the drawer opens nothing behind it', async () => {
    const {id: channel_id} = channel('planning');
    // Thirty messages fill the channel behind the drawer, so that a tap which gets through hits
    // one and would open its thread.
    Array.from({length: 30}, (_, index) => createPost(app.chat, user('ben'), {channel_id, message: `Step ${index}`}));
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Planning');
    await openDrawer(ben);
    const row = ben.getByRole('navigation').getByText('Planning', {exact: true});
    // Waits until the row stands still, because the position measured next is used for both taps.
    await row.click({trial: true});
    const {x = 0, y = 0} = (await row.boundingBox()) ?? {};
    // Taps a point and not an element, so nothing is checked or awaited, and the second tap hits
    // whatever is there by then. It is sent 100 ms after the first was sent, not after that one
    // was handled.
    const tap = () => ben.touchscreen.tap(x, y);
    // A busy page answers the first tap so late that another one after it would be a tap of its own.
    await Promise.all([tap(), ben.waitForTimeout(100).then(tap)]);
    await ben.locator('.nav-menu[data-open]').waitFor({state: 'detached'});
    expect(await ben.locator('[data-screen=Thread]').count()).toBe(0);
});

test('a swipe leads from the teams back to the channels, and a tap counts right after a flick', async () => {
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Planning');
    const flick = await createTouch(ben);
    const textBox = ben.getByPlaceholder('Write to');
    // Proves that a tap counts by waiting for the focus, then takes the focus away. Without the
    // blur, the next use could pass on the focus left by this one.
    const tapTextBox = async () => {
        await textBox.tap();
        await textBox.and(ben.locator(':focus')).waitFor();
        await textBox.blur();
    };
    // Beyond the newest message. The channel ignores touches until the drawer has closed.
    await textBox.click({trial: true});
    await flick([195, 650, 195, 100]);
    await tapTextBox();

    await ben.getByRole('article').last().click({button: 'right'});
    const option = ben.getByTestId('post_options.reply');
    await option.tap({trial: true});
    // Swipes 190 pixels down, which closes the options of the message.
    await flick([195, 650, 195, 840]);
    await option.waitFor({state: 'detached'});
    await tapTextBox();

    await openDrawer(ben);
    const channels = ben.getByTestId('main_sidebar.channels');
    await channels.tap({trial: true});
    // The first swipe to the right shows the teams. The next one to the left returns to the
    // channels, and another one to the left closes the drawer. The trials between them check that
    // each step has been reached.
    await flick([40, 400, 340, 400]);
    await ben.getByTestId(`teams_list.${team('beta').id}`).tap({trial: true});
    await flick([300, 400, 40, 400]);
    await channels.tap({trial: true});
    await flick([300, 400, 40, 400]);
    await tapTextBox();
});

test('a double click neither answers the question that it opens, nor presses what is behind one that it closes', async () => {
    const ada = await app.signIn('ada');
    await openChannel(ada, 'Off-Topic');
    await ada.getByTestId('channel.nav_bar.title').click();
    const info = activeScreen(ada, 'ChannelInfo');
    const question = ada.getByRole('alertdialog');
    // The second click would hit the free space around the question, which closes it.
    await doubleClick(info.getByText('Convert to Private Channel'), {position: {x: 1, y: 1}});
    // Closing the question uncovers the option that opened it. The second click must not press
    // that and ask again.
    await doubleClick(question.getByRole('button', {name: 'No'}));
    await question.waitFor({state: 'detached'});
    expect(await info.count()).toBe(1);
    // Read from the server: the channel is still of the type 'O', so the question was never
    // answered with yes.
    expect(channel('off-topic').type).toBe('O');
});

test('a double click presses a switch or its label once, and quick clicks on neighbours or with the keyboard all count', async () => {
    const ada = await app.signIn('ada');
    await openChannel(ada, 'Off-Topic');
    await ada.getByTestId('channel.nav_bar.title').click();
    const favorite = ada.getByRole('switch', {name: 'Favorite'});
    const mute = ada.getByRole('switch', {name: 'Mute channel'});
    // Starts switched off. One press leaves it on, while two would leave it off again, so the
    // state tells how many counted.
    await doubleClick(favorite);
    // Follows at once, without a pause. The protection against double clicks must not swallow a
    // click on another switch.
    await mute.click();
    expect(await favorite.isChecked()).toBe(true);
    expect(await mute.isChecked()).toBe(true);
    // The label belongs to the same switch: from on, one press leads to off, and two would lead
    // back to on.
    await doubleClick(ada.getByText('Favorite'));
    expect(await favorite.isChecked()).toBe(false);
    await mute.press(' ');
    await expect.poll(() => mute.isChecked()).toBe(false);
    // Two quick presses of the space bar both count, so the switch goes from on to off and back to
    // on.
    await mute.press(' ');
    await expect.poll(() => mute.isChecked()).toBe(true);
});

/**
 * Stops the clock by which the app notices a pause in typing, after moving it on by the milliseconds. On a busy machine,
 * the keys of a test can be further apart than those of a person.
 */
const stopClock = (page: Page, pause = 0) =>
    page.evaluate(ms => {
        // Reads the clock that may already be stopped, so repeated calls add up: seven calls with
        // 300 move it on by 2100 ms. Only performance.now() stands still; timers and Date go on.
        const now = performance.now() + ms;
        performance.now = () => now;
    }, pause);

/** Types a letter as an input method does, such as one for Japanese. */
async function compose(page: Page): Promise<void> {
    // Uses the DevTools protocol, since the plain keyboard functions produce no composition.
    const session = await page.context().newCDPSession(page);
    await session.send('Input.dispatchKeyEvent', {type: 'rawKeyDown', key: 'Process', windowsVirtualKeyCode: 229});
    // Leaves the composition open: the character is shown in the box but not yet confirmed.
    await session.send('Input.imeSetComposition', {text: 'か', selectionStart: 1, selectionEnd: 1});
}

test.each<[string, (page: Page) => Promise<void>]>([
    ['the text that the user is typing', page => page.keyboard.type('x')],
    ['a word that the user is correcting', page => page.keyboard.press('Backspace')],
    ['a word that the user is composing', compose],
    ['the next word after a pause', page => page.keyboard.type('x').then(() => stopClock(page, 1600))],
])('%s does not close an alert unread', async (_, type) => {
    joinChannel(app.chat, user('ben'), channel('off-topic'));
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Off-Topic');
    // Stopped before the first key, so that a slow machine adds no pauses between the letters.
    await stopClock(ben);
    await ben.getByPlaceholder('Write to Off-Topic').pressSequentially('This is');
    await ben.evaluate(() => {
        const {showModal} = HTMLDialogElement.prototype;
        // An ordinary function and not an arrow function, because "this" has to be the dialog that
        // is being opened.
        HTMLDialogElement.prototype.showModal = function () {
            showModal.call(this);
            // The next key can be a space, which presses the focused button.
            queueMicrotask(() => (document.activeElement as HTMLElement).click());
        };
    });
    leaveChannel(app.chat, user('ben'), channel('off-topic'), user('ada'));
    const alert = ben.getByRole('alertdialog', {name: 'Removed from Off-Topic'});
    // Typing has to go on while the alert opens.
    while (!(await alert.isVisible())) {
        await type(ben);
    }
    // The rest of the sentence contains three spaces, and none of them may press the button that
    // has the focus.
    await ben.keyboard.type(' for you only');
    await alert.waitFor();
    // A space can begin the next word, even after a long pause. It must not make Enter wait longer.
    for (let press = 0; press < 7; press++) {
        // The seven spaces come 300 ms apart, 2100 ms in all. The clock isn't moved before Enter,
        // so Enter works only if the last space didn't start the waiting again.
        await stopClock(ben, 300);
        await ben.keyboard.press('Space');
    }
    expect(await ben.locator('dialog[open]').count()).toBe(1);
    await ben.keyboard.press('Enter');
    await alert.waitFor({state: 'detached'});
    // None of the letters typed during the change may turn up in the channel that opened instead.
    expect(await ben.getByPlaceholder('Write to Town Square').inputValue()).toBe('');
});

test('touches for the next letters do not close an alert that has closed the keyboard of a phone', async () => {
    joinChannel(app.chat, user('ben'), channel('off-topic'));
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Off-Topic');
    // On a phone, this tap gives the box the focus and brings up the keyboard, which the alert
    // then closes.
    await ben.getByPlaceholder('Write to Off-Topic').tap();
    leaveChannel(app.chat, user('ben'), channel('off-topic'), user('ada'));
    await ben.getByRole('alertdialog', {name: 'Removed from Off-Topic'}).waitFor();
    // Both points are low on the screen, where the keys were a moment ago. Now the touches land
    // outside the alert.
    await ben.touchscreen.tap(60, 800);
    await ben.touchscreen.tap(200, 760);
    expect(await ben.locator('dialog[open]').count()).toBe(1);
});

test('the rest of a half-written message does not go to another channel when its own is lost', async () => {
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Budget');
    await stopClock(ben);
    await ben.getByPlaceholder('Write to Budget').pressSequentially('This is');
    // On another device.
    leaveChannel(app.chat, user('ben'), channel('budget'));
    const otherBox = ben.getByPlaceholder('Write to Town Square');
    // Keeps typing across the change of channel, so that some key is sure to come close to it.
    while (!(await otherBox.isVisible())) {
        await ben.keyboard.type('x');
    }
    for (const letter of ' for you only') {
        // A gap of 300 ms still counts as part of the same sentence, so these letters are dropped,
        // although the new box is already there.
        await stopClock(ben, 300);
        await ben.keyboard.type(letter);
    }
    expect(await otherBox.inputValue()).toBe('');
    // A pause of 600 ms is long enough to begin a new message, and from here on the text is
    // accepted.
    await stopClock(ben, 600);
    await ben.keyboard.type('Hello');
    expect(await otherBox.inputValue()).toBe('Hello');
});

test('a channel stays closed if the user has opened a screen before it is joined', async () => {
    const {id: channel_id, team_id} = channel('planning');
    createChannel(app.chat, user('ada'), {team_id, type: 'O', name: 'pond', display_name: 'Pond'});
    createPost(app.chat, user('ada'), {channel_id, message: 'More in ~pond'});
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Planning');
    // Keeps the request for joining unanswered until it is released, which leaves time to open
    // another screen.
    app.controls.hold('POST /channels/:id/members');
    await ben.getByRole('link', {name: '~Pond'}).click();
    await openScreen(ben, 'Search');
    const field = activeScreen(ben, 'Search').getByRole('searchbox');
    await field.pressSequentially('key');
    // Set up before the release, or the response could arrive unnoticed.
    const joined = ben.waitForResponse(/\/channels\/\w+\/members$/);
    app.controls.release('POST /channels/:id/members');
    await joined;
    await ben.keyboard.type('hole');
    // The second half was typed after the channel had been joined. The full word shows that the
    // field kept both its text and the focus.
    expect(await field.inputValue()).toBe('keyhole');
    expect(await ben.locator('[data-screen=Channel] h1').innerText()).toContain('Planning');
});

test('a group channel keeps its name when its header changes', async () => {
    // A group is named after its other members: Ada sees Ben and Cleo, but not herself. The name
    // therefore depends on who is looking and must survive an update of the channel.
    const group = createGroupChannel(app.chat, user('ben'), [user('ada'), user('cleo')]);
    createPost(app.chat, user('ben'), {channel_id: group.id, message: 'Hungry?'});
    const ada = await app.signIn('ada');
    await openChannel(ada, 'Ben Ortiz, Cleo Marsh');
    updateChannel(app.chat, user('ben'), group, {header: 'Lunch'});
    await ada.getByText('updated the channel header').waitFor();
    await waitForChannel(ada, 'Ben Ortiz, Cleo Marsh');
});

test('a hashtag and the name of a channel lead to their own team', async () => {
    const props = {attachments: [{text: 'More in ~town-square'}]};
    // The message is in a channel of Alpha and mentions Ben, which puts it among his recent
    // mentions, also while Beta is open.
    createPost(app.chat, user('gil'), {channel_id: channel('planning').id, message: '@ben look at #harvest', props});
    const ben = await app.signIn('ben');
    await openTeam(ben, 'beta');
    await activeScreen(ben, 'MainSidebar').waitFor({state: 'detached'});
    await openScreen(ben, 'RecentMentions');
    const link = activeScreen(ben, 'RecentMentions').getByRole('link', {name: '~Town Square'});
    // Both teams have a Town Square. The link has to lead to the one in the team of the message,
    // not in the team that is open.
    expect(await link.getAttribute('href')).toContain('/alpha/');
    await activeScreen(ben, 'RecentMentions').getByRole('link', {name: '#harvest'}).click();
    // The search has to run in Alpha as well, since the message with this hashtag was posted
    // there.
    await activeScreen(ben, 'Search').getByRole('article').filter({hasText: '#harvest'}).waitFor();
});

test('a double click creates only one channel', async () => {
    const ben = await app.signIn('ben');
    const creations: string[] = [];
    ben.on('request', request => {
        // The ending keeps other requests out of the count, such as the one to /channels/direct.
        if (request.method() === 'POST' && request.url().endsWith('/channels')) {
            creations.push(request.url());
        }
    });
    await openDrawer(ben);
    await ben.getByRole('button', {name: 'Add Channels: CHANNELS'}).click();
    await ben.getByText('Create', {exact: true}).click();
    await ben.getByLabel('Name').fill('Harvest');
    await doubleClick(ben.getByTestId('create_channel.create.button'));
    await waitForChannel(ben, 'Harvest');
    // Counted after the new channel has opened, when both clicks have long been made.
    expect(creations).toHaveLength(1);
});

test('an unfinished private channel returns as a private one, and only in its team', async () => {
    const ben = await app.signIn('ben');
    await openScreen(ben, 'CreateChannel');
    await ben.getByRole('radio', {name: 'Private Channel'}).check();
    await ben.getByLabel('Name').fill('Salaries');
    // Leaves the form without creating anything. The name and the chosen type have to be kept for
    // the next time.
    await ben.goBack();
    await openScreen(ben, 'CreateChannel');
    expect(await ben.getByLabel('Name').inputValue()).toBe('Salaries');
    expect(await ben.getByRole('radio', {name: 'Private Channel'}).isChecked()).toBe(true);
    await ben.goBack();
    await openTeam(ben, 'beta');
    await activeScreen(ben, 'MainSidebar').waitFor({state: 'detached'});
    await openScreen(ben, 'CreateChannel');
    // The unfinished channel belongs to Alpha, so the form in Beta starts empty.
    expect(await ben.getByLabel('Name').inputValue()).toBe('');
});

test('the older sidebar offers the name of an unfinished private channel only for a private one', async () => {
    app.controls.changeConfig({EnableLegacySidebar: 'true'});
    // Runs also if the test fails, so the older sidebar doesn't stay on for the tests that follow.
    onTestFinished(() => app.controls.changeConfig({EnableLegacySidebar: 'false'}));
    const ben = await app.signIn('ben');
    const openForm = async (section: string) => {
        await openDrawer(ben);
        await ben.getByRole('button', {name: `Add Channels: ${section}`}).click();
    };
    const name = ben.getByLabel('Name');
    await openForm('PRIVATE CHANNELS');
    await name.fill('Salaries');
    await ben.goBack();
    await openForm('PUBLIC CHANNELS');
    await ben.getByRole('button', {name: 'Create', exact: true}).click();
    // The locator matches only a radio button that is chosen, so the wait is also the check.
    await ben.getByRole('radio', {name: 'Public Channel', checked: true}).waitFor();
    // The name was meant for a private channel and must not be offered where a public one would
    // reveal it.
    expect(await name.inputValue()).toBe('');
    // Twice, because the way to the form of a public channel leads through one more screen, the
    // one with the Create button.
    await ben.goBack();
    await ben.goBack();
    await openForm('PRIVATE CHANNELS');
    await ben.getByRole('radio', {name: 'Private Channel', checked: true}).waitFor();
    expect(await name.inputValue()).toBe('Salaries');
});

test.each([
    ['MoreDirectMessages', 'POST /channels/direct', 'Gil Tan'],
    ['CreateChannel', 'POST /channels', 'Seeds'],
] as const)('the user can go on writing after leaving %s during the request', async (id, route, name) => {
    const ben = await app.signIn('ben');
    await openScreen(ben, id);
    if (id === 'CreateChannel') {
        await ben.getByLabel('Name').fill(name);
    } else {
        await ben.getByRole('checkbox', {name}).click();
    }
    // The answer is held, so the user leaves the screen and starts writing while the request is
    // still open.
    app.controls.hold(route);
    // One expression for both screens, whose buttons have different names.
    await ben.getByRole('button', {name: /^(Start|Create)$/}).click();
    await ben.goBack();
    await ben.locator(`[data-screen=${id}]`).waitFor({state: 'detached'});
    const box = ben.getByPlaceholder('Write to Town Square');
    await box.fill('Who has');
    app.controls.release(route);
    await openDrawer(ben);
    // The new channel has to appear in the list, which shows that the late answer was handled.
    // Only then does it mean something that Town Square is still open and its text unchanged.
    await ben.getByRole('navigation').getByText(name).waitFor();
    await ben.goBack();
    await waitForChannel(ben, 'Town Square');
    expect(await box.inputValue()).toBe('Who has');
});

test('shows the people to add also while a search hides their rows', async () => {
    // Only members of the team can be added to its channels.
    joinTeam(app.chat, user('lena'), team('alpha'));
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Planning');
    await openScreen(ben, 'ChannelAddMembers');
    await ben.getByRole('checkbox', {name: '@cleo'}).click();
    // The search hides the row of Cleo, who is already chosen. Her remove button above the list
    // must still work.
    await ben.getByPlaceholder('Search').fill('lena');
    await ben.getByRole('checkbox', {name: '@lena'}).press('Enter');
    await ben.getByRole('button', {name: 'Remove: Cleo Marsh'}).click();
    await ben.getByRole('button', {name: 'Add', exact: true}).click();
    // The server's own collection, fetched once and asked again by each poll, so this relies on it
    // being changed in place.
    const members = app.chat.db.channelMembers.get(channel('planning').id);
    await expect.poll(() => members?.has(user('lena').id)).toBe(true);
    // Checked after Lena has been added, when the request has been handled. Before that, it would
    // be true in any case.
    expect(members?.has(user('cleo').id)).toBe(false);
});

test('the list of members follows when someone else removes one', async () => {
    const ben = await app.signIn('ben');
    await openChannel(ben, 'Planning');
    await ben.getByTestId('channel.nav_bar.title').click();
    await ben.getByText('Manage Members').click();
    const members = ben.getByTestId('channel_members.screen');
    await members.getByText('@gil').waitFor();
    leaveChannel(app.chat, user('gil'), channel('planning'), user('ada'));
    await members.getByText('@gil').waitFor({state: 'detached'});
    // The others stay in the list: only the removed person's row goes away.
    await members.getByText('@ben').waitFor();
});

test('loads the list of members again if some could not be removed', async () => {
    joinChannel(app.chat, user('cleo'), channel('planning'));
    const page = await app.signIn('ben');
    await openChannel(page, 'Planning');
    await openScreen(page, 'ChannelMembers');
    await page.getByTestId('channel_members.screen').getByText('@cleo').click();
    app.controls.fail('DELETE /channels/:id/members/:user', 403);
    await page.getByRole('button', {name: 'Remove'}).click();
    // Asks for page 0, so the list is loaded again from its start. The wait is set up before the
    // answer Yes, which triggers the requests.
    const reload = page.waitForRequest(/in_channel=.*page=0/);
    await page.getByRole('alertdialog', {name: '@cleo'}).getByRole('button', {name: 'Yes'}).click();
    await reload;
    await page.getByRole('alertdialog').getByText('@cleo').waitFor();
});

test('after choosing somebody, which screen readers announce, the user can type the next name', async () => {
    const ben = await app.signIn('ben', {isMobile: false, hasTouch: false});
    await openChannel(ben, 'Books');
    await ben.getByTestId('channel.nav_bar.title').click();
    await ben.getByText('Add Members').click();
    const people = ben.getByTestId('channel_add_members.screen');
    // The keyboard types into whatever has the focus, so the test waits for the field to get it.
    await people.locator('input:focus').waitFor();
    // The click on a person could take the focus out of the field. The second name arrives there
    // only if the focus has come back.
    for (const name of ['cleo', 'gil']) {
        await ben.keyboard.type(name);
        await people.getByText(`@${name}`).click();
        await ben.getByRole('log').getByText(name).waitFor();
    }
});

test('a mouse wheel reaches all options of a message, which close when it is deleted', async () => {
    // A window of only 400 pixels in height doesn't have room for all the options, so they have to
    // scroll.
    const ben = await app.signIn('ben', {viewport: {width: 390, height: 400}});
    await openChannel(ben, 'Planning');
    const post = createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: 'The small one.'});
    await ben.getByText('The small one.').click({button: 'right'});
    const lastOption = ben.getByTestId('post_options.delete');
    await lastOption.waitFor();
    // A wheel scrolls what is under the pointer, so the pointer has to be over the options first.
    await ben.mouse.move(195, 300);
    const turnWheel = async () => {
        await ben.mouse.wheel(0, 100);
        return (await lastOption.boundingBox())?.y;
    };
    // Each poll turns the wheel by another 100 and reads the upper edge of the last option, until
    // that is at least partly in view, above 360 of 400 pixels.
    await expect.poll(turnWheel).toBeLessThan(360);
    deletePost(app.chat, post);
    await lastOption.waitFor({state: 'detached'});
});

test('shows a lost connection until it is back', async () => {
    const ben = await app.signIn('ben');
    const getStatusBar = (text: string) => ben.getByTestId('network_indicator').getByText(text);
    await ben.context().setOffline(true);
    await getStatusBar('No internet connection').waitFor();
    await ben.context().setOffline(false);
    await getStatusBar('No internet connection').waitFor({state: 'hidden'});

    // Refuses new sockets before dropping the old one. The other way round, the app could connect
    // again before the message appears.
    app.controls.refuseSockets(true);
    app.controls.dropSockets('ben');
    await getStatusBar('Connecting...').waitFor();
    app.controls.refuseSockets(false);
    // Both waits begin together, so the announcement isn't missed while the test is still waiting
    // for the bar to disappear.
    await Promise.all([
        getStatusBar('Connecting...').waitFor({state: 'hidden'}),
        // For screen readers.
        ben.getByRole('log').getByText('Connected').waitFor(),
    ]);

    // On a dead line, a socket neither opens nor fails.
    await ben.evaluate(() => {
        Object.assign(window, {WebSocket: class extends EventTarget {}});
    });
    // The clock is replaced before the page returns to the foreground, so that the timer for the
    // new connection can be moved on by the test.
    await ben.clock.install();
    await showPage(ben, 'hidden');
    await showPage(ben, 'visible');
    await ben.clock.fastForward(8000);
    await getStatusBar('Connecting...').waitFor();
});

test('a user with the app in the background is offline', async () => {
    const gil = await app.signIn('gil');
    // Asks the server and not the page, since this is what other users would get to see.
    const status = () => getStatus(app.chat, user('gil').id).status;
    await expect.poll(status).toBe('online');
    await showPage(gil, 'hidden');
    await expect.poll(status).toBe('offline');
    await showPage(gil, 'visible');
    await expect.poll(status).toBe('online');
});

test('loads messages again when the server is back', async () => {
    const ben = await app.signIn('ben');
    const posts = '**/channels/*/posts?*';
    const breakServer = () => ben.route(posts, route => route.fulfill({status: 500, body: '{}'}));
    // Removes the handler by the same pattern with which it was added, so both have to use this
    // constant.
    const repairServer = () => ben.unroute(posts);

    await openChannel(ben, 'Planning');
    await ben.getByText('I booked the large room.').waitFor();
    await breakServer();
    // Books has no messages on the device yet, so the error takes the place of the whole list.
    await openChannel(ben, 'Books');
    await ben.getByText('Messages could not be loaded.').waitFor();
    await repairServer();
    // Nothing is pressed in between: the app has to try again by itself.
    await ben.getByText('Beginning of Books').waitFor();

    await breakServer();
    await openChannel(ben, 'Planning');
    // Planning was loaded before, so its messages stay readable and only a bar reports the
    // failure.
    await ben.getByText('I booked the large room.').waitFor();
    const retryBar = ben.getByRole('button', {name: 'Fetching messages failed.'});
    await retryBar.waitFor();
    await repairServer();
    await retryBar.waitFor({state: 'hidden'});
});
