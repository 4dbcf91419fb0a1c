/*
 * Drives the message composer of a chat client in a browser with Playwright and compares what the
 * page shows with what has reached the chat server. One app is started for all tests, and each
 * test signs in a page of its own, writes through the real controls, and often reads `app.chat`
 * directly to see what was stored. Posts and files stay in that chat from one test to the next, so
 * the message texts that get counted differ between tests. Some tests also create posts there or
 * use `app.controls` to make requests fail or wait. Locators are evaluated at each use, so the
 * same helpers go on working after a reload.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {addReaction} from '../server/chat/rules/posts/reactions';
import {startApp} from './support/app';
import {coverPage} from './support/cover_page';
import {doubleClick} from './support/double_click';
import {waitForBackSteps} from './support/wait_for_back_steps';

/**
 * Playwright's request routing doesn't see requests that a service worker takes over, and one test
 * below aborts an upload through `route`.
 */
const app = await startApp({serviceWorkers: 'block'});
/**
 * These look up server records by their lower-case names, such as `planning`, while `openChannel`
 * needs the name as displayed, `Planning`.
 */
const {channel, user} = byName(app.chat);

/**
 * The prefix `channel.` matters: an open thread has a text box of its own,
 * `thread.post_draft.post.input`, while the channel's box can still be in the page behind it.
 */
const messageField = (page: Page) => page.getByTestId('channel.post_draft.post.input');
/**
 * A string matches any part of the accessible name and ignores case. Pass an anchored pattern
 * where another button's name could contain the same words.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', {name});
/**
 * Without the anchor, this would also match "Unable to send your message", and Playwright refuses
 * to click when a locator finds two elements.
 */
const send = (page: Page) => button(page, /^Send/);

/** Opens a channel in the sidebar. */
async function openChannel(page: Page, name: string) {
    await page.getByTestId('main_sidebar_drawer.button').click();
    // `exact` keeps a channel from being confused with one whose name merely contains this one.
    await page.getByTestId('main_sidebar.channels').getByText(name, {exact: true}).click();
    // The text box has the same test id in each channel, so its placeholder is what tells that the
    // new channel has replaced the old one. Without this wait, a test could type into the channel
    // it is leaving.
    await page.getByPlaceholder(`Write to ${name}`).waitFor();
}

/** Returns the posts of a channel on the server. */
const getPosts = (name: string) =>
    [...app.chat.db.posts.values()].filter(post => post.channel_id === channel(name).id && !post.type);
/**
 * Compares the whole text, and `getPosts` has already left out posts with a `type`. A result of 1
 * therefore means that the message arrived and was not stored twice.
 */
const countPosts = (name: string, text: string) => getPosts(name).filter(({message}) => message === text).length;

/**
 * Chooses files through the quick action of the composer on top. The contents are made in memory,
 * and an empty string gives a file of zero bytes. Each file is declared as plain text, whatever
 * its name ends in.
 */
async function attachFiles(page: Page, ...files: Array<[name: string, content: string]>) {
    // Not awaited yet: the wait has to be in place before the click, or the event could pass
    // unnoticed.
    const chooser = page.waitForEvent('filechooser');
    // The pattern fits the composers of both the channel and a thread. With a thread open, the
    // last match is the thread's.
    await page
        .getByTestId(/post_draft\.quick_actions\.file_action$/)
        .last()
        .click();
    await (await chooser).setFiles(
        files.map(([name, content]) => ({name, mimeType: 'text/plain', buffer: Buffer.from(content)})),
    );
}

