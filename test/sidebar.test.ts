/*
 * Drives the chat app in a real browser as the user ada and checks where channel rows, keyboard
 * focus and typed text end up. The tests change the server's data directly through its rule
 * functions: what is written before `signIn` is there when the page loads, and what is written
 * afterwards has to reach the open page by itself. A test usually waits for a visible sign that
 * the change has arrived, such as a number on a row, and only then compares positions or text,
 * because an earlier comparison would pass without proving anything. The app's controls hold back,
 * release or fail single requests, which opens the gaps in which typing or clicking could go
 * wrong.
 */
import type {Locator, Page} from 'playwright-core';
import {expect, onTestFinished, test} from 'vitest';
import type {ChannelRecord} from '@/model/channels/types';
import {byName} from '../server/chat/by_name';
import {getMember} from '../server/chat/rules/channels/channel_access';
import {joinChannel} from '../server/chat/rules/channels/channel_members';
import {createChannel} from '../server/chat/rules/channels/channels';
import {createGroupChannel} from '../server/chat/rules/channels/conversations';
import {viewChannel} from '../server/chat/rules/channels/reading';
import {createPost} from '../server/chat/rules/posts/posts';
import {joinTeam} from '../server/chat/rules/teams';
import {createUser} from '../server/chat/rules/users/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';
import {openDrawer, waitForAnimations, waitForChannel} from './support/drawer';
import {createTouch, touchDown} from './support/touch';

/**
 * The app starts once, while the module loads, and all tests below use it. A changed setting or a
 * running timer can therefore reach into later tests, which is why such things are undone with
 * `onTestFinished`.
 */
const app = await startApp({serviceWorkers: 'block'});
/**
 * These look a record up at the time of the call. A test can ask for `channel('room-12')` after
 * creating it, or poll `user('ada')` until a change shows.
 */
const {channel, user} = byName(app.chat);

/**
 * The sidebar's breakpoint lies between these two widths: at 1280 it is in the page, at 600 it is
 * removed from it.
 */
const WIDE = {width: 1280, height: 800};
const NARROW = {width: 600, height: 800};

test('the channel sidebar is beside the channel while the window is wide and the user wants it', async () => {
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    const sidebar = page.getByRole('navigation', {name: 'Channels and teams'});
    const textBox = page.getByTestId('channel.post_draft.post.input');
    // Matches only while the text box has the focus, so waiting for this locator is the check that
    // the focus has arrived there.
    const focusedTextBox = textBox.and(page.locator(':focus'));

    await sidebar.getByText('Budget').click();
    await waitForChannel(page, 'Budget');
    // Planning is opened through the search and not from the list, because the typed "plan" is the
    // edit that the undo keys below could wrongly bring back.
    await sidebar.getByRole('searchbox').click();
    await page.keyboard.type('plan');
    await sidebar.getByText('Planning').click();
    await waitForChannel(page, 'Planning');
    // A closed drawer is updated only every ten seconds, so one of the two numbers would appear too late.
    // The app may still be marking Budget as read, which it has just left.
    for (const name of ['off-topic', 'town-square']) {
        createPost(app.chat, user('ben'), {channel_id: channel(name).id, message: '@ada look!'});
        // The second post is written only after the first number has appeared. If that happened at
        // a ten-second update, the next one would be about ten seconds away, which is more than
        // 9000 ms. The limit has to stay below the interval for this to work.
        await sidebar
            .getByTestId(`channel_item.${channel(name).id}`)
            .getByText('1')
            .waitFor({timeout: 9000});
    }

    await focusedTextBox.waitFor();
    // There is nothing to undo here. Chromium could also undo the search, and move the focus there.
    await page.keyboard.press('ControlOrMeta+z');
    await page.keyboard.press('ControlOrMeta+z');
    // The sentence is typed in two halves, with no wait between the resize and the second half.
    // The text is complete only if both the draft and the focus survive the change of layout.
    await page.keyboard.type('Half a ');
    await page.setViewportSize(NARROW);
    await page.keyboard.type('sentence');
    await sidebar.waitFor({state: 'detached'});
    expect(await focusedTextBox.inputValue()).toBe('Half a sentence');
    await page.setViewportSize(WIDE);
    await sidebar.waitFor();

    // F6 goes round in a circle: from the text box to the current channel's row, then to the main
    // area, then back to the text box. Each stop is awaited before the next press, as a press
    // during a move of the focus would start from the wrong place.
    await page.keyboard.press('F6');
    await sidebar.locator('[aria-current=page]:focus').waitFor();
    await page.keyboard.press('F6');
    await page.locator('main:focus').waitFor();
    await page.keyboard.press('F6');
    await focusedTextBox.waitFor();
    // The keyboard passes the search field on the way to what the search replaces.
    await sidebar.getByRole('searchbox').focus();
    await sidebar.getByRole('button', {name: 'Cancel'}).waitFor();
    await page.keyboard.press('Shift+Tab');
    await page.keyboard.press('Shift+Tab');
    await sidebar.getByTestId('switch_teams.button').and(page.locator(':focus')).waitFor();
    // Two steps forward undo the two steps back. The button for adding channels must still be
    // there, which shows that focus from the keyboard alone doesn't replace the list. The click
    // that follows does replace it.
    await page.keyboard.press('Tab');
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
    // The reload shows that the setting is stored and not just held by the page. From here on the
    // wide window works like a narrow one: the channels are in a drawer, and the sidebar leaves
    // the page once a channel is chosen.
    await page.reload();
    await openDrawer(page);
    await sidebar.getByText('Budget').click();
    await waitForChannel(page, 'Budget');
    await sidebar.waitFor({state: 'detached'});
});

