/*
 * Checks in a browser that text which a user has typed, as a draft, a reply, an edit or an unsent
 * message, outlives closed tabs, crashes, reloads, a full storage and an expired session, and that
 * it is dropped when it is outdated or belongs to somebody else. The tests share one app and its
 * chat. Changes by other people and devices are made by calling the server's rules on that chat
 * directly, while app.controls supplies failures and settings, so the page has to learn of them by
 * itself. A test therefore waits until a change is visible before it checks what became of the
 * text.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {joinChannel, leaveChannel} from '../server/chat/rules/channels/channel_members';
import {archiveChannel, restoreChannel, updateChannel} from '../server/chat/rules/channels/channels';
import {createPost, deletePost, editPost} from '../server/chat/rules/posts/posts';
import {savePreferences} from '../server/chat/rules/users/preferences';
import {startApp} from './support/app';
import {openDrawer} from './support/drawer';
import {openScreen} from './support/open_screen';
import {waitForBackSteps} from './support/wait_for_back_steps';

/**
 * Requests that a service worker handles could escape the request and response listeners which the
 * tests set on the page.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, user} = byName(app.chat);

const box = (page: Page) => page.getByTestId('channel.post_draft.post.input');
const textOf = (page: Page) => box(page).inputValue();
const failedMessage = (page: Page) => page.getByRole('button', {name: 'Unable to send your message'});

/**
 * Waits for the placeholder with the channel's name, because until then the composer may still be
 * that of the previous channel, and a caller would read or fill the wrong draft.
 */
async function enter(page: Page, name: string) {
    await openDrawer(page);
    await page.getByTestId('main_sidebar.channels').getByText(name, {exact: true}).click();
    await page.getByPlaceholder(`Write to ${name}`).waitFor();
}

/** Opens another tab of the same browser. */
async function openTab(page: Page, channelName: string): Promise<Page> {
    // The new page shares the storage and the session of the given one. That page may be closed or
    // crashed by now, since its context lives on; several tests rely on this.
    const next = await page.context().newPage();
    await next.goto('/');
    await enter(next, channelName);
    return next;
}

async function crash(page: Page): Promise<void> {
    const devtools = await page.context().newCDPSession(page);
    // Listens before the command is sent, so that the event can't slip by.
    const crashed = page.waitForEvent('crash');
    // A crashed page may never answer this command, or the call may fail with it. So nobody waits
    // for it, and a rejection is swallowed instead of failing the run.
    devtools.send('Page.crash').catch(() => undefined);
    await crashed;
}

/**
 * Only presses the entry. The app may ask for confirmation, as it does for ada in the last test,
 * and then the caller has to answer the dialog.
 */
async function signOut(page: Page): Promise<void> {
    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Logout').click();
}

test('keeps the drafts and unsent messages of several tabs', async () => {
    const first = await app.signIn('ada');
    await enter(first, 'Planning');
    const second = await openTab(first, 'Planning');
    await box(first).fill('a draft');
    // The text travels from tab to tab with some delay, hence the polling.
    await expect.poll(() => textOf(second)).toBe('a draft');

    await enter(second, 'Budget');
    // The message is refused and stays in the list as failed. The draft typed after it must be
    // kept beside it, not in its place.
    app.controls.fail('POST /posts', 500);
    await box(second).fill('a message');
    await box(second).press('Enter');
    await failedMessage(second).waitFor();
    await box(second).fill('another draft');
    // With both tabs gone no page holds the texts in memory, so the third tab can only find them
    // in what was stored.
    await Promise.all([first.close(), second.close()]);

    const third = await openTab(first, 'Budget');
    await third.getByText('a message').waitFor();
    expect(await textOf(third)).toBe('another draft');
    await enter(third, 'Planning');
    expect(await textOf(third)).toBe('a draft');
});

