/*
 * Opens files in a real browser and checks how the gallery reacts to touches, keys, the Back
 * button and failing downloads. As a rule, a test puts a post straight into the server's chat data
 * as Ben and then signs in as Ada, so the post is there when her page loads. The tests share one
 * app and one channel, where earlier posts remain, so a file needs a name that tells its button
 * apart. Holding a file request on the server makes a short-lived state, such as a progress bar,
 * last long enough to be observed.
 */
import {readFileSync} from 'node:fs';
import type {Page} from 'playwright-core';
import sharp from 'sharp';
import {expect, test} from 'vitest';
import type {PostImage} from '@/model/posts/types';
import {byName} from '../server/chat/by_name';
import {readImageInfo} from '../server/chat/images';
import {addFile} from '../server/chat/rules/files';
import {createPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {createTouch} from './support/touch';

/**
 * Playwright's routes don't see requests that a service worker answers, and a test below replaces
 * pictures through such routes.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, user} = byName(app.chat);
const town = channel('town-square');

/** Posts files in the channel that opens first. */
function postFiles(
    ...files: Array<{name: string; content: Uint8Array; image?: Awaited<ReturnType<typeof readImageInfo>>}>
) {
    // The files must exist before the post, which refers to them by ID. They share one post, and
    // their order here is the one that the gallery counts in, as in "2 of 3".
    const file_ids = files.map(file => addFile(app.chat, user('ben'), town, file).id);
    createPost(app.chat, user('ben'), {channel_id: town.id, message: '', file_ids});
}

/**
 * The size is read back from the encoded PNG, so it matches the content. The result can go to
 * `postFiles` as it is.
 */
async function createPicture(name: string, width: number, height: number) {
    const content = await sharp({create: {width, height, channels: 3, background: 'teal'}})
        .png()
        .toBuffer();
    return {name, content, image: await readImageInfo(content)};
}

// Where tests press the same button again, they click it: two quick taps would count as one.
const getGallery = (page: Page) => page.locator('[data-screen=Gallery]');
/** Waits for the end of the opening animation, during which the gallery ignores touches. */
const waitUntilOpen = (page: Page, place: string) => getGallery(page).getByText(place).tap({trial: true});
/**
 * A picture without a box counts as 0 wide, so that a poll goes on instead of throwing. The box
 * includes the zoom, and rounding removes fractions of a pixel.
 */
const getWidth = async (page: Page, name: string) =>
    Math.round((await getGallery(page).getByRole('img', {name}).boundingBox())?.width ?? 0);

test('opens pictures, switches them with a swipe, zooms with two fingers, and closes', async () => {
    // The third file is no picture, but it still counts in "1 of 3".
    postFiles(await createPicture('1-wide.png', 900, 300), await createPicture('2-high.png', 300, 900), {
        name: '3.zip',
        content: Buffer.from('PK'),
    });
    const page = await app.signIn('ada');
    const move = await createTouch(page);
    await page.getByRole('button', {name: '1-wide.png'}).tap();
    // A trial tap runs playwright's checks, among them that the element has stopped moving, but
    // doesn't touch the page.
    await waitUntilOpen(page, '1 of 3');

    await getGallery(page).getByRole('button', {name: 'Next file'}).tap();
    await page.getByRole('dialog', {name: '2-high.png'}).getByText('2 of 3').waitFor();
    await getGallery(page).getByRole('button', {name: 'Previous file'}).tap();
    await getGallery(page).getByText('1 of 3').waitFor();

    // A finger goes from x = 300 to x = 60 at the same height. This swipe to the left leads to the
    // next file, and the reverse one leads back.
    await move([300, 400, 60, 400]);
    await getGallery(page).getByText('2 of 3').waitFor();
    await move([60, 400, 300, 400]);
    await getGallery(page).getByText('1 of 3').waitFor();

    // The distance between the fingers grows from 220 - 170 = 50 to 295 - 95 = 200 pixels, which
    // is four times as much. The picture still stops at three times the width of the screen, 3 *
    // 390 = 1170.
    await move([170, 400, 95, 400], [220, 400, 295, 400]);
    await expect.poll(() => getWidth(page, '1-wide.png')).toBe(3 * 390);
    // A swipe moves the zoomed picture, and does not switch to the next one.
    await move([300, 400, 60, 400]);
    expect(await getGallery(page).getByText('1 of 3').count()).toBe(1);
    // The zoom is relative to the screen: after the resize, the picture must be 3 * 320 = 960
    // pixels wide instead of keeping its 1170.
    await page.setViewportSize({width: 320, height: 700});
    await expect.poll(() => getWidth(page, '1-wide.png')).toBe(3 * 320);
    await page.setViewportSize({width: 390, height: 844});

    // Back has to close the gallery and stay in the channel, because the next line of the test
    // opens another picture there.
    await page.goBack();
    await getGallery(page).waitFor({state: 'detached'});
    await page.getByRole('button', {name: '2-high.png'}).tap();
    await waitUntilOpen(page, '2 of 3');
    // A downward swipe of 200 pixels closes the gallery, too.
    await move([200, 300, 200, 500]);
    await getGallery(page).waitFor({state: 'detached'});
});

test('Back cancels a download first, and then closes the gallery', async () => {
    // The name contains a parent folder, slashes, quotes and a line break, none of which may lead
    // the saved file elsewhere. The button is found by the end of the name, as playwright accepts
    // a part of it.
    postFiles({name: '../all "plans"/\n2.zip', content: Buffer.from('PK')});
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: '2.zip'}).tap();
    const download = getGallery(page).getByRole('button', {name: 'Download file'}).first();

    // Without an answer from the server, the download can't finish before Back is pressed. The
    // first Back must end just the download: the button that is clicked afterwards is inside the
    // gallery.
    app.controls.hold('GET /files/:file_id');
    await download.click();
    await getGallery(page).getByText('Preparing').waitFor();
    await page.goBack();
    await getGallery(page).getByText('Preparing').waitFor({state: 'detached'});
    app.controls.release('GET /files/:file_id');

    // Listening starts before the click, as the event could otherwise pass unnoticed.
    const saved = page.waitForEvent('download');
    // The mouse button stays down for 300 ms, which sets this click apart from the previous one.
    await download.click({delay: 300});
    expect((await saved).suggestedFilename()).not.toMatch(/[/\\\n]|\.\./);
    await page.goBack();
    await getGallery(page).waitFor({state: 'detached'});
});