/** Adds a row to Ada's unread channels. */
function writeToNewGroup(username: string) {
    // The group consists of Ben, Ada and the given user, so callers that name different people get
    // different groups. Ben writes the message, because one of Ada's own would not be unread for
    // her.
    const {id: channel_id} = createGroupChannel(app.chat, user('ben'), [user('ada'), user(username)]);
    createPost(app.chat, user('ben'), {channel_id, message: 'Hello'});
}

test('a tap opens the channel that was touched if a new one moves it before the finger lifts', async () => {
    const page = await app.signIn('ada', {viewport: WIDE});
    const row = page.getByRole('navigation').getByText('Budget', {exact: true});
    const getTop = async () => (await row.boundingBox())?.y;
    // The finger stays down until `lift` is called, so the list can change in the middle of the
    // tap.
    const lift = await touchDown(row);
    const before = await getTop();
    writeToNewGroup('gil');
    // The finger may lift only after the row has really moved. Lifted earlier, it would still be
    // above Budget, and the test would pass even if the app looked only at where the touch ends.
    await expect.poll(getTop).not.toBe(before);
    await lift();
    await waitForChannel(page, 'Budget');
});

test('on a tablet, a mention moves its channel up after a while, also if messages keep arriving', async () => {
    const [budget, planning, offTopic] = [channel('budget'), channel('planning'), channel('off-topic')];
    // Reading all three first gives them no number at the start, so the "1" awaited below can only
    // come from the new mention.
    for (const read of [budget, planning, offTopic]) {
        viewChannel(app.chat, user('ada'), read);
    }
    const write = (channel_id: string, message: string) => createPost(app.chat, user('ben'), {channel_id, message});
    const page = await app.signIn('ada', {viewport: WIDE});
    const list = page.getByTestId('main_sidebar.channels');
    const row = list.locator('li', {hasText: 'Off-Topic'});
    const before = await row.boundingBox();
    write(offTopic.id, '@ada Snow!');
    await row.getByText('1').waitFor();
    // The number appears at once, but the row must not move yet: a user may be about to tap it.
    expect(await row.boundingBox()).toEqual(before);

    // Each message changes the order of the unread channels.
    const ids = [budget.id, planning.id];
    // `reverse` changes the array in place, so the calls alternate: the first one turns [budget,
    // planning] into [planning, budget] and writes to Planning, the second one turns it back and
    // writes to Budget.
    const talk = setInterval(() => write(ids.reverse()[0] ?? '', 'Snow!'), 1000);
    onTestFinished(() => clearInterval(talk));
    // Messages keep coming every second during this wait. If each of them restarted the delay
    // before the list is sorted, Off-Topic would never get to the first place.
    await list.locator('[data-index="1"]', {hasText: 'Off-Topic'}).waitFor();
});