test('keeps a text after a crash, and if the browser drops the last write of a page', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).click();
    // Typing takes about two seconds, 40 letters at 50 ms each. The page gets no chance to save at
    // the crash, so it has to store the text while the user types. More than 20 letters must be
    // left, which allows for losing at most the last 19, or roughly one second.
    await page.keyboard.type('a'.repeat(40), {delay: 50});
    await crash(page);
    const next = await openTab(page, 'Planning');
    expect((await textOf(next)).length).toBeGreaterThan(20);

    // From the moment the page is being left, transaction returns undefined and nothing more is
    // written to IndexedDB. The capture flag puts this listener ahead of those on the window that
    // were added without it, so a last write on pagehide is already lost.
    await next.evaluate(() =>
        addEventListener('pagehide', () => Object.assign(IDBDatabase.prototype, {transaction: () => {}}), true),
    );
    // Twenty lines and a final one, long enough to make the scroll position matter further down.
    const text = `${'a line\n'.repeat(20)}the last word`;
    await box(next).fill(text);
    await next.reload();
    await expect.poll(() => textOf(next)).toBe(text);
    // The caret is at the end, so that part has to be visible.
    const hiddenBelow = await box(next).evaluate(area => area.scrollHeight - area.clientHeight - area.scrollTop);
    // Not compared with zero, because scrollTop can be a fraction while the two heights are
    // rounded.
    expect(hiddenBelow).toBeLessThan(1);
});

test('keeps an edited message until the user saves or closes it', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    // Finds the message by its original text. That works each time, since no edit is ever saved in
    // this test and the list goes on showing the old words.
    const edit = async (tab: Page) => {
        await tab
            .getByTestId(/post_list/)
            .getByText('Shall we meet on Monday?')
            .first()
            .click({button: 'right'});
        await tab.getByTestId('post_options.edit').click();
        return tab.getByTestId('edit_post.message.input');
    };
    await (await edit(page)).fill('Shall we meet on Tuesday?');
    await crash(page);

    const next = await openTab(page, 'Planning');
    const field = await edit(next);
    expect(await field.inputValue()).toBe('Shall we meet on Tuesday?');
    // Escape leaves the form but keeps the text, as the next line shows. Only the Close button
    // discards it, and then the form starts from the message again.
    await next.keyboard.press('Escape');
    expect(await (await edit(next)).inputValue()).toBe('Shall we meet on Tuesday?');
    await next.getByRole('button', {name: 'Close'}).click();
    expect(await (await edit(next)).inputValue()).toBe('Shall we meet on Monday?');
});

test('forgets an unsaved edit after the message or channel was changed on another device', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    // Made on the server and not by typing, because editPost needs the record later.
    const post = createPost(app.chat, user('ada'), {channel_id: channel('planning').id, message: 'Lunch at one?'});
    const field = page.getByTestId('edit_post.message.input');
    const reopen = async () => {
        // Until the last form has closed, messages can't get the focus.
        await field.waitFor({state: 'detached'});
        // Pressing a key focuses the message first, and the space then opens its options. The
        // filter uses only the words that all versions of the text share.
        await page.getByRole('article').filter({hasText: 'Lunch at'}).last().press(' ');
        const edit = page.getByTestId('post_options.edit');
        await edit.click();
        // The menu is still closing.
        await edit.waitFor({state: 'detached'});
        return field;
    };
    await (await reopen()).fill('Lunch at two?');
    // Escape alone would keep the edit, so if it is gone later, the change on the server was the
    // reason.
    await page.keyboard.press('Escape');
    editPost(app.chat, post, 'Lunch at three, in the garden?');
    // Reopening before the news has arrived would still show the old edit.
    await page.getByText('in the garden').waitFor();
    expect(await (await reopen()).inputValue()).toBe('Lunch at three, in the garden?');
    await page.keyboard.press('Escape');
    await field.waitFor({state: 'detached'});

    const header = page.getByTestId('edit_channel_info.header.input');
    await openScreen(page, 'EditChannel');
    await header.fill('Open from nine');
    const purpose = page.getByTestId('edit_channel_info.purpose.input');
    await purpose.fill('Plans for the garden');
    const name = page.getByTestId('edit_channel_info.name.input');
    await name.fill('Garden');
    await page.keyboard.press('Escape');
    await header.waitFor({state: 'detached'});
    // Ben changes nothing but the header. Afterwards the form shows his header instead of the
    // typed one, while the purpose still has the typed words and the name is that of the channel
    // again.
    updateChannel(app.chat, user('ben'), channel('planning'), {header: 'Closed today'});
    await page.getByTestId('channel_info.header.header').getByText('Closed today').waitFor();
    await openScreen(page, 'EditChannel');
    expect(await header.inputValue()).toBe('Closed today');
    expect(await purpose.inputValue()).toBe('Plans for the garden');
    expect(await name.inputValue()).toBe('Planning');
});

