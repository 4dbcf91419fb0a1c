/*
 * Works with reactions and message options in a browser, by touch, mouse and keyboard, and checks
 * the page and, where needed, the server's data. Many cases are about input that could count twice
 * or as something else: a held key, a double click, two fingers, or a long press while the page is
 * too busy for timers. Posts go to Town Square and stay on the shared server, so each test uses a
 * text of its own.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import type {Locator} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {addEmoji} from '../server/chat/rules/emojis';
import {createPost} from '../server/chat/rules/posts/posts';
import {addReaction, removeReaction} from '../server/chat/rules/posts/reactions';
import {startApp} from './support/app';
import {doubleClick} from './support/double_click';
import {PICTURE} from './support/share';
import {touchDown} from './support/touch';

const app = await startApp({serviceWorkers: 'block'});
const {channel, user} = byName(app.chat);

const postMessage = (author: string, message: string) =>
    createPost(app.chat, user(author), {channel_id: channel('town-square').id, message});

test('adds and removes reactions, and lists the users', async () => {
    const post = postMessage('ben', 'Cake in the kitchen');
    addReaction(app.chat, user('ben'), post, 'cake');
    const picture = {content: PICTURE.buffer, type: PICTURE.mimeType};
    // big_sprig is created first and 200 others follow, so that the picker has many custom emoji
    // to load.
    for (const name of ['big_sprig', ...Array.from({length: 200}, (_, index) => `seed_${index}`)]) {
        addEmoji(app.chat, user('ben'), name, picture);
    }
    const page = await app.signIn('ada');
    const row = page.locator(`[data-item="${post.id}"]`);

    // The chip shows a tap before the server answers.
    app.controls.hold('POST /reactions');
    // The name gives the emoji and its count, and 'pressed' says whether the user is among them.
    // Ben's cake makes 1, and Ada's will make 2.
    await row.getByRole('button', {name: 'cake, 1', pressed: false}).focus();
    await page.keyboard.down('Enter');
    // A held key presses only once.
    await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
    await row.getByRole('button', {name: 'cake, 2', pressed: true}).waitFor();
    app.controls.release('POST /reactions');
    await row.getByRole('button', {name: 'cake, 2', pressed: true}).click();
    await row.getByRole('button', {name: 'cake, 1', pressed: false}).waitFor();
    // The button still has the focus.
    await page.keyboard.type('No cake for me');
    const textBox = page.getByPlaceholder('Write to Town Square');
    expect(await textBox.inputValue()).toBe('No cake for me');
    await textBox.press('ControlOrMeta+A');
    await textBox.press('ControlOrMeta+X');
    expect(await textBox.inputValue()).toBe('');
    // Cutting has put the text in the clipboard. Pasting on a chip has to reach the text box as
    // typing does.
    await row.getByRole('button', {name: 'cake, 1'}).press('ControlOrMeta+V');
    expect(await textBox.inputValue()).toBe('No cake for me');

    await row.getByRole('button', {name: 'Add Reaction'}).click();
    await page.getByRole('searchbox').fill('sprig');
    await page.getByText(':big_sprig:', {exact: true}).waitFor();
    // A leading colon and a misspelling still have to find 'heart'.
    await page.getByRole('searchbox').fill(':hart');
    await page.getByText(':heart:', {exact: true}).click();
    // The first custom emoji stay in view when the others are loaded.
    await row.getByRole('button', {name: 'Add Reaction'}).click();
    await page.getByRole('button', {name: 'Custom'}).click();
    await page.getByRole('button', {name: 'seed 0'}).waitFor();
    await page.getByRole('button', {name: 'big sprig'}).click();
    // The finger stays down until the list of users is open, as a long press takes effect before
    // it is lifted.
    const lift = await touchDown(row.getByRole('button', {name: 'heart, 1', pressed: true}));
    const people = page.locator('[data-screen=ReactionList]');
    await people.waitFor();
    await lift();
    await page.getByRole('tab', {name: 'heart, 1'}).click();
    await people.getByText('@ada').waitFor();
    expect(await people.getByText('@ben').count()).toBe(0);
    // Added on the server while the list is open, so tab and list must update without a new tap.
    addReaction(app.chat, user('ben'), post, 'heart');
    await page.getByRole('tab', {name: 'heart, 2'}).waitFor();
    await people.getByText('@ben').waitFor();

    // The emoji keep their places when somebody takes back the first reaction, so that the next tap hits the right one.
    const first = addReaction(app.chat, user('ada'), post, 'heart');
    // Ada already had a heart, so this takes hers back and leaves Ben's: 2 becomes 1.
    removeReaction(app.chat, post, first);
    await page.getByRole('tab', {name: 'heart, 1'}).waitFor();
    const chips = await row.locator('[aria-pressed]').evaluateAll(all => all.map(chip => chip.ariaLabel));
    // Ben's heart is newer than Ada's big sprig, and yet heart stays second, where Ada's first one
    // had put it.
    expect(chips).toEqual(['cake, 1', 'heart, 1', 'big sprig, 1']);
});

test('the emoji picker stays in its section when the window changes its width', async () => {
    const post = postMessage('ben', 'Where to?');
    addReaction(app.chat, user('ben'), post, 'airplane');
    const page = await app.signIn('ada');
    await page.locator(`[data-item="${post.id}"]`).getByRole('button', {name: 'Add Reaction'}).click();
    await page.getByRole('button', {name: 'Travel & Places'}).click();
    // Looked up anew at each count. If a row with this emoji is still there after the resize, the
    // picker kept its section, and more than 7 buttons show that it uses the new width.
    const row = page.getByRole('listitem').filter({has: page.getByRole('button', {name: 'earth africa'})});
    const countEmojis = () => row.getByRole('button').count();
    await expect.poll(countEmojis).toBe(7);
    await page.setViewportSize({width: 720, height: 844});
    await expect.poll(countEmojis).toBeGreaterThan(7);
});

test('the second click of a double click on "Add Reaction" chooses no emoji', async () => {
    const post = postMessage('ben', 'Tea in the garden');
    addReaction(app.chat, user('ben'), post, 'tea');
    const page = await app.signIn('ada');
    await doubleClick(page.locator(`[data-item="${post.id}"]`).getByRole('button', {name: 'Add Reaction'}));
    await page.getByRole('button', {name: 'smile', exact: true}).click();
    await page.getByRole('button', {name: 'smile, 1'}).waitFor();
    const reactions = app.chat.db.reactions.get(post.id) ?? [];
    // Had the second click chosen an emoji, there would be a further entry here.
    expect(reactions.map(({emoji_name}) => emoji_name)).toEqual(['tea', 'smile']);
});

test('a long press opens the options of a message, if it is with one finger', async () => {
    postMessage('ben', 'I am hungry');
    const post = postMessage('ada', 'Lunch at noon');
    const page = await app.signIn('ada');
    const row = page.locator(`[data-item="${post.id}"]`);
    // Two fingers on two messages, held for 500 ms below, must not count as a long press.
    const liftBoth = await touchDown(row.getByText('Lunch at noon'), page.getByText('I am hungry'));
    await sleep(500);
    await liftBoth();
    expect(await page.locator('[data-kind=sheet]').count()).toBe(0);

    // Holds one finger on the message until the option is visible, lifts it, and then chooses with
    // a separate click.
    const choose = async (name: string) => {
        // The sheet of the last choice may still be closing.
        await page.locator('[data-kind=sheet]').waitFor({state: 'detached'});
        const lift = await touchDown(row.getByText('Lunch at noon'));
        const option = page.getByRole('button', {name, exact: true});
        await option.waitFor();
        await lift();
        await option.click();
    };

    await choose('eyes');
    await row.getByRole('button', {name: 'eyes, 1'}).waitFor();
    await page.locator('[data-kind=sheet]').waitFor({state: 'detached'});
    await row.getByRole('article').press('ContextMenu');
    await page.getByRole('button', {name: 'Close'}).click();
    await choose('Pin to Channel');
    await expect.poll(() => app.chat.db.posts.get(post.id)?.is_pinned).toBe(true);
    await row.getByText('Pinned').waitFor();
    await choose('Unpin from Channel');
    await expect.poll(() => app.chat.db.posts.get(post.id)?.is_pinned).toBe(false);

    // Refuses one request. If the double click sent two, the second would get through and delete
    // the message, but it must still be there after the error.
    app.controls.fail('DELETE /posts/:id', 403);
    await choose('Delete');
    // A double click must delete the message only once.
    await doubleClick(page.getByRole('alertdialog').getByRole('button', {name: 'Delete'}));
    await page.getByRole('alertdialog').getByRole('button', {name: 'OK'}).click();
    await row.getByText('Lunch at noon').waitFor();

    await choose('Delete');
    await page.getByRole('alertdialog').getByRole('button', {name: 'Delete'}).click();
    await row.waitFor({state: 'detached'});
    await expect.poll(() => app.chat.db.posts.get(post.id)?.delete_at).toBeGreaterThan(0);
});

test('after a long press, the option under the finger does not get the focus', async () => {
    postMessage('ben', 'Tea at five');
    const page = await app.signIn('ada');
    const lift = await touchDown(page.getByText('Tea at five'));
    // Until then, the sheet blocks touches.
    await page.getByRole('button', {name: 'Reply', exact: true}).click({trial: true});
    await lift();
    // The selector matches if the sheet itself has the focus, not a button in it.
    expect(await page.locator('[data-screen=PostOptions]:focus').count()).toBe(1);
});

/** Touches an element for some time, on a phone that is too busy to run a timer meanwhile. */
const touchOnBusyPhone = (target: Locator, duration: number) =>
    target.evaluate((element, milliseconds) => {
        // The events go out in one task. A timer begun at 'pointerdown' can't fire until after the
        // click, so the app has to compare times to tell a tap from a long press.
        const touch = (type: string) =>
            element.dispatchEvent(new PointerEvent(type, {bubbles: true, isPrimary: true, pointerType: 'touch'}));
        touch('pointerdown');
        const end = performance.now() + milliseconds;
        while (performance.now() < end) {
            // No timer runs meanwhile.
        }
        touch('pointerup');
        touch('click');
    }, duration);

