/*
 * Checks how posts show content from outside, such as attachments, app cards, link previews and
 * videos, and what happens when a reader uses it or when its fields are invalid. Each test creates
 * its posts on the server as ben, signs in as ada and finds the rows by post id, so that posts of
 * other tests on the shared app don't get in the way. For links, the page data is put into the
 * chat's database before the post that mentions it is created.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import type {PostProps, PostRecord} from '@/model/posts/types';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {GARDEN_CARD} from '../server/sample/garden/garden';
import {startApp} from './support/app';
import {doubleClick} from './support/double_click';

/**
 * A route set on the context doesn't see requests that a service worker handles, and the video
 * test depends on such a route.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, user} = byName(app.chat);

/**
 * No test enters a channel after signing in, so the post has to be in the one that the app shows
 * first.
 */
const postMessage = (message: string, props: PostProps = {}): PostRecord =>
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message, props});

const getRow = (page: Page, post: PostRecord) => page.locator(`[data-item="${post.id}"]`);

test('sends the buttons and menus of an attachment to the integration', async () => {
    const post = postMessage('', {
        attachments: [
            {
                title: 'Build 12',
                actions: [
                    {id: 'again', name: 'Again :tada:'},
                    {id: 'never', name: 'Never', disabled: true},
                    {id: 'stop', name: 'Stop', failure: 'It has ended already.'},
                    {id: 'day', name: 'Which day?', type: 'select', options: [{text: 'Friday', value: '5'}]},
                ],
            },
        ],
    });
    const page = await app.signIn('ada');
    const row = getRow(page, post);
    let presses = 0;
    page.on('request', request => {
        // Adds 1 for a request to this action and 0 for others.
        presses += Number(request.url().endsWith('/actions/again'));
    });

    // Holds back the answer, so that the busy state lasts long enough to be seen and the second
    // click falls into it.
    app.controls.hold('POST /posts/:id/actions/:action');
    const again = row.getByRole('button', {name: 'Again 🎉'});
    await doubleClick(again);
    await row.locator('[aria-busy=true]').waitFor();
    // Without force, Playwright would wait for the disabled button to become enabled, until the
    // test timed out.
    await row.getByRole('button', {name: 'Never'}).click({force: true});
    app.controls.release('POST /posts/:id/actions/:action');
    await row.getByText('ada: Again').waitFor();
    // Checked after the answer has arrived, when a request from the second click would have been
    // counted too.
    expect(presses).toBe(1);

    await row.getByRole('button', {name: 'Stop'}).click();
    await page.getByRole('alertdialog').getByText('It has ended already.').waitFor();
    await page.getByRole('button', {name: 'OK'}).click();

    await row.getByRole('button', {name: 'Which day?'}).click();
    await page.getByText('Friday').click();
    await row.getByText('ada: Friday').waitFor();
    // The menu's button takes the name of the choice: 'Which day?' becomes 'Friday'.
    await row.getByRole('button', {name: 'Friday'}).waitFor();
});

test('calls an app from its card', async () => {
    const post = postMessage('', {app_bindings: [GARDEN_CARD]});
    const page = await app.signIn('ada');
    const row = getRow(page, post);
    await row.getByRole('button', {name: 'Water it'}).click();
    await page
        .getByRole('article')
        .getByText(/watered/i)
        .waitFor();
    await row.getByRole('button', {name: 'Remind me'}).click();
    await page.getByText('Tomorrow').click();
    await row.getByRole('button', {name: 'Tomorrow'}).waitFor();
});