test('shows an edit of another device while the user edits the message, until the first change', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    const post = createPost(app.chat, user('ada'), {channel_id: channel('planning').id, message: 'Coffee at one?'});
    const reopen = async () => {
        await page.getByRole('article').filter({hasText: 'Coffee at'}).last().press(' ');
        await page.getByTestId('post_options.edit').click();
        return page.getByTestId('edit_post.message.input');
    };
    const edits: string[] = [];
    // Collects the PUT requests of the page, to prove below that saving an unchanged text sends
    // none.
    page.on('request', request => request.method() === 'PUT' && edits.push(request.url()));
    const field = await reopen();
    // The user hasn't touched the field yet, so it has to follow the server: from one o'clock to
    // two.
    editPost(app.chat, post, 'Coffee at two?');
    await expect.poll(() => field.inputValue()).toBe('Coffee at two?');
    await page.getByRole('button', {name: 'Save'}).click();
    // Once the form has closed, a request for saving would have been recorded.
    await field.waitFor({state: 'detached'});
    expect(edits).toEqual([]);

    await (await reopen()).fill('Coffee at three?');
    editPost(app.chat, post, 'Coffee at four?');
    // Without this wait the last check could pass simply because the edit hadn't arrived. Being
    // attached is enough, as the list needn't be visible while the form is open.
    await page
        .getByTestId(/post_list/)
        .getByText('Coffee at four?')
        .waitFor({state: 'attached'});
    expect(await field.inputValue()).toBe('Coffee at three?');
});

test('lets the user go on writing when collapsed threads are switched on', async () => {
    const page = await app.signIn('ben');
    await enter(page, 'Planning');
    await box(page).fill('I’m writing ');
    // Set up before the preference changes, otherwise a quick response could be missed.
    const reload = page.waitForResponse('**/channels/*/posts?*');
    const choice = {category: 'display_settings', name: 'collapsed_reply_threads', value: 'on'};
    savePreferences(app.chat, user('ben').id, [choice]);
    // The 16 characters take about 0.8 seconds, so that the reload happens in the middle of the
    // typing. The keyboard writes to whatever has the focus: if the composer lost it or was
    // replaced, letters would be missing.
    await Promise.all([reload, page.keyboard.type('a long sentence.', {delay: 50})]);
    await page.getByText('Shall we meet on Monday?').waitFor();
    expect(await textOf(page)).toBe('I’m writing a long sentence.');
    await page.locator('h1', {hasText: 'Planning'}).waitFor();
});

test('shows a message as sent if the page is reloaded before the answer', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    // Resolves when the request goes out, not when it is answered. The reload then hits the moment
    // at which the page can't know whether the server has the message.
    const answer = page.waitForRequest(request => request.method() === 'POST' && request.url().endsWith('/posts'));
    await box(page).fill('On my way.');
    await box(page).press('Enter');
    await answer;
    await page.reload();
    await page
        .getByTestId(/post_list/)
        .getByText('On my way.')
        .first()
        .waitFor();
    // Until the server has answered the second attempt, the message can be listed twice, as failed or with a temporary id.
    const countAll = async () => [
        await page.getByText('On my way.', {exact: true}).count(),
        await failedMessage(page).count(),
        await page.locator('[data-item*=":"]').count(),
    ];
    // Listed once, no failure, and no item left whose id contains a colon.
    await expect.poll(countAll).toEqual([1, 0, 0]);
    // The second attempt must not have created a second post on the server either.
    expect([...app.chat.db.posts.values()].filter(({message}) => message === 'On my way.')).toHaveLength(1);
});

test('tells the user that the storage is full, and keeps the text', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    // An init script runs only in documents loaded from now on, which is why the page is reloaded
    // next. It runs again at the second reload, so the draft can't have been saved by a put in
    // either page.
    await page.addInitScript(() => {
        IDBObjectStore.prototype.put = () => {
            throw new DOMException('Full.', 'QuotaExceededError');
        };
    });
    await page.reload();
    await box(page).fill('a draft');
    await page.getByText('Check that there is free space').waitFor();
    await page.keyboard.press('Escape');
    await box(page).fill('a better draft');
    // The closed alert goes back by one step. Chromium would drop a reload at the same time.
    await waitForBackSteps(page, 1);
    await page.reload();
    await expect.poll(() => textOf(page)).toBe('a better draft');
});