test('keeps a draft for each channel after quick switches and reloads, and sends it once', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await messageField(page).fill('for planning');
    await openChannel(page, 'Budget');
    await messageField(page).fill('for budget');
    // Reloads right after the text was entered, so a draft that is stored late would be lost here.
    await page.reload();
    // The page opens in Budget again after the reload, but the draft may take a moment to appear,
    // hence the poll.
    await expect.poll(() => messageField(page).inputValue()).toBe('for budget');
    await openChannel(page, 'Planning');
    expect(await messageField(page).inputValue()).toBe('for planning');
    await messageField(page).focus();
    // The second click comes when the message is already on its way. It must neither send it again
    // nor take the focus from the text box.
    await doubleClick(send(page));
    // Otherwise, the on-screen keyboard would close.
    await messageField(page).and(page.locator(':focus')).waitFor();
    expect(await messageField(page).inputValue()).toBe('');
    await openChannel(page, 'Budget');
    // The Enter that opens a channel must not send the draft there.
    await messageField(page).press('Enter');
    expect(await messageField(page).inputValue()).toBe('for budget');
    // A click into the text box shows that the user means this draft, so the next Enter does send
    // it.
    await messageField(page).click();
    await messageField(page).press('Enter');
    await expect.poll(() => countPosts('planning', 'for planning')).toBe(1);
    await expect.poll(() => countPosts('budget', 'for budget')).toBe(1);
    // Sent drafts must not come back from storage.
    await page.reload();
    await expect.poll(() => messageField(page).inputValue()).toBe('');
    // The poll above ends as soon as the count is 1. This later look would also find a duplicate
    // that arrived after it.
    expect(countPosts('planning', 'for planning')).toBe(1);
});

test('sends a message from a lift when the network is back, and shows one from a long tunnel as failed', async () => {
    const page = await app.signIn('ada');
    // The fake clock lets minutes pass at once. The reload after it makes the app start with the
    // fake timers.
    await page.clock.install();
    await page.reload();
    await openChannel(page, 'Planning');
    await page.context().setOffline(true);
    // Both waits succeed while the device is offline: the message has to show up and the text box
    // has to be emptied before the server knows about the post.
    const write = async (text: string) => {
        await messageField(page).fill(text);
        await send(page).click();
        await page.getByText(text).waitFor();
        await expect.poll(() => messageField(page).inputValue()).toBe('');
    };
    await write('from the tunnel');
    const failed = button(page, 'Unable to send your message');
    // Five minutes without a network are enough for the first message to be given up.
    await page.clock.fastForward(5 * 60_000);
    await failed.waitFor();
    await write('from the lift');
    // When the network returns, the second message has waited one minute and the first one six.
    // The second goes out without any action, whereas the first needs "Try Again".
    await page.clock.fastForward(60_000);
    await page.context().setOffline(false);
    await expect.poll(() => countPosts('planning', 'from the lift')).toBe(1);
    // This click would throw if two messages were marked as failed, so it also shows that the
    // later one was not.
    await failed.click();
    await button(page, 'Try Again').click();
    await expect.poll(() => countPosts('planning', 'from the tunnel')).toBe(1);
});

test('pastes the names of a copied message as they were typed', async () => {
    const message = 'Ask @cleo and @ben about ~budget.';
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message});
    // Without touch and the mobile layout, the page behaves as on a desktop, where text is
    // selected and copied by keyboard.
    const page = await app.signIn('ada', {isMobile: false, hasTouch: false});
    await page.getByText(/^Ask .* ~Budget/).selectText();
    expect(await page.evaluate(() => String(getSelection()))).toMatch(/^Ask @Cleo .* ~Budget./);
    await page.keyboard.press('ControlOrMeta+C');
    await messageField(page).click();
    await page.keyboard.press('ControlOrMeta+V');
    await expect.poll(() => messageField(page).inputValue()).toBe(message);
});

// The page is in `town-square` after signing in, so no channel is opened first.
test('sends short messages one by one, however quickly the user writes them', async () => {
    const page = await app.signIn('ada');
    await messageField(page).tap();
    for (const text of ['buy', 'sell']) {
        // At 100 milliseconds a key, the second tap on Send follows the first within about half a
        // second. It must count as a tap of its own and not as the rest of a double tap.
        await page.keyboard.type(text, {delay: 100});
        await send(page).tap();
    }
    await page.getByText('sell', {exact: true}).waitFor();
    expect(countPosts('town-square', 'buy')).toBe(1);
});