test('opens a document, cancels the download with a second click, and caches the file', async () => {
    // The markup must appear as text instead of running as a script, and the umlaut shows whether
    // the page is decoded as UTF-8.
    postFiles({name: 'notes.txt', content: Buffer.from('<script>alert(1)</script> Müller')});
    const page = await app.signIn('ada');
    const row = page.getByRole('button', {name: 'notes.txt'});
    app.controls.fail('GET /files/:file_id');
    await row.click();
    await page.getByRole('alertdialog', {name: 'Download failed'}).getByRole('button', {name: 'OK'}).click();

    app.controls.hold('GET /files/:file_id');
    await row.click();
    await row.getByRole('progressbar').waitFor();
    // The request is still held, so this click meets a running download and cancels it.
    await row.click({delay: 300});
    await row.getByRole('progressbar').waitFor({state: 'detached'});
    app.controls.release('GET /files/:file_id');

    // The document opens in a new tab, which belongs to the context and not to `page`. The wait
    // for it has to begin before the click.
    const open = async () => {
        const opened = page.context().waitForEvent('page');
        await row.click({delay: 300});
        const document = await opened;
        await document.getByText('<script>alert(1)</script> Müller').waitFor();
        // In a tab behind it, a tap can take so long that it becomes a long press.
        await document.close();
        // Until the progress bar is gone, another tap cancels the download.
        await row.getByRole('progressbar').waitFor({state: 'detached'});
    };
    await open();
    // The first `open` has loaded the file. A request would fail now, so the second `open`
    // succeeds only if the file comes from the cache.
    app.controls.fail('GET /files/:file_id');
    await open();
});

test('keys pause a video whose controls are hidden, and close it', async () => {
    postFiles({name: 'sun.mp4', content: readFileSync('server/sample/files/recordings/sunrise-timelapse.mp4')});
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'sun.mp4'}).tap();
    await waitUntilOpen(page, '~Town Square');
    const video = getGallery(page).locator('video');
    const isPaused = () => video.evaluate((element: HTMLVideoElement) => element.paused);
    await page.keyboard.press('Tab');
    await page.keyboard.press('Space');
    // This matches the button only while the controls around it are marked as hidden. It must stay
    // accessible then, because `getByRole` skips what assistive technology can't reach.
    const close = getGallery(page).locator('[data-hidden]').getByRole('button', {name: 'Close'});
    // `attached` is enough here, whereas the default would wait for a visible button.
    await close.waitFor({state: 'attached'});
    expect(await isPaused()).toBe(false);
    await page.keyboard.press('Space');
    expect(await isPaused()).toBe(true);
    // The video plays on, so that the controls hide again. Until they do, `close` finds nothing
    // and `press` waits.
    await page.keyboard.press('Space');
    await close.press('Enter');
    await getGallery(page).waitFor({state: 'detached'});
});