test('a mention behind a menu stays unread until the menu closes, and its channel keeps its place', async () => {
    const [budget, offTopic, planning] = [channel('budget'), channel('off-topic'), channel('planning')];
    const write = ({id}: ChannelRecord, message: string) =>
        createPost(app.chat, user('ben'), {channel_id: id, message}).message;
    // Written before the channels are marked as read, so this post is already read when the page
    // opens. Its text serves to find the post to right-click.
    const message = write(offTopic, 'Is it cold outside?');
    for (const read of [budget, offTopic, planning]) {
        viewChannel(app.chat, user('ada'), read);
    }
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    const rows = page.getByTestId('main_sidebar.channels').locator('li');
    const row = rows.filter({hasText: 'Off-Topic'});
    const post = page.getByRole('article').filter({hasText: message});
    const openMenu = async () => {
        await post.click({button: 'right'});
        await page.getByText('Copy Text', {exact: true}).waitFor();
        // The menu's text shows only that the menu is drawn. `inert` shows that the docked sidebar
        // behind it no longer takes input, and a message written before that could arrive while
        // the channel was not yet covered.
        await page.locator('.nav-menu[data-docked][inert]').waitFor();
    };
    await row.click();
    await openMenu();
    const before = await rows.allTextContents();
    write(offTopic, '@ada Snow!');
    write(budget, '@ada Snow!');
    // `$&` stands for the whole match, so "Off-Topic" becomes "Off-Topic1" and "Budget" becomes
    // "Budget1", while other rows stay as they are. Comparing the whole array also checks the
    // order. Off-Topic gets a number although it is the open channel, because the menu covers it.
    await expect
        .poll(() => rows.allTextContents())
        .toEqual(before.map(text => text.replace(/^(?:Off-Topic|Budget).*/, '$&1')));
    await page.keyboard.press('Escape');
    await page.locator('[data-index="1"]', {hasText: 'Budget'}).waitFor();
    // The exact text has no number at its end: with the menu closed, the user sees the open
    // channel again and the mention counts as read.
    expect(await row.textContent()).toBe('Off-Topic');
    // The page tells the server separately, so the count there can fall a little later than the
    // number disappears.
    await expect.poll(() => getMember(app.chat, offTopic.id, user('ada').id).mention_count).toBe(0);

    // After a menu above a thread, the channel is still covered.
    await post.click();
    await page.locator('[data-screen=Thread]').waitFor();
    await openMenu();
    write(planning, '@ada Snow!');
    await rows.filter({hasText: 'Planning1'}).waitFor();
    await page.keyboard.press('Escape');
    await page.locator('[data-index="1"]', {hasText: 'Planning'}).waitFor();
});