test('Space and Enter go on with the message after a look at another one by mouse, but press what was reached by key', async () => {
    const post = createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: 'Who has the key?'});
    // One reaction from ben gives the button the name "cake, 1". The click by ada further down
    // turns it into "cake, 2".
    addReaction(app.chat, user('ben'), post, 'cake');
    const page = await app.signIn('ada', {isMobile: false, hasTouch: false});
    await openChannel(page, 'Planning');
    const message = page.getByText('Who has the key?');
    // Waits until the screen has left the page, so that the next keys can't end up in a screen
    // that is still closing.
    const close = async (screen: string) => {
        await page.keyboard.press('Escape');
        await page.locator(`[data-screen=${screen}]`).waitFor({state: 'detached'});
    };
    // Nothing has focused the text box here. Typing alone has to lead there, as it does after each
    // screen closed below.
    await page.keyboard.type('Bring');
    await message.click();
    await page.getByTestId('thread.post_draft.post.input').and(page.locator(':focus')).waitFor();
    await close('Thread');
    await page.keyboard.type(' a pen');
    await message.click({button: 'right'});
    await page.locator('[data-screen=PostOptions]:focus').waitFor();
    await close('PostOptions');
    await page.keyboard.type(' and a');
    await button(page, 'cake, 1').click();
    // The text starts with a space, which would press the reaction button again if the key went to
    // the element that was clicked last.
    await page.keyboard.type(' ruler');
    await button(page, 'Channel Search').click();
    // Tab moves the focus by key inside the search. That must not keep later keys from the message
    // once the search is closed.
    await page.getByRole('searchbox').and(page.locator(':focus')).press('Tab');
    await close('Search');
    await page.keyboard.type(' soon');
    // Adds up the pieces typed between the detours: "Bring", " a pen", " and a", " ruler" and "
    // soon". A key that went elsewhere would leave a gap.
    expect(await messageField(page).inputValue()).toBe('Bring a pen and a ruler soon');
    await button(page, 'cake, 2').click();
    await page.keyboard.press('Enter');
    await expect.poll(() => countPosts('planning', 'Bring a pen and a ruler soon')).toBe(1);

    // Focus that arrives without a mouse click counts as reached by key, so Space now acts on the
    // post and opens its options.
    await page.getByRole('article').filter({has: message}).focus();
    await page.keyboard.press('Space');
    await page.locator('[data-screen=PostOptions]:focus').waitFor();
});

test('leaves alone what is typed into the window of a browser extension', async () => {
    const page = await app.signIn('ada');
    await page.evaluate(() => {
        const extension = document.createElement('div');
        // For listeners outside a shadow root, an event from inside seems to come from the host,
        // here a plain `div`. The page therefore can't tell by the target's tag that the user is
        // typing into a field.
        extension.attachShadow({mode: 'open'}).append(document.createElement('input'));
        extension.id = 'extension';
        extension.style.cssText = 'position: fixed; top: 200px';
        document.documentElement.append(extension);
    });
    // Playwright's CSS selectors look into open shadow roots, so the inner field is found through
    // its host.
    const field = page.locator('#extension input');
    await field.click();
    await page.keyboard.type('is it late');
    expect(await field.inputValue()).toBe('is it late');
});

test('the mention button adds "@" at the end of the text', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('ask ');
    // Puts the caret before the text, so that adding "@" at the caret would give a different
    // result from adding it at the end.
    await messageField(page).press('Home');
    await page.getByTestId('channel.post_draft.quick_actions.at_input_action').click();
    // Typed without another click, so the mention button must also have handed the focus back to
    // the text box.
    await page.keyboard.type('ben');
    expect(await messageField(page).inputValue()).toBe('ask @ben');
});

test('the text box keeps the focus when voice control presses the send button', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('First');
    // Voice control moves the focus before it presses.
    await send(page).focus();
    await send(page).click();
    // Inserts the text wherever the focus is. If it had stayed on the button, "Second" would not
    // reach the text box.
    await page.keyboard.insertText('Second');
    await expect.poll(() => messageField(page).inputValue()).toBe('Second');
});

test('a tap on the lower edge of the text box does not press the button below it', async () => {
    const page = await app.signIn('ada');
    const {x = 0, y = 0, height = 0} = (await messageField(page).boundingBox()) ?? {};
    // Raw touch events are sent through the DevTools protocol because Playwright's `tap` has no
    // setting for the size of the finger.
    const finger = await page.context().newCDPSession(page);
    // The centre lies 2 pixels above the lower edge and the radius is 12, so the touch extends 10
    // pixels below the box. With a box from 500 to 540, the centre is at 538 and the touch reaches
    // 550. A browser may then choose a button there as the target.
    const touchPoints = [{x: x + 30, y: y + height - 2, radiusX: 12, radiusY: 12}];
    await finger.send('Input.dispatchTouchEvent', {type: 'touchStart', touchPoints});
    await finger.send('Input.dispatchTouchEvent', {type: 'touchEnd', touchPoints: []});
    await messageField(page).and(page.locator(':focus')).waitFor();
    // An empty text shows that the tap has not set off the mention button, which would have added
    // "@".
    expect(await messageField(page).inputValue()).toBe('');
});

