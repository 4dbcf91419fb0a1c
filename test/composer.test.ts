import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {startApp} from './support/app';

const app = await startApp();
const {channel} = byName(app.chat);

const box = (page: Page) => page.getByTestId('channel.post_draft.post.input');
const button = (page: Page, name: string | RegExp) => page.getByRole('button', {name});
const send = (page: Page) => button(page, 'Send');

/** Opens a channel through the list of channels. */
async function enter(page: Page, name: string) {
    await page.getByTestId('main_sidebar_drawer.button').click();
    await page.getByTestId('main_sidebar.channels').getByText(name, {exact: true}).click();
    await page.getByPlaceholder(`Write to ${name}`).waitFor();
}

/** What the server has, whatever the device shows. */
const postsIn = (name: string) =>
    [...app.chat.db.posts.values()].filter(post => post.channel_id === channel(name).id && !post.type);
const timesOf = (name: string, text: string) => postsIn(name).filter(({message}) => message === text).length;

async function choose(page: Page, ...files: Array<[name: string, content: string]>) {
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('channel.post_draft.quick_actions.file_action').click();
    await (await chooser).setFiles(
        files.map(([name, content]) => ({name, mimeType: 'text/plain', buffer: Buffer.from(content)})),
    );
}

test('drafts stay with their channels over quick switches and reloads, and are sent once', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).fill('for planning');
    await enter(page, 'Budget');
    await box(page).fill('for budget');
    await page.reload();
    await expect.poll(() => box(page).inputValue()).toBe('for budget');
    await enter(page, 'Planning');
    expect(await box(page).inputValue()).toBe('for planning');
    await send(page).dblclick();
    expect(await box(page).inputValue()).toBe('');
    await enter(page, 'Budget');
    await box(page).press('Enter');
    await expect.poll(() => timesOf('budget', 'for budget')).toBe(1);
    await page.reload();
    await expect.poll(() => box(page).inputValue()).toBe('');
    expect(timesOf('planning', 'for planning')).toBe(1);
});

test('what is written without a connection waits in the list, and is sent again from there', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await page.context().setOffline(true);
    await box(page).fill('from the tunnel');
    await send(page).click();
    await page.getByText('from the tunnel').waitFor();
    expect(await box(page).inputValue()).toBe('');
    const failed = button(page, 'Unable to send your message');
    await failed.waitFor();
    await page.context().setOffline(false);
    await failed.click();
    await button(page, 'Try Again').click();
    await expect.poll(() => timesOf('planning', 'from the tunnel')).toBe(1);
});

test('the shortcut for a mention goes on where the text ends, wherever the cursor was', async () => {
    const page = await app.signIn('ada');
    await box(page).fill('ask ');
    await box(page).press('Home');
    await page.getByTestId('channel.post_draft.quick_actions.at_input_action').click();
    await page.keyboard.type('ben');
    expect(await box(page).inputValue()).toBe('ask @ben');
});

test('Enter ends a word of an input method and begins a line on the screen’s keyboard', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).click();
    const typist = await page.context().newCDPSession(page);
    await typist.send('Input.imeSetComposition', {text: 'にほん', selectionStart: 3, selectionEnd: 3});
    const press = (fields: object) =>
        box(page).evaluate(
            (element, init) =>
                element.dispatchEvent(
                    new KeyboardEvent('keydown', {key: 'Enter', bubbles: true, cancelable: true, ...init}),
                ),
            fields,
        );
    // Prevented is what has been sent.
    expect(await press({code: 'Enter', isComposing: true})).toBe(true);
    expect(await press({code: 'Enter', keyCode: 229})).toBe(true);
    await typist.send('Input.insertText', {text: '日本'});
    expect(await press({code: ''})).toBe(true);
    expect(await press({code: 'Enter', shiftKey: true})).toBe(true);
    expect(await box(page).inputValue()).toBe('日本');
    await box(page).press('Enter');
    await expect.poll(() => timesOf('planning', '日本')).toBe(1);
});

test('files stay in the draft until they are sent, whatever happens to them', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).fill('with files');
    app.controls.answerWithPage('POST /files', 413);
    await choose(page, ['empty.txt', ''], ['"; rm.txt', 'a'], ['blank.txt', '']);
    await page.getByText('empty.txt is empty.').waitFor();
    await page.getByText('blank.txt is empty.').waitFor();
    await page.getByText('"; rm.txt is too large for the server.').waitFor();
    app.controls.hold('POST /files');
    await button(page, /^Try Again/).click();
    await choose(page, ['new\nline.txt', 'b']);
    await page.reload();
    await box(page).waitFor();
    app.controls.release('POST /files');
    await expect.poll(() => send(page).isEnabled()).toBe(true);
    expect(await box(page).inputValue()).toBe('with files');
    await send(page).click();
    const getFiles = () =>
        postsIn('planning')
            .filter(({message}) => message === 'with files')
            .map(({file_ids = []}) => file_ids.map(id => app.chat.db.files.get(id)?.name));
    await expect.poll(getFiles).toEqual([['"; rm.txt', 'new\nline.txt']]);
});

test('a file is sent again although the device has no room to keep it', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await page.evaluate(() => {
        Cache.prototype.put = () => Promise.reject(new DOMException('Full.', 'QuotaExceededError'));
    });
    app.controls.fail('POST /files', 503);
    await choose(page, ['plan.txt', 'a']);
    await button(page, /^Try Again/).click();
    await expect.poll(() => send(page).isEnabled()).toBe(true);
});

test('a text that is refused stays in the box', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).fill('/nonsense here');
    await send(page).click();
    await page.getByText('Error Executing Command').waitFor();
    await page.keyboard.press('Escape');
    expect(await box(page).inputValue()).toBe('/nonsense here');
    await box(page).fill('a'.repeat(70_000));
    await page.getByText('Message Length').waitFor();
    expect(await send(page).isDisabled()).toBe(true);
});

test('a message can be changed as long as it fits', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).fill('Tusday');
    await send(page).click();
    await page.getByText('Tusday').click({button: 'right'});
    await page.getByText('Edit', {exact: true}).click();
    const message = page.getByTestId('edit_post.message.input');
    await message.fill('a'.repeat(70_000));
    await page.getByText('Message exceeds the character limit').waitFor();
    expect(await button(page, 'Save').isDisabled()).toBe(true);
    await message.fill('Tuesday');
    app.controls.fail('PUT /posts/:id/patch', 500);
    await button(page, 'Save').click();
    await page.getByTestId('edit_post.error.text').waitFor();
    expect(await message.inputValue()).toBe('Tuesday');
    await button(page, 'Save').click();
    await expect.poll(() => timesOf('planning', 'Tuesday')).toBe(1);
    await message.waitFor({state: 'detached'});
});

test('a reply is written apart from the channel, and the draft outlasts its thread’s screen', async () => {
    const page = await app.signIn('ada');
    await enter(page, 'Planning');
    await box(page).fill('for all');
    const reply = page.getByTestId('thread.post_draft.post.input');
    await page.getByText('I booked the large room.').click();
    await reply.fill('Which one?');
    await page.goBack();
    await reply.waitFor({state: 'detached'});
    expect(await box(page).inputValue()).toBe('for all');
    // Sooner, it would count as the second half of a double tap.
    await page.waitForTimeout(300);
    await page.getByText('I booked the large room.').click();
    expect(await reply.inputValue()).toBe('Which one?');
    await reply.press('Enter');
    await expect.poll(() => timesOf('planning', 'Which one?')).toBe(1);
    expect(postsIn('planning').find(({message}) => message === 'Which one?')?.root_id).toBeTruthy();
});