test('the list of channels stays at the unread ones after one was read', async () => {
    const [ada, ben] = [user('ada'), user('ben')];
    const {team_id} = channel('planning');
    // Twenty rooms make the list longer than the screen, which the scrolling below needs. They are
    // joined and read, so that only the chosen ones become unread.
    const rooms = Array.from({length: 20}, (_, index) =>
        createChannel(app.chat, ben, {team_id, type: 'O', name: `room-${index}`, display_name: `Room ${index}`}),
    );
    for (const room of rooms) {
        joinChannel(app.chat, ada, room);
        viewChannel(app.chat, ada, room);
    }
    // Seven channels become unread: Room 0 to Room 4, Room 12 and Budget.
    for (const {id} of [...rooms.slice(0, 5), channel('room-12'), channel('budget')]) {
        createPost(app.chat, ben, {channel_id: id, message: 'Hello'});
    }
    const page = await app.signIn('ada');
    // The last one moves to just below the visible rows.
    for (const name of ['Budget', 'Room 4', 'Room 12']) {
        await openDrawer(page);
        await page.getByRole('navigation').getByText(name).click();
        await waitForChannel(page, name);
    }
    const list = page.getByTestId('main_sidebar.channels');
    const getOffset = () => list.evaluate(element => element.scrollTop);
    // A channel that was read leaves the unread ones and its row moves down. The list must not
    // scroll along with it, or the remaining unread channels would be out of view.
    expect(await getOffset()).toBe(0);

    // The section's header stays at the top.
    await openDrawer(page);
    await list.evaluate(element => element.scrollTo({top: element.scrollHeight}));
    const header = list.getByRole('button', {name: 'Add Channels: CHANNELS'});
    await header.waitFor();
    // Screen readers go on from there to the section's first channel.
    const getIndex = async (row: Locator) => Number(await row.getAttribute('data-index'));
    const row = list.locator('li', {has: page.getByRole('button', {name: 'Add Channels: CHANNELS'})});
    // The row that follows in the document must also be the next one by index. A header that
    // sticks to the top but stands elsewhere in the document would pass the check above and fail
    // here.
    expect(await getIndex(row.locator('xpath=following-sibling::li[1]'))).toBe((await getIndex(row)) + 1);

    // The rows in view stay when a new one appears above them, so that a tap meets the right one.
    await list.evaluate(element => element.scrollTo({top: 400}));
    const target = list.getByText('Room 13');
    // Is in view already. This waits until the list has rendered its rows again.
    await target.scrollIntoViewIfNeeded();
    const before = await target.boundingBox();
    const offset = await getOffset();
    writeToNewGroup('lena');
    // The new row is inserted above the visible ones, so the list has to scroll down by as much as
    // it grew. Waiting for the larger offset makes sure that the row has arrived before the
    // positions are compared.
    await expect.poll(getOffset).toBeGreaterThan(offset);
    expect(await target.boundingBox()).toEqual(before);

    // The list removes the row under the finger, and the next tap still opens a channel.
    await list.evaluate(element => element.scrollTo({top: 0}));
    const swipe = await createTouch(page, 50);
    await swipe([150, 700, 150, 20]);
    await list.getByText('Room 15').tap();
    await waitForChannel(page, 'Room 15');

    // A tap that stops the moving list presses no row, but the browser takes the next one for the second of a double tap.
    await openDrawer(page);
    // Events are dispatched directly, as a real tap would always hit a row here. The first click
    // has the list itself as its target, and `detail: 2` is the click count that a browser reports
    // for the second click of a double click.
    await list.dispatchEvent('click');
    await list.getByText('Room 14').dispatchEvent('click', {detail: 2});
    await waitForChannel(page, 'Room 14');
});

test('a category that opens below its heading at the top of the list shows its first channels', async () => {
    const page = await app.signIn('ada');
    await openDrawer(page);
    const list = page.getByTestId('main_sidebar.channels');
    const heading = list.getByRole('button', {name: 'CHANNELS', exact: true});
    await heading.click();
    const firstChannel = list.getByText('Budget');
    await firstChannel.waitFor({state: 'detached'});
    // So low a window leaves something to scroll even while the category is closed.
    await page.setViewportSize({width: 390, height: 220});
    const getTop = async (row: Locator) => (await row.boundingBox())?.y ?? 0;
    const distance = (await getTop(heading)) - (await getTop(list));
    // One pixel further, so that the heading sticks to the top.
    await list.evaluate((element, top) => element.scrollBy({top}), distance + 1);
    await expect.poll(() => getTop(heading)).toBe(await getTop(list));
    // Before a click, playwright would scroll the list again.
    await heading.press('Enter');
    await firstChannel.waitFor();
    // The lower edge of the heading is the limit. A channel that starts above it would be hidden
    // behind the heading that sticks there.
    const {y = 0, height = 0} = (await heading.boundingBox()) ?? {};
    expect(await getTop(firstChannel)).toBeGreaterThan(y + height);
});

test('a new conversation replaces the thread that is open beside the sidebar', async () => {
    const {id: channel_id} = channel('town-square');
    createPost(app.chat, user('ben'), {channel_id, message: 'Who waters the plants?'});
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    await page.getByText('Who waters the plants?').click();
    await page.locator('[data-screen=Thread]').waitFor();
    await page
        .getByRole('button', {name: /^Add Channels/})
        .first()
        .click();
    await page.getByText('New Conversation').click();
    await page.getByRole('checkbox', {name: '@ben'}).click();
    await page.getByRole('button', {name: 'Start'}).click();
    await page.locator('[data-screen=Thread]').waitFor({state: 'detached'});
    await page.getByPlaceholder('Write to Ben Ortiz').waitFor();
});