test('Enter sends no message during input of Japanese, and adds a line on the on-screen keyboard', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await messageField(page).click();
    const typist = await page.context().newCDPSession(page);
    // Starts a composition that is still open, with the caret behind its three characters.
    await typist.send('Input.imeSetComposition', {text: 'にほん', selectionStart: 3, selectionEnd: 3});
    // Sends a made-up Enter with the given fields and returns whether its default action was left
    // alone. The browser performs no default action for such events, so a result of true stands
    // for a new line without adding one.
    const press = (fields: object) =>
        messageField(page).evaluate(
            (element, init) =>
                element.dispatchEvent(
                    new KeyboardEvent('keydown', {key: 'Enter', bubbles: true, cancelable: true, ...init}),
                ),
            fields,
        );
    // `dispatchEvent` returns false if the key has sent the message.
    expect(await press({code: 'Enter', keyCode: 229})).toBe(true);
    // Ends the composition by putting the final text in its place. From here on, it is the fields
    // of the key event that decide what Enter does.
    await typist.send('Input.insertText', {text: '日本'});
    // An empty `code` is how the key of an on-screen keyboard looks to the page, in contrast to a
    // physical Enter.
    expect(await press({code: ''})).toBe(true);
    expect(await press({code: 'Enter', shiftKey: true})).toBe(true);
    expect(await messageField(page).inputValue()).toBe('日本');
    await messageField(page).press('Enter');
    await expect.poll(() => countPosts('planning', '日本')).toBe(1);

    // Opens the list of suggestions, where a physical Enter could pick a name. Enter on the
    // on-screen keyboard must be left alone here, too.
    await messageField(page).fill('hi @be');
    await page.getByRole('option', {name: '@ben'}).waitFor();
    expect(await press({code: ''})).toBe(true);
});

test('after a look at a thread by mouse, an input method gets the next key, and others can scroll by key', async () => {
    const page = await app.signIn('ada', {isMobile: false, hasTouch: false});
    await openChannel(page, 'Planning');
    const message = page.getByRole('article').filter({hasText: 'Shall we meet on Monday?'});
    // Playwright's own keyboard can't set the key code, which is what differs between the two
    // rounds.
    const keyboard = await page.context().newCDPSession(page);
    // Code 229 marks a key that an input method is handling, and 78 is a plain N. After the first,
    // closing the thread must return the focus to the text box so that the method can compose
    // there. After the second, the focus goes to the message, from where keys can scroll.
    for (const [windowsVirtualKeyCode, focused] of [
        [229, messageField(page)],
        [78, message],
    ] as const) {
        await messageField(page).click();
        await keyboard.send('Input.dispatchKeyEvent', {
            type: 'rawKeyDown',
            key: 'n',
            code: 'KeyN',
            windowsVirtualKeyCode,
        });
        await message.getByText('Shall we').click();
        await page.getByTestId('thread.post_draft.post.input').and(page.locator(':focus')).press('Escape');
        await focused.and(page.locator(':focus')).waitFor();
    }
});

test('Escape during input of Japanese does not close the thread', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await page.getByText('Shall we meet on Monday?').click();
    // A screen that is closing stays in the page for a while with `data-leaving`. Leaving it out
    // makes the count below drop as soon as closing begins, so the check needs no waiting time.
    const thread = page.locator('[data-screen=Thread]:not([data-leaving])');
    const field = thread.getByRole('textbox');
    await field.evaluate(element =>
        element.dispatchEvent(new KeyboardEvent('keydown', {key: 'Escape', keyCode: 229, bubbles: true})),
    );
    expect(await thread.count()).toBe(1);
    // The same key without code 229 does close the thread, so the check above was not passed
    // merely because Escape has no effect.
    await field.press('Escape');
    await thread.waitFor({state: 'detached'});
});