test('shows no length of a video until it is known, and continues where the playback has failed', async () => {
    postFiles({name: 'dawn.mp4', content: readFileSync('server/sample/files/recordings/sunrise-timelapse.mp4')});
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'dawn.mp4'}).tap();
    await waitUntilOpen(page, '~Town Square');
    const video = getGallery(page).locator('video');
    // A property on the element itself covers the getter of its prototype. The event makes the app
    // read the length again, which is now infinite, as for a stream.
    await video.evaluate((element: HTMLVideoElement) => {
        Object.defineProperty(element, 'duration', {value: Infinity});
        element.dispatchEvent(new Event('durationchange'));
    });
    // A single time remains, the position. A known length would add a second one.
    await expect.poll(() => getGallery(page).locator('time').allInnerTexts()).toEqual(['00:00']);

    const play = getGallery(page).getByRole('button', {name: 'dawn.mp4'});
    await play.click();
    // Simulates a failure two seconds into the video: the element reports an error, although the
    // recording itself is intact.
    await video.evaluate((element: HTMLVideoElement) => {
        element.currentTime = 2;
        Object.defineProperty(element, 'error', {value: {}});
        element.dispatchEvent(new Event('error'));
    });
    await page.getByRole('alertdialog').getByRole('button', {name: 'Cancel'}).click();
    expect(await play.getAttribute('aria-pressed')).toBe('false');
    await play.click();
    // A restart from the beginning would give a position below 2.
    expect(await video.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThanOrEqual(2);
});

test('saves the copy of a video that the browser can’t play', async () => {
    postFiles({name: 'phone.mp4', content: Buffer.from('No known format')});
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'phone.mp4'}).tap();
    const download = page.getByRole('alertdialog').getByRole('button', {name: 'Download Video'});
    await download.waitFor();
    app.controls.hold('GET /files/:file_id');
    await download.click();
    // `download` looks for the button anew at each use. It disappears while the request is held,
    // and the second click below waits until it is shown again.
    await download.waitFor({state: 'detached'});
    app.controls.release('GET /files/:file_id');
    const saved = page.waitForEvent('download');
    await download.click({delay: 300});
    expect((await saved).suggestedFilename()).toBe('phone.mp4');
});

test('says that a video is shown without its picture', async () => {
    // The browser finds only sound in it, as in a video whose pictures it can't decode.
    postFiles({name: 'goal.mov', content: readFileSync('server/sample/files/recordings/pump-noise.mp3')});
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'goal.mov'}).tap();
    await getGallery(page).getByText('Preview is not supported').waitFor();
});

test('shows a linked picture in its real size, and keeps the place of one that can’t be loaded', async () => {
    const {content, image} = await createPicture('lake.png', 300, 200);
    const urls = ['https://pictures.example.org/lake.png', 'https://pictures.example.org/gone.png'] as const;
    for (const url of urls) {
        // The server knows the size of both pictures in advance, 300 by 200 pixels, although one
        // of them will never load.
        app.chat.db.images.set(url, image as PostImage);
    }
    const message = `![Lake](${urls[0]} =40)\n\n![Gone](${urls[1]})`;
    createPost(app.chat, user('ben'), {channel_id: town.id, message});
    // The page is opened without signing in, so that both routes are in place before the channel
    // requests its pictures.
    const page = await app.open();
    await page.context().route(urls[0], route => route.fulfill({body: Buffer.from(content)}));
    await page.context().route(urls[1], route => route.abort());
    await app.enter(page, 'ada');
    const gone = page.getByRole('button', {name: 'Gone'});
    await gone.getByText('Gone').waitFor();
    // The height comes from the recorded size, as the request was aborted. Without it, the
    // messages would move.
    expect((await gone.boundingBox())?.height).toBe(200);
    await page.getByRole('button', {name: 'Lake'}).tap();
    // The message asks for a size of 40, but the gallery shows all 300 pixels.
    await expect.poll(() => getWidth(page, 'lake.png')).toBe(300);
});

test('shows a picture before it is sent', async () => {
    const page = await app.signIn('ada');
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('channel.post_draft.quick_actions.file_action').click();
    const {name, content: buffer} = await createPicture('draft.png', 600, 400);
    await (await chooser).setFiles({name, mimeType: 'image/png', buffer});
    await page.getByRole('button', {name, exact: true}).tap();
    const shown = getGallery(page).getByRole('img', {name});
    // `naturalWidth` is the width of the file itself, regardless of the layout, and 0 until the
    // picture has loaded.
    await expect.poll(() => shown.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(600);
    // The server refuses a link to it.
    expect(await getGallery(page).getByRole('button', {name: 'Copy Link'}).count()).toBe(0);
});