/** Types a name into "Find channel" at a laptop. */
async function findPerson(name: string): Promise<Page> {
    // The page is returned right after the typing, with the focus still in the search field and
    // without waiting for results. Callers have to wait for the row that they need.
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    await page.getByRole('searchbox').click();
    await page.keyboard.type(name);
    return page;
}

test('finds every member of the team if the user can message only those', async () => {
    app.controls.changeConfig({RestrictDirectMessage: 'team'});
    onTestFinished(() => app.controls.changeConfig({RestrictDirectMessage: 'any'}));
    const {team} = byName(app.chat);
    joinTeam(app.chat, createUser(app.chat, {username: 'hana', password: PASSWORD}), team('alpha'));
    // A larger team's members are not all on the first page.
    app.controls.hold('GET /users');
    const page = await findPerson('hana');
    await page.getByRole('navigation').getByText('hana').waitFor();
});

test('a channel that was found stays in its place when it becomes unread', async () => {
    const {id: channel_id} = channel('budget');
    viewChannel(app.chat, user('ada'), channel('budget'));
    const page = await findPerson('t');
    const row = page.getByTestId('main_sidebar.search_results').getByTestId(`channel_item.${channel_id}`);
    // People are found for "t" too, as in "Ben Ortiz". The position is measured after they have
    // appeared, because their arrival could itself move the row.
    await page.getByRole('navigation').getByText('@ben').waitFor();
    const before = await row.boundingBox();
    createPost(app.chat, user('ben'), {channel_id, message: '@ada Look!'});
    await row.getByText('1').waitFor();
    expect(await row.boundingBox()).toEqual(before);
});

test('what is typed while the server opens a conversation goes there, not to the current channel', async () => {
    const page = await findPerson('cleo');
    app.controls.hold('POST /channels/direct');
    await page.getByRole('navigation').getByText('@cleo').click();
    // Typing starts only after the focus has left the search field, or "Hi" would simply extend
    // the search.
    await page.getByRole('searchbox', {name: 'Find channel'}).and(page.locator(':not(:focus)')).waitFor();
    await page.keyboard.type('Hi');
    const textBox = page.getByTestId('channel.post_draft.post.input');
    // While the request is held, no text box is in the page, so the keys pressed so far have to be
    // kept somewhere until the conversation opens.
    await textBox.waitFor({state: 'detached'});
    app.controls.release('POST /channels/direct');
    await page
        .getByPlaceholder(/^Write to Cleo/)
        .and(page.locator(':focus'))
        .waitFor();
    await expect.poll(() => textBox.inputValue()).toBe('Hi');
    await page.getByRole('navigation').getByText('Town Square').click();
    await waitForChannel(page, 'Town Square');
    expect(await textBox.inputValue()).toBe('');
});

test('what is typed right after opening the search goes there', async () => {
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    await page.getByRole('button', {name: 'Channel Search'}).click();
    // Nothing waits for the search field here: the keys follow the click at once, as from a fast
    // user.
    await page.keyboard.type('seeds');
    await expect.poll(() => page.getByTestId('search.search_bar.search.input').inputValue()).toBe('seeds');
    expect(await page.getByTestId('channel.post_draft.post.input').inputValue()).toBe('');
});