test('keeps files in the draft after failed uploads and reloads', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await messageField(page).fill('with files');
    app.controls.answerWithPage('POST /files', 413);
    // The two empty files are refused with a message each, while the third is uploaded and gets
    // the 413. Its quote and semicolon have a meaning in the headers of an upload, so the name
    // also tests their escaping.
    await attachFiles(page, ['empty.txt', ''], ['"; rm.txt', 'a'], ['blank.txt', '']);
    await page.getByText('empty.txt is empty.').waitFor();
    await page.getByText('blank.txt is empty.').waitFor();
    await page.getByText('"; rm.txt is too large for the server.').waitFor();
    // With `times: 1`, just the next upload breaks off like a lost connection, and later ones
    // reach the server again.
    await page.context().route('**/files', route => route.abort('timedout'), {times: 1});
    // The wait for the failure starts together with the click, since the request may fail before a
    // later wait could begin.
    await Promise.all([page.waitForEvent('requestfailed'), button(page, /^Try Again/).click()]);
    // Keeps the following uploads unanswered, so that the reload below interrupts them.
    app.controls.hold('POST /files');
    // Once an upload starts, the device has a copy of the file.
    const upload = () =>
        page.waitForRequest(request => request.method() === 'POST' && request.url().endsWith('/files'));
    await Promise.all([upload(), button(page, /^Try Again/).click({delay: 300})]);
    await Promise.all([upload(), attachFiles(page, ['new\nline.txt', 'b'])]);
    await page.reload();
    await messageField(page).waitFor();
    // Released after the page is back, so the uploads have to be completed from the copies on the
    // device.
    app.controls.release('POST /files');
    await expect.poll(() => send(page).isEnabled()).toBe(true);
    expect(await messageField(page).inputValue()).toBe('with files');
    await send(page).click();
    // Gives one list of file names for each matching post. The expected nested list therefore
    // stands for one post with both files in their order, without the empty ones. A second post
    // would add a second list.
    const getFiles = () =>
        getPosts('planning')
            .filter(({message}) => message === 'with files')
            .map(({file_ids = []}) => file_ids.map(id => app.chat.db.files.get(id)?.name));
    await expect.poll(getFiles).toEqual([['"; rm.txt', 'new\nline.txt']]);
});

test('quick clicks in the same place remove one file each', async () => {
    const page = await app.signIn('ada');
    await attachFiles(page, ['a.txt', 'a'], ['b.txt', 'b'], ['c.txt', 'c']);
    const remove = button(page, /^Remove: /);
    await expect.poll(() => remove.count()).toBe(3);
    // The pointer stays where it is, so each click hits the remove button that has moved there.
    // Three clicks must leave none of the three files, although they resemble one triple click.
    await remove.first().click({clickCount: 3, delay: 200});
    await expect.poll(() => remove.count()).toBe(0);
});

test('a caption can be typed as soon as a file is chosen or a photo taken', async () => {
    const page = await app.signIn('ada', {isMobile: false, hasTouch: false, permissions: ['camera']});
    // Matches just while the text box has the focus, so waiting for it is the check itself.
    const focusedField = messageField(page).and(page.locator(':focus'));
    await attachFiles(page, ['plan.txt', 'a']);
    await focusedField.waitFor();
    await page.getByTestId('channel.post_draft.quick_actions.camera_action').press('Enter');
    await page.getByTestId('camera_type.photo').press('Enter');
    // The width is 0 until the camera delivers a picture, and before that there would be nothing
    // to take.
    await page.waitForFunction(() => document.querySelector('video')?.videoWidth);
    await page.getByTestId('camera.shutter').press('Enter');
    await focusedField.waitFor();
});

test('menus open at the lower edge after the window was resized while the text box had the focus', async () => {
    const page = await app.signIn('ada');
    // The distance from the menu's lower edge to that of the window, 0 if they meet. A menu still
    // laid out for a height of 180 in a window of 390 would give 210.
    const getEnd = () => page.locator('.sheet').evaluate(sheet => innerHeight - sheet.getBoundingClientRect().bottom);
    const openMenu = async () => {
        await page.getByTestId('channel.post_draft.quick_actions.camera_action').tap();
        await expect.poll(getEnd).toBe(0);
    };
    // The focus matters: a window that shrinks while a text box has it looks as if an on-screen
    // keyboard had opened.
    await messageField(page).tap();
    // Another app takes half of the screen.
    await page.setViewportSize({width: 390, height: 420});
    await openMenu();
    await page.keyboard.press('Escape');

    await messageField(page).tap();
    // The phone is turned while the on-screen keyboard is open, and then the user closes that.
    await page.setViewportSize({width: 844, height: 180});
    await page.setViewportSize({width: 844, height: 390});
    await openMenu();
});