test('a long press on a busy phone opens no thread', async () => {
    postMessage('ben', 'Tea at four');
    const page = await app.signIn('ada');
    // 600 ms make a long press, so the click that follows must not open the thread as well.
    await touchOnBusyPhone(page.getByText('Tea at four'), 600);
    await page.locator('[data-screen=PostOptions]').waitFor();
    expect(await page.locator('[data-screen=Thread]').count()).toBe(0);
});

test('a slow tap on a button in a message presses it', async () => {
    const {id} = postMessage('ada', 'Cake at three');
    const page = await app.signIn('ada');
    // 250 ms still make a tap, even though the page was blocked meanwhile.
    await touchOnBusyPhone(page.locator(`[data-item="${id}"] button.picture`), 250);
    await page.locator('[data-screen=UserProfile]').waitFor();
});

test('a touch that begins while a sheet closes opens no thread', async () => {
    // Twenty-five lines make the message tall, so that a touch on the channel's screen lands on
    // it.
    postMessage('ben', 'Soup.\n'.repeat(25));
    const page = await app.signIn('ada');
    await page.getByText('Soup.').first().waitFor();
    // An invisible element above the screen blocks touches.
    const block = (visibility: string) =>
        page.evaluate(rule => {
            const [sheet] = document.styleSheets;
            // Goes to the end of the sheet, where a later rule wins over an equal earlier one:
            // 'hidden' ends what 'visible' began.
            sheet?.insertRule(rule, sheet.cssRules.length);
        }, `.nav-screen::after { visibility: ${visibility} !important; transition: none !important; }`);
    await block('visible');
    const lift = await touchDown(page.locator('[data-screen=Channel]'));
    // The finger went down on the invisible layer, which is gone before it is lifted above the
    // message. That must not count as a tap.
    await block('hidden');
    await lift();
    // An absence can't be awaited, so a thread gets half a second to open.
    await sleep(500);
    expect(await page.locator('[data-screen=Thread]').count()).toBe(0);
});