test('a short form takes what is typed as soon as it is chosen, and Enter presses its button', async () => {
    const {id} = createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message: 'Lift off!'});
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    await page.locator(`[data-item="${id}"]`).click({button: 'right'});
    await page.getByRole('button', {name: 'Add Reaction'}).click();
    await page.keyboard.type('sun', {delay: 60});
    await page.getByText(':sun_with_face:', {exact: true}).waitFor();
    // This completes "sun" to "sunflower" in one step, and Enter follows at once. The reaction
    // must come from the whole text, not from the results still shown for "sun", such as
    // :sun_with_face:.
    await page.keyboard.insertText('flower');
    await page.keyboard.press('Enter');
    await page.getByRole('button', {name: 'sunflower, 1'}).waitFor();

    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Set a Status').click();
    await page.keyboard.type('At lunch', {delay: 60});
    await expect.poll(() => page.getByTestId('custom_status.input').inputValue()).toBe('At lunch');
    await page.keyboard.press('Enter');
    // Typing goes on right after Enter, while the form may still be closing. The text has to end
    // up in the message box, with none of it in the status.
    await page.keyboard.type('Back soon. ', {delay: 60});
    await expect.poll(() => user('ada').props?.customStatus).toContain('At lunch');
    const message = page.getByTestId('channel.post_draft.post.input');
    await expect.poll(() => message.inputValue()).toBe('Back soon. ');

    await page
        .getByRole('button', {name: /^Add Channels/})
        .first()
        .click();
    await page.getByText('Create', {exact: true}).click();
    await page.keyboard.type('Summer party', {delay: 60});
    const name = page.getByTestId('edit_channel_info.name.input');
    await expect.poll(() => name.inputValue()).toBe('Summer party');
    await page.keyboard.press('Enter');
    // Typed before the new channel is known to be open. The text must wait for that channel's box
    // and not become a draft in the previous channel.
    await page.keyboard.type('Welcome!', {delay: 60});
    await waitForChannel(page, 'Summer party');
    await expect.poll(() => message.inputValue()).toBe('Welcome!');

    await page.getByTestId('channel.nav_bar.title').click();
    await page.getByText('Edit Channel').click();
    await name.and(page.locator(':focus')).waitFor();
    expect(await name.inputValue()).toBe('Summer party');
    // Without a change, there is nothing to save.
    await name.press('Enter');
    // The form is still open after the first Enter. The name must be selected in it, since
    // otherwise the typing would give a mixture like "Summer partyGarden party".
    await page.keyboard.type('Garden party');
    await page.keyboard.press('Enter');
    await waitForChannel(page, 'Garden party');

    await page.getByTestId('channel_info.edit_channel.action').click();
    const header = page.getByTestId('edit_channel_info.header.input');
    await header.click();
    await page.keyboard.type('Bring');
    // The failed request keeps the form open after the click on its button. The focus then has to
    // return to the header, behind "Bring", for the rest of the text to fit on.
    app.controls.fail('PUT /channels/:id/patch');
    await page.getByTestId('edit_channel.save.button').click();
    await page.getByTestId('edit_channel_info.error.text').waitFor();
    // The rest must not replace the name.
    await page.keyboard.type(' cake');
    await expect.poll(() => header.inputValue()).toBe('Bring cake');
});

test('people stay in their places in the list while the user chooses several', async () => {
    const page = await app.signIn('ada', {viewport: {width: 390, height: 500}});
    await openDrawer(page);
    await page
        .getByRole('button', {name: /^Add Channels/})
        .first()
        .click();
    await page.getByText('New Conversation').click();
    const [ben, cleo] = ['@ben', '@cleo'].map(name => page.getByRole('checkbox', {name})) as [Locator, Locator];
    // Playwright scrolls to an element before it acts on it. Hovering does this ahead of the
    // measurement, so that the click afterwards causes no scrolling that would look like a moved
    // row.
    await ben.hover();
    const before = await cleo.boundingBox();
    await ben.click();
    // The chosen person appears here as a removable entry, which takes up room and could push the
    // list down. The comparison makes sense only once it is shown.
    await page.getByRole('button', {name: 'Remove: Ben Ortiz'}).waitFor();
    expect(await cleo.boundingBox()).toEqual(before);
});

test('a text that the user began to type as an alert opened doesn’t close it', async () => {
    const page = await findPerson('gil');
    app.controls.fail('POST /channels/direct');
    await page.getByRole('navigation').getByText('@gil').click();
    const alert = page.getByRole('alertdialog');
    await alert.waitFor();
    // The space in this text matters: on a focused button, a space is a press and would close the
    // alert. The click below can succeed only if the alert is still open.
    await page.keyboard.type('Hi Gil');
    await alert.getByRole('button').click();
    expect(await page.getByTestId('channel.post_draft.post.input').inputValue()).toBe('');
});