test('images don’t shrink when the phone is turned with an open keyboard', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await messageField(page).tap();
    await page.setViewportSize({width: 844, height: 180});
    const message = `![a seedling](${app.url}/icons/icon-192.png)`;
    // Posted after the turn, so the image is laid out while the window is just 180 pixels high and
    // the text box has the focus.
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message});
    // An image of unknown size is as wide as possible.
    await expect.poll(async () => (await button(page, 'a seedling').boundingBox())?.width).toBe(320);
});

test('takes photos and videos where the browser can’t open the device’s own camera', async () => {
    const page = await app.signIn('ada', {permissions: ['camera', 'microphone']});
    const capture = async (media: string) => {
        await page.getByTestId('channel.post_draft.quick_actions.camera_action').click();
        await page.getByTestId(`camera_type.${media}`).click();
        await page.waitForFunction(() => document.querySelector('video')?.videoWidth);
        await page.getByTestId('camera.shutter').click();
    };
    await capture('photo');
    // The camera of the photo has to be gone first, or the next steps could find its video and
    // shutter.
    await page.getByTestId('camera.shutter').waitFor({state: 'detached'});
    await capture('video');
    const getTime = () => page.evaluate(() => document.querySelector('video')?.currentTime ?? 0);
    const start = await getTime();
    // The preview has to advance by more than half a second, so the recording isn't stopped before
    // it has any content.
    await expect.poll(getTime).toBeGreaterThan(start + 0.5);
    await button(page, 'Stop Recording').click();
    // Looks at the last two files because earlier tests leave theirs on the same server. Which
    // video format is recorded depends on the browser.
    const types = () => [...app.chat.db.files.values()].slice(-2).map(({mime_type}) => mime_type);
    await expect.poll(types).toEqual([expect.stringMatching('image/jpeg'), expect.stringMatching(/video\/(mp4|webm)/)]);

    // A video needs the microphone, too.
    for (const allowed of [[], ['camera']]) {
        // Removes what was granted at sign-in, so that the first round has no permission and the
        // second has the camera without the microphone. Both must lead to the explanation.
        await page.context().clearPermissions();
        await page.context().grantPermissions(allowed);
        await page.getByTestId('channel.post_draft.quick_actions.camera_action').click();
        await page.getByTestId('camera_type.video').click();
        await page.getByText('Take videos and upload them').waitFor();
        await button(page, 'OK').click();
    }
});

test('uploads a file again if the device has no space for a copy, after a question that leaves the focus there', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await page.evaluate(() => {
        // Makes each attempt to store a copy fail as on a full device. It lasts until a reload, so
        // this test must not reload the page.
        Cache.prototype.put = () => Promise.reject(new DOMException('Full.', 'QuotaExceededError'));
    });
    app.controls.fail('POST /files', 503);
    await attachFiles(page, ['plan.txt', 'a']);
    await button(page, /^Try Again/).waitFor();
    await messageField(page).fill('with a file');
    await page.keyboard.press('Tab');
    // Sent by key while the file is not uploaded, which brings up a question. After "No", the
    // focus has to return to the composer's form.
    await send(page).press('Enter');
    await button(page, 'No').press('Enter');
    await page.getByRole('form').and(page.locator(':focus')).waitFor();
    // Takes the text away, so that the state of the send button then depends on the file.
    await messageField(page).fill('');
    await button(page, /^Try Again/).click();
    await expect.poll(() => send(page).isEnabled()).toBe(true);
});