test('returns a reply to a deleted message to the composer', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    const root = createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: 'Who comes?'});
    await page.getByText('Who comes?', {exact: true}).click();
    const reply = page.getByTestId('thread.post_draft.post.input');
    await reply.fill('I do.');
    // The message disappears after the reply was typed but before it is sent.
    deletePost(app.chat, root);
    await reply.press('Enter');
    await page.getByText('Original Message Deleted').waitFor();
    await page.keyboard.press('Escape');
    // Closing the alert leaves the text in the thread's box. It moves to the channel's composer
    // only when the user goes back.
    expect(await reply.inputValue()).toBe('I do.');
    await page.getByRole('button', {name: 'Back'}).click();
    await expect.poll(() => textOf(page)).toBe('I do.');
});

test('keeps a reply in its thread when collapsed threads are switched on, and when the thread closes', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await page.getByText('Shall we meet on Monday?').first().click();
    const reply = page.getByTestId('thread.post_draft.post.input');
    await reply.fill('Tuesday');
    const reload = page.waitForResponse('**/channels/*/posts?*');
    const name = 'collapsed_reply_threads';
    savePreferences(app.chat, user('ada').id, [{category: 'display_settings', name, value: 'on'}]);
    await reload;
    // Typed without clicking the field again, so the focus and the caret must have survived the
    // reload. A lost caret position would put the question mark elsewhere.
    await page.keyboard.type('?');
    expect(await reply.inputValue()).toBe('Tuesday?');

    // Ben removes ada, which closes the channel and the thread in which she is writing.
    leaveChannel(app.chat, user('ada'), channel('planning'), user('ben'));
    await page.getByText('You were removed from the channel.').waitFor();
    await page.getByRole('button', {name: 'OK'}).click();
    await reply.waitFor({state: 'detached'});
    joinChannel(app.chat, user('ada'), channel('planning'), {by: user('ben')});
    await enter(page, 'Planning');
    // The question still exists, so the reply waits in its thread and must not turn up in the
    // composer, unlike the reply to a deleted message above.
    expect(await textOf(page)).toBe('');
    await page.getByText('1 reply').click();
    await expect.poll(() => reply.inputValue()).toBe('Tuesday?');

    // While archived channels can't be viewed, archiving takes the channel away from ada and
    // closes the thread. The setting is turned back before the channel is restored.
    app.controls.changeConfig({ExperimentalViewArchivedChannels: 'false'});
    archiveChannel(app.chat, user('ben'), channel('planning'));
    await page.getByText('The channel was archived.').waitFor();
    await page.getByRole('button', {name: 'OK'}).click();
    await reply.waitFor({state: 'detached'});
    app.controls.changeConfig({ExperimentalViewArchivedChannels: 'true'});
    restoreChannel(app.chat, user('ben'), channel('planning'));
    await enter(page, 'Planning');
    expect(await textOf(page)).toBe('');
});

test('asks the user to sign in again after the session has expired, and keeps drafts for that user only', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Budget');
    await box(page).fill('a draft');
    await enter(page, 'Planning');
    // The refused message makes the app treat the session as expired, so ada has to sign in again
    // without having logged out.
    app.controls.fail('POST /posts', 401, 1, 'api.context.session_expired.app_error', 'Please login again.');
    await box(page).fill('a message');
    await box(page).press('Enter');
    await page.getByText('Please login again.').waitFor();
    await page.keyboard.press('Escape');

    // Ben uses the same page, and so the same browser storage in which ada's texts are kept.
    await app.enter(page, 'ben');
    await enter(page, 'Budget');
    expect(await textOf(page)).toBe('');
    await enter(page, 'Planning');
    // Shows that the list has loaded; before that, a count of zero would prove nothing.
    await page.getByText('I booked the large room.').waitFor();
    expect(await page.getByText('a message').count()).toBe(0);
    await signOut(page);

    await app.enter(page, 'ada');
    await enter(page, 'Planning');
    // Both the unsent message and the draft return for ada, so neither the expired session nor
    // ben's logout has removed them.
    await page.getByText('a message').waitFor();
    await enter(page, 'Budget');
    expect(await textOf(page)).toBe('a draft');

    await signOut(page);
    // This time ada logs out herself and confirms it, which discards her drafts for good, even for
    // her own next session.
    await page.getByRole('alertdialog').getByRole('button', {name: 'Logout'}).click();
    await app.enter(page, 'ada');
    await enter(page, 'Budget');
    expect(await textOf(page)).toBe('');
});
