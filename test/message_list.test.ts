import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {byName} from '../server/chat/by_name';
import {viewChannel} from '../server/chat/rules/channels/reading';
import {createPost, deletePost, editPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';

const app = await startApp();
const {channel, user} = byName(app.chat);
const {id: channel_id} = channel('town-square');
const people = [user('ben'), user('cleo')];

let count = 0;
const say = (lines = 0): PostRecord => {
    const message = `Message ${count}.${'\nAnd more.'.repeat(lines)}`;
    return createPost(app.chat, people[(count++ >> 1) % 2] ?? user('ben'), {channel_id, message});
};
const posts = Array.from({length: 160}, (_, index) => say(index % 2));
viewChannel(app.chat, user('ada'), channel('town-square'));
// What is written in the same millisecond counts as read.
await new Promise(resolve => setTimeout(resolve, 5));
const firstNew = say();
posts.push(firstNew, ...Array.from({length: 89}, (_, index) => say(index % 2)));

const list = (page: Page) => page.locator('[data-screen=Channel] [data-scroller]');
const row = (page: Page, post?: PostRecord, of = list(page)) => of.locator(`[data-item="${post?.id}"]`);
const topOf = async (page: Page, post?: PostRecord, of = list(page)) => (await row(page, post, of).boundingBox())?.y;

/** Moves the list by so many pixels, and gives the first post that then begins in the view. */
const scroll = async (page: Page, way: number, of = list(page)): Promise<PostRecord | undefined> => {
    const id = await of.evaluate(async (element, pixels) => {
        element.scrollBy(0, pixels);
        const {top, bottom} = element.getBoundingClientRect();
        // After a long way, the rows there are still to be drawn.
        for (let before = Number.NaN; ; before = element.scrollHeight) {
            await new Promise(resolve => setTimeout(resolve, 300));
            const rows = [...element.querySelectorAll<HTMLElement>('[data-item]')];
            const first = rows.find(item => item.getBoundingClientRect().top > top + 100);
            if (first && first.getBoundingClientRect().top < bottom && element.scrollHeight === before) {
                return first.dataset.item;
            }
        }
    }, way);
    return posts.find(post => post.id === id);
};

/** A device on which the channel has just been opened. */
async function open(): Promise<Page> {
    const page = await app.signIn('ada');
    await row(page, posts.at(-1)).waitFor();
    return page;
}

test('a button leads to the first new message, which is still to be loaded', async () => {
    const page = await open();
    await page.getByText('90 new messages').click();
    await row(page, firstNew).waitFor();
    await page.getByText(/new messages/).waitFor({state: 'hidden'});
    await expect.poll(() => topOf(page, firstNew)).toBeLessThan(160);
    expect((await list(page).getByText('New Messages').boundingBox())?.y).toBeLessThan(120);
});

test('the list opens at the newest message and follows those that come', async () => {
    const page = await open();
    for (const lines of [0, 8]) {
        const post = say(lines);
        posts.push(post);
        await row(page, post).waitFor();
        const {y = 0, height = 0} = (await row(page, post).boundingBox()) ?? {};
        const view = (await list(page).boundingBox()) ?? {y: 0, height: 0};
        expect(view.y + view.height - y - height).toBeLessThan(24);
    }
});

test('what is read stays where it is while posts come, change and go around it', async () => {
    const page = await open();
    const read = await scroll(page, -2000);
    const index = posts.findIndex(({id}) => id === read?.id);
    const place = await topOf(page, read);

    const [above, below, gone] = [posts[index - 6], posts[index + 1], posts[index + 4]];
    if (!above || !below || !gone) {
        throw new Error('The list did not move.');
    }
    editPost(app.chat, above, `Longer.${'\nMuch.'.repeat(15)}`);
    editPost(app.chat, below, `Longer.${'\nMuch.'.repeat(15)}`);
    deletePost(app.chat, gone);
    posts.push(say(3));
    await row(page, below).getByText('Longer.').waitFor();
    await row(page, above).getByText('Longer.').waitFor({state: 'attached'});
    await row(page, gone).getByText('(message deleted)').waitFor({state: 'attached'});
    expect(await topOf(page, read)).toBe(place);
});

test('older posts come in above without moving the list', async () => {
    const page = await open();
    app.controls.hold('GET /channels/:id/posts');
    const read = await scroll(page, -100_000);
    const place = await topOf(page, read);
    const heightOf = () => list(page).evaluate(element => element.scrollHeight);
    const height = await heightOf();
    app.controls.release('GET /channels/:id/posts');
    await expect.poll(heightOf).toBeGreaterThan(height + 1000);
    await scroll(page, 0);
    expect(await topOf(page, read)).toBe(place);
});

test('a long message that was opened stays open while it is out of view', async () => {
    const post = say(60);
    posts.push(post);
    const page = await open();
    await row(page, post).getByRole('button', {name: 'Show more'}).click();
    await scroll(page, -10_000);
    await row(page, post).waitFor({state: 'detached'});
    await list(page).evaluate(element => element.scrollTo(0, 0));
    await row(page, post).getByRole('button', {name: 'Show less'}).waitFor();
});

test('a day is called by its date in the zone that the user reads times in', async () => {
    const books = channel('books');
    const post = createPost(app.chat, user('ben'), {channel_id: books.id, message: 'Ink'});
    post.create_at = Date.UTC(2020, 0, 1, 6);
    user('ben').timezone = {useAutomaticTimezone: 'false', automaticTimezone: '', manualTimezone: 'Asia/Tokyo'};
    const page = await app.signIn('ben', {timezoneId: 'America/New_York'});
    await page.goto('/alpha/channels/books');
    await list(page).getByText('Wed, Jan 01, 2020').waitFor();
});

test('a link that comes while a thread is open is followed once, and leaves nothing before its channel', async () => {
    const page = await open();
    await page.addInitScript(
        'Object.defineProperty(window, "launchQueue", {value: {setConsumer(c) {this.launch = c}}})',
    );
    await page.reload();
    await row(page, posts.at(-1)).click();
    await page.locator('[data-screen=Thread] [data-item]').last().waitFor();
    await page.evaluate('launchQueue.launch({targetURL: location.origin + "/nowhere"})');
    await page.getByRole('button', {name: 'OK'}).click();
    await page.getByRole('alertdialog').waitFor({state: 'detached'});
    await page.evaluate('launchQueue.launch({targetURL: location.origin + "/alpha/messages/@ben"})');
    await page.locator('[data-screen=Thread]').waitFor({state: 'detached'});
    await page.locator('h1', {hasText: 'Ben Ortiz'}).waitFor();
});

test('a place far up a long thread is held as soon as it is drawn', async () => {
    const root_id = posts.at(-1)?.id;
    const reply = (index: number) =>
        createPost(app.chat, user('ben'), {channel_id, root_id, message: `Reply ${index}.`});
    posts.push(...Array.from({length: 300}, (_, index) => reply(index)));
    const page = await open();
    await row(page, posts.at(-1)).click();
    const thread = page.locator('[data-screen=Thread] [data-scroller]');
    await thread.locator('[data-item]').last().waitFor();
    const read = await scroll(page, -8000, thread);
    const place = await topOf(page, read, thread);
    const above = posts[posts.findIndex(({id}) => id === read?.id) - 10];
    if (!above) {
        throw new Error('The list did not move.');
    }
    editPost(app.chat, above, `Longer.${'\nMuch.'.repeat(5)}`);
    await row(page, above, thread).getByText('Longer.').waitFor({state: 'attached'});
    expect(await topOf(page, read, thread)).toBe(place);
});