test('keeps a text that can’t be sent', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await messageField(page).fill('/nonsense here');
    await send(page).click();
    await page.getByText('Error Executing Command').waitFor();
    // Selects all while the error is open. The text behind it must not be selected, or the words
    // typed afterwards would replace it instead of being added at its end.
    await page.keyboard.press('ControlOrMeta+A');
    await page.keyboard.press('Escape');
    await page.getByText('Error Executing Command').waitFor({state: 'detached'});
    await page.keyboard.type(' or there');
    expect(await messageField(page).inputValue()).toBe('/nonsense here or there');
    // Far above the length limit, so the button must refuse the text while the text box keeps it.
    await messageField(page).fill('a'.repeat(70_000));
    await page.getByText('Message Length').waitFor();
    expect(await send(page).isDisabled()).toBe(true);
});

test('edits a message, and keeps the text after an error', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    createPost(app.chat, user('ada'), {channel_id: channel('planning').id, message: 'Tusday'});
    await page.getByText('Tusday').click({button: 'right'});
    await page.getByText('Edit', {exact: true}).click();
    const message = page.getByTestId('edit_post.message.input');
    await message.fill('a'.repeat(70_000));
    await page.getByText('Message exceeds the character limit').waitFor();
    expect(await button(page, 'Save').isDisabled()).toBe(true);
    await message.fill('Tuesday');
    // Makes the first save fail. The text must stay in the field so that the second click on Save
    // can send it.
    app.controls.fail('PUT /posts/:id/patch', 500);
    await button(page, 'Save').click();
    await page.getByTestId('edit_post.error.text').waitFor();
    expect(await message.inputValue()).toBe('Tuesday');
    await button(page, 'Save').click({delay: 300});
    await expect.poll(() => countPosts('planning', 'Tuesday')).toBe(1);
    await message.waitFor({state: 'detached'});
});

test('keeps the caret in a long message above a keyboard that covers the page', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    const lines = Array.from({length: 30}, (_, index) => `Step ${index + 1}`);
    createPost(app.chat, user('ada'), {channel_id: channel('planning').id, message: lines.join('\n')});
    await page.getByText('Step 1').click({button: 'right'});
    await page.getByText('Edit', {exact: true}).click();
    const message = page.getByTestId('edit_post.message.input');
    await message.tap({position: {x: 50, y: 600}});
    await message.and(page.locator(':focus')).waitFor();
    const readScrollTop = () => message.evaluate(area => area.scrollTop);
    // The field may already be scrolled when it opens, so the checks use the difference and not
    // the position itself.
    const before = await readScrollTop();
    await coverPage(page, 300, 500);
    // The tapped line was 600 pixels below the top of the field, which is now less than 450 pixels high.
    await expect.poll(async () => (await readScrollTop()) - before).toBeGreaterThan(150);
    // A scroll of 600 or more would push the tapped line out at the top. Between 150 and 600, it
    // is neither below the field nor above it.
    expect((await readScrollTop()) - before).toBeLessThan(600);
});

test('scrolls a long message to the suggestion that was put into it', async () => {
    const page = await app.signIn('ada');
    const message = messageField(page);
    await message.fill(`${'Bring:\n'.repeat(12)}@be`);
    const suggestion = page.getByRole('option', {name: '@ben'});
    await suggestion.waitFor();
    // Scrolls away from the caret, so that choosing the suggestion has to bring the last of the 13
    // lines back into view.
    await message.evaluate(area => area.scrollTo(0, 0));
    await suggestion.tap();
    // What is left to scroll, 0 at the very end. For example, a text of 300 pixels in a box of 120
    // that is scrolled by 180 leaves 300 - 120 - 180 = 0.
    expect(await message.evaluate(area => area.scrollHeight - area.clientHeight - area.scrollTop)).toBeLessThan(10);
});

test('keeps separate drafts for a channel and its threads', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await messageField(page).fill('for');
    // Typed key by key, so the browser has a step to undo in the channel's text box.
    await messageField(page).pressSequentially(' all');
    const reply = page.getByTestId('thread.post_draft.post.input');
    await page.getByText('I booked the large room.').click();
    // Undo in the empty reply must not reach into the channel's draft, which is expected to be
    // "for all" below.
    await reply.press('ControlOrMeta+z');
    await reply.fill('Which one?');
    await page.goBack();
    await reply.waitFor({state: 'detached'});
    expect(await messageField(page).inputValue()).toBe('for all');
    // A tap right after the last one would be ignored, as the second half of a double tap.
    await page.waitForTimeout(300);
    await page.getByText('I booked the large room.').click();
    expect(await reply.inputValue()).toBe('Which one?');
    await reply.press('End');
    await reply.press('Enter');
    await expect.poll(() => countPosts('planning', 'Which one?')).toBe(1);
    // The root makes it a reply. Without it, the text would have been posted to the channel
    // itself.
    expect(getPosts('planning').find(({message}) => message === 'Which one?')?.root_id).toBeTruthy();
});