test('a slow typist loses no word while the server opens a conversation', async () => {
    const page = await findPerson('gil');
    app.controls.hold('POST /channels/direct');
    await page.getByRole('navigation').getByText('@gil').click();
    await page.getByRole('searchbox', {name: 'Find channel'}).and(page.locator(':not(:focus)')).waitFor();
    // After such a pause, a space could also be meant for the focused button.
    await page.keyboard.type('a b', {delay: 600});
    app.controls.release('POST /channels/direct');
    await page.getByPlaceholder(/^Write to Gil/).waitFor();
    // Both letters and the space were typed while the request was held. The space must arrive as
    // text and must not have pressed a button.
    await expect.poll(() => page.getByTestId('channel.post_draft.post.input').inputValue()).toBe('a b');
});

test('channels keep their places while the drawer is open, and are in order when it opens again', async () => {
    viewChannel(app.chat, user('ada'), channel('budget'));
    const page = await app.signIn('ada');
    await openDrawer(page);
    const list = page.getByTestId('main_sidebar.channels');
    const row = list.locator('li', {hasText: 'Budget'});
    const before = await row.boundingBox();
    createPost(app.chat, user('ben'), {channel_id: channel('budget').id, message: '@ada Snow!'});
    await row.getByText('1').waitFor();
    expect(await row.boundingBox()).toEqual(before);
    // Going back closes the drawer, which allows the list to be sorted again.
    await page.goBack();

    const badge = page.getByTestId('main_sidebar_drawer.button.badge');
    const mentions = Number(await badge.textContent());
    createPost(app.chat, user('ben'), {channel_id: channel('off-topic').id, message: '@ada Ice!'});
    // If the badge showed 1, this waits for 2. The mention has then reached the page before the
    // drawer opens, and Off-Topic has to come first, ahead of the older mention in Budget.
    await badge.getByText(`${mentions + 1}`).waitFor();
    await openDrawer(page);
    await list.locator('[data-index="1"]', {hasText: 'Off-Topic'}).waitFor();
});

test('Enter opens the first result for what was typed, not for an earlier text', async () => {
    const page = await findPerson('b');
    // The result for "b" must be on screen first. It is the wrong answer that Enter could still
    // pick after the text has become "budget".
    await page.getByTestId('main_sidebar.search_results').getByText('Ben Ortiz', {exact: true}).waitFor();
    await page.keyboard.insertText('udget');
    await page.keyboard.press('Enter');
    await waitForChannel(page, 'Budget');
    await page.keyboard.type('Paid');
    await expect.poll(() => page.getByTestId('channel.post_draft.post.input').inputValue()).toBe('Paid');
});

test('a click opens the channel at which the mouse was aimed when a message arrived', async () => {
    const [ada, ben] = [user('ada'), user('ben')];
    const {team_id} = channel('planning');
    const pond = createChannel(app.chat, ben, {team_id, type: 'O', name: 'pond', display_name: 'Pond'});
    joinChannel(app.chat, ada, pond);
    viewChannel(app.chat, ada, pond);
    const page = await app.signIn('ada', {viewport: WIDE, isMobile: false, hasTouch: false});
    const sidebar = page.getByRole('navigation');
    const {x = 0, y = 0} = (await sidebar.getByText('Planning', {exact: true}).boundingBox()) ?? {};
    await page.mouse.move(x, y);
    createPost(app.chat, ben, {channel_id: pond.id, message: '@ada Ice!'});
    await sidebar.getByTestId(`channel_item.${pond.id}`).getByText('1').waitFor();
    // The mouse is pressed at fixed coordinates. Clicking through a locator would look up Planning
    // wherever it is by then, and so would succeed even if the row had moved away from the
    // pointer.
    await page.mouse.down();
    await page.mouse.up();
    await waitForChannel(page, 'Planning');
    // The click shows the current order, and the list stays at its top, where the new message is.
    await sidebar.locator('[data-index="1"]', {hasText: 'Pond'}).waitFor();
    expect(await page.getByTestId('main_sidebar.channels').evaluate(({scrollTop}) => scrollTop)).toBe(0);
});