test('runs no scripts from attachments, and shows attachments with invalid fields', async () => {
    const title_link = 'javascript:document.title="Taken over"';
    // Each value breaks a naive use. Every plain object inherits 'constructor', so a lookup in a
    // table of colors would find a function; 'red;}' would end a style rule early. The object, the
    // string, the number and the null stand where other types belong, and the rest of the
    // attachments must appear nevertheless.
    const post = postMessage('', {
        attachments: [
            {
                color: 'constructor',
                title: 'Press me',
                title_link,
                thumb_url: title_link,
                author_name: {},
                fields: 'none',
            },
            {color: 'red;}', text: 17, actions: [{id: 'a', name: 'Go', style: 'url(javascript:1)'}, null]},
        ],
    });
    const page = await app.signIn('ada');
    const row = getRow(page, post);
    // The number is shown as text, and the second attachment appears in spite of the invalid
    // fields in the first.
    await row.getByText('17').waitFor();
    await row.getByRole('button', {name: 'Go'}).waitFor();
    const link = row.getByRole('link', {name: 'Press me'});
    // The middle mouse button would open it without the app.
    expect(await link.getAttribute('href')).toBe('#');
    await link.click();
    // Waits for the app's reaction first, since the title would be unchanged anyway right after
    // the click.
    await page.getByText('Unable to open the link.').waitFor();
    expect(await page.title()).not.toBe('Taken over');
});

test('shows the preview of a linked page, unless the author has removed it', async () => {
    const url = 'https://pages.example.org/soil';
    app.chat.db.pages.set(url, {site_name: 'Pages', title: 'All about soil', url});
    const shown = postMessage(`Read ${url}`);
    const hidden = postMessage(`Read ${url} and [this](www.example.org/b) too`, {remove_link_preview: 'true'});
    const page = await app.signIn('ada');
    await getRow(page, shown).getByText('All about soil').waitFor();
    // The row has to be there before a missing preview means anything. The other post has shown by
    // then that the page's data does produce one.
    await getRow(page, hidden).getByText('too').waitFor();
    expect(await getRow(page, hidden).getByText('All about soil').count()).toBe(0);
    // The middle mouse button opens this address in a new tab.
    const link = getRow(page, hidden).getByRole('link', {name: 'this'});
    expect(await link.getAttribute('href')).toBe('http://www.example.org/b');
});

test('plays a linked video in the post if the server has a key for that, and says if that fails', async () => {
    // The start time of 1m30s must reach the player as 60 + 30 = 90 seconds.
    const url = 'https://www.youtube.com/watch?v=jNQXAC9IVRw&t=1m30s';
    app.chat.db.pages.set(url, {site_name: 'YouTube', title: 'Tomatoes', url});
    const post = postMessage(url);
    const page = await app.signIn('ada');
    // Answers all requests to YouTube with a stub, so the test needs no network and can look for
    // its text in the player.
    await page.context().route(/youtube/, route => route.fulfill({contentType: 'text/html', body: 'A video'}));
    const video = getRow(page, post).getByRole('button', {name: url});
    // Without a key the video opens in a new tab. The listener comes first, so that the tab can't
    // open unnoticed.
    const opened = page.waitForEvent('popup');
    // Two quick clicks would count as a double click.
    await video.press('Enter');
    await (await opened).close();

    // The banner shows that the app knows the key.
    app.controls.changeConfig({GoogleDeveloperKey: 'key', EnableBanner: 'true', BannerText: 'Videos play here.'});
    await page.getByText('Videos play here.').waitFor();
    await video.click();
    const player = getRow(page, post).locator('iframe');
    expect(await player.getAttribute('src')).toMatch(/\/embed\/jNQXAC9IVRw\?.*start=90/);
    // Sends the error from inside the frame, as the real player would, so the app sees the frame
    // as its sender. The number has to come back in the alert.
    await player
        .contentFrame()
        .getByText('A video')
        .evaluate(() => parent.postMessage('{"event":"onError","info":150}', '*'));
    await page.getByText('Details: 150').waitFor();
    await page.getByRole('button', {name: 'OK'}).click();
    // After the error the player gives way to the button again.
    await video.waitFor();
    // The press on the video hasn't opened the thread, too.
    expect(await page.locator('[data-screen=Thread]').count()).toBe(0);
});