test('keeps a file attached to a reply when the arrow closes the thread', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    const reply = page.getByTestId('thread.post_draft.post.input');
    const thread = page.getByText('I booked the large room.');
    await thread.click();
    await reply.waitFor();
    await attachFiles(page, ['rooms.txt', 'Large, small']);
    // The name is matched in part, so a button such as "Remove: rooms.txt" can fit as well.
    const file = page.getByRole('button', {name: 'rooms.txt'}).first();
    await file.waitFor();
    await page.getByTestId('screen.back.button').last().click();
    await reply.waitFor({state: 'detached'});
    // A tap right after the last one would be ignored, as the second half of a double tap.
    await page.waitForTimeout(300);
    await thread.click();
    await file.waitFor();
    // With a file attached, the first step back removes the file and leaves the thread open,
    // unlike the arrow, which closes the thread and keeps the file.
    await page.goBack();
    await file.waitFor({state: 'detached'});
    expect(await reply.count()).toBe(1);
});

test('Back removes the last file of a draft before it leaves the app, also after a reload', async () => {
    const page = await app.signIn('ada');
    await attachFiles(page, ['plan.txt', 'Dig']);
    const file = button(page, 'plan.txt').first();
    await file.waitFor();
    await waitForBackSteps(page, 1);
    await page.reload();
    await file.waitFor();
    // The reload must restore both the file and the step back that removes it, or Back would pass
    // the file by.
    await waitForBackSteps(page, 1);
    await page.goBack();
    await file.waitFor({state: 'detached'});
    await waitForBackSteps(page, 1);
    // With no file left, Back now leads to the warning before leaving the app.
    await page.goBack();
    await page.getByText('Press back again to exit').waitFor();
});

test('keeps the send button above the keyboard of a small phone while photos could not be sent', async () => {
    const page = await app.signIn('ada', {viewport: {width: 320, height: 256}});
    app.controls.answerWithPage('POST /files', 413);
    await attachFiles(page, ['one.jpg', 'a'], ['two.jpg', 'b']);
    await page.getByText('too large for the server').waitFor();
    await messageField(page).fill('one\ntwo\nthree\nfour');
    // Two failed files, their error and four lines of text compete for 256 pixels. The text and
    // the files have to give way, not the button.
    expect(await send(page).evaluate(element => element.getBoundingClientRect().bottom)).toBeLessThan(256);
});

test('scrolls to a new file that has no space beside the others', async () => {
    const page = await app.signIn('ada', {viewport: {width: 320, height: 640}});
    const names = ['one.txt', 'two.txt', 'three.txt', 'four.txt', 'five.txt', 'six.txt'];
    // The return type is spelled out because TypeScript would infer `string[]`, which doesn't fit
    // the pairs `attachFiles` takes.
    await attachFiles(page, ...names.map((name): [string, string] => [name, 'a']));
    const getEnd = () => page.getByText('six.txt').evaluate(name => name.getBoundingClientRect().right);
    // Six files don't fit side by side in 320 pixels, so the right edge of the last one is inside
    // the window just after scrolling.
    await expect.poll(getEnd).toBeLessThan(320);
});

test('shows the channel of a command in a thread, also if the thread covers that channel', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    const reply = page.getByTestId('thread.post_draft.post.input');
    // The first round joins the channel that is already behind the thread, where closing the
    // thread is all that has to happen. The second one has to change the channel as well.
    for (const name of ['Planning', 'Books']) {
        await page.getByText('I booked the large room.').click();
        await reply.fill(`/join ${name.toLowerCase()}`);
        // The channel's send button can still be in the page behind the thread, whose own button
        // comes last.
        await send(page).last().click();
        await reply.waitFor({state: 'detached'});
        // Finds the text box by the channel's name, which proves that this channel is shown, and
        // checks that the command was not left in it as a draft.
        expect(await page.getByPlaceholder(`Write to ${name}`).inputValue()).toBe('');
    }
});
