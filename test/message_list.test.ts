/*
 * Opens the message list of a channel in a browser and checks which rows it renders, where they
 * stand on the screen and which messages count as unread. The tests write to `app.chat` directly
 * and watch how the page reacts; many of them note the top edge of a row, change something around
 * it, wait until the change is rendered and compare the edge again. They share one app and the
 * array `posts`, so they build on each other in the order written. A post added to town-square
 * must also go into `posts`, because `openChannel` waits for its last entry and `scroll` looks up
 * rows in it.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {byName} from '../server/chat/by_name';
import {getMember} from '../server/chat/rules/channels/channel_access';
import {createChannel} from '../server/chat/rules/channels/channels';
import {markUnread, viewChannel} from '../server/chat/rules/channels/reading';
import {createPost, deletePost, editPost} from '../server/chat/rules/posts/posts';
import {savePreferences} from '../server/chat/rules/users/preferences';
import {startApp} from './support/app';
import {openDrawer, waitForChannel} from './support/drawer';
import {showPage} from './support/show_page';
import {createTouch} from './support/touch';

const app = await startApp({serviceWorkers: 'block'});
const {channel, team, user} = byName(app.chat);
const {id: channel_id} = channel('town-square');
const people = [user('ben'), user('cleo')];

/**
 * Numbers the messages across all tests, so that no two of them begin with the same words.
 */
let count = 0;
/**
 * Writes the next numbered message, with `lines` further lines below the first. The caller has to
 * add it to `posts`.
 */
const postMessage = (lines = 0): PostRecord => {
    const message = `Message ${count}.${'\nAnd more.'.repeat(lines)}`;
    // The authors change after every second message: 0 and 1 shifted right give 0, which is ben, 2
    // and 3 give 1, which is cleo, and 4 gives ben again. So the list has neighbours by the same
    // author as well as by different ones.
    return createPost(app.chat, people[(count++ >> 1) % 2] ?? user('ben'), {channel_id, message});
};
const readAll = async () => {
    viewChannel(app.chat, user('ada'), channel('town-square'));
    // Posts from the same millisecond would count as read.
    await new Promise(resolve => setTimeout(resolve, 5));
};
/**
 * Messages 0 to 159 are read. Every other one has a second line, so that the rows differ in
 * height.
 */
const posts = Array.from({length: 160}, (_, index) => postMessage(index % 2));
await readAll();
/**
 * Message 160 is the first unread one. With the 89 after it, 90 are unread and `posts` has 250
 * entries, whose index equals their number until other tests add more.
 */
const firstNew = postMessage();
posts.push(firstNew, ...Array.from({length: 89}, (_, index) => postMessage(index % 2)));

const getList = (page: Page) => page.locator('[data-screen=Channel] [data-scroller]');
/**
 * Without a post, the selector looks for the item "undefined" and finds no row, so a wait for it
 * fails instead of accepting another row.
 */
const getRow = (page: Page, post?: PostRecord, of = getList(page)) => of.locator(`[data-item="${post?.id}"]`);
/**
 * The distance from the top of the page's viewport, not of the list. It is negative once the
 * beginning of a row has left the screen, and undefined if the row has no box.
 */
const getTop = async (page: Page, post?: PostRecord, of = getList(page)) =>
    (await getRow(page, post, of).boundingBox())?.y;

/** Scrolls the list, and returns the first visible post. */
const scroll = async (page: Page, distance: number, of = getList(page)): Promise<PostRecord | undefined> => {
    const id = await of.evaluate(async (element, pixels) => {
        element.scrollBy(0, pixels);
        const {top, bottom} = element.getBoundingClientRect();
        // After a long distance, the rows there are not drawn yet.
        for (let before = Number.NaN; ; before = element.scrollHeight) {
            await new Promise(resolve => setTimeout(resolve, 300));
            const rows = [...element.querySelectorAll<HTMLElement>('[data-item]')];
            // Rows are in the order of the document. One that begins less than 100 pixels below
            // the top edge is passed over, as it may be partly covered or cut off.
            const first = rows.find(item => item.getBoundingClientRect().top > top + 100);
            // If the first such row begins below the bottom edge, no row begins in view, and the
            // loop goes on waiting.
            if (first && first.getBoundingClientRect().top < bottom && element.scrollHeight === before) {
                return first.dataset.item;
            }
        }
    }, distance);
    return posts.find(post => post.id === id);
};

/** Signs in and waits for the channel's newest message. */
async function openChannel(): Promise<Page> {
    const page = await app.signIn('ada');
    await getRow(page, posts.at(-1)).waitFor();
    return page;
}

test('a button loads and shows the first unread message', async () => {
    const page = await openChannel();
    // The first new message and the 89 after it.
    await page.getByRole('log').getByText('90 new messages').waitFor();
    // A glance at another app changes nothing.
    await showPage(page, 'hidden');
    await showPage(page, 'visible');
    const button = page.getByRole('button', {name: /new messages/});
    await button.click();
    await getRow(page, firstNew).waitFor();
    await button.waitFor({state: 'hidden'});
    await expect.poll(() => getTop(page, firstNew)).toBeLessThan(160);
    const getLineTop = async () => (await getList(page).getByText('New Messages').boundingBox())?.y;
    await expect.poll(getLineTop).toBeLessThan(120);
    // Screen readers go on reading there, and scroll on without losing the focus.
    const focusedLine = page.getByRole('heading', {name: 'New Messages'}).and(page.locator(':focus'));
    await focusedLine.waitFor();
    // From the text box, they go to the newest message.
    await getRow(page, posts.at(-30)).waitFor({state: 'detached'});
    expect(await getRow(page, posts.at(-1)).count()).toBe(1);
    await page.keyboard.press('End');
    // Post 175 is 15 below the first new one. When its row is removed, the line is far out of view
    // as well, but it has to remain in the document, because removing it would drop the focus.
    await getRow(page, posts[posts.indexOf(firstNew) + 15]).waitFor({state: 'detached'});
    await focusedLine.waitFor({state: 'attached'});
});

test('copies all selected messages with their authors, also those far from the view', async () => {
    const page = await app.signIn('ada', {isMobile: false, hasTouch: false});
    const getText = (post?: PostRecord) => getRow(page, post).getByText(/^Message/);
    // This sets the fixed end of the selection at the beginning of the third message from the end.
    await getText(posts.at(-3)).selectText();
    const first = await scroll(page, -5000);
    // Shift extends the selection from its fixed end up to the click. The click hits the very
    // beginning of the text, so this message is selected completely.
    await getText(first).click({modifiers: ['Shift'], position: {x: 0, y: 5}});
    await page.keyboard.press('ControlOrMeta+C');
    // The rows between are removed again.
    await getRow(page, posts.at(-12)).waitFor({state: 'detached'});
    // Pasting into the text box makes the content of the clipboard readable.
    const textBox = page.getByTestId('channel.post_draft.post.input');
    await textBox.click();
    await page.keyboard.press('ControlOrMeta+V');
    const text = await textBox.inputValue();
    // The selection ends where the third message from the end begins, so that one is left out: of
    // 250 posts, 246 is the last index in the slice.
    const selected = posts.slice(first && posts.indexOf(first), -3);
    // Compares the first lines only. This shows that no message is missing, doubled or out of
    // order, including those whose rows were not rendered when the text was copied.
    expect(text.match(/Message \d+\./g)).toEqual(selected.map(({message}) => message.split('\n')[0]));
    expect(text).toContain('Cleo Marsh');
});

test('after a pause, the line and the button show where the user has stopped reading', async () => {
    const page = await openChannel();
    // Messages from the first second of a connection may count as missed: the server sends its time in whole seconds.
    await page.waitForTimeout(1100);
    // Arrives while the page is visible and the list is at its end, so it is the last message the
    // user has seen before the pause.
    const read = postMessage();
    posts.push(read);
    await getRow(page, read).waitFor();
    await showPage(page, 'hidden');
    // If the connection resumed, the messages could arrive in parts. The line would move once the user has seen a part.
    app.controls.refuseResuming(true);
    posts.push(...Array.from({length: 30}, () => postMessage()));
    await showPage(page, 'visible');
    await page.getByRole('button', {name: '30 new messages'}).click();
    const getItems = () =>
        getList(page).evaluate(list =>
            [...list.querySelectorAll<HTMLElement>('[data-item]')].map(row => row.dataset.item),
        );
    await expect
        .poll(async () => {
            const items = await getItems();
            // The row directly before the line. While the line isn't rendered, `indexOf` gives -1,
            // the index becomes -2 and the value is undefined, so the poll tries again.
            return items[items.indexOf('start-of-new-messages') - 1];
        })
        .toBe(read.id);
});

test('messages that arrive out of sight stay unread on all devices until the end of the list is in view', async () => {
    const page = await openChannel();
    const getMentions = () => getMember(app.chat, channel_id, user('ada').id).mention_count;
    const mention = () => posts.push(createPost(app.chat, user('ben'), {channel_id, message: '@ada, look!'}));
    // Moves the end of the list out of view before the mention arrives.
    await scroll(page, -1000);
    mention();
    await openDrawer(page);
    const row = page.getByRole('navigation').getByRole('button', {name: /^Town Square/});
    await row.getByText('1', {exact: true}).waitFor();
    expect(getMentions()).toBe(1);
    await page.keyboard.press('Escape');
    // Further than the list was scrolled up, so it stops at the newest end. That is what marks the
    // mention as read on the server, a moment later, hence the poll.
    await scroll(page, 10_000);
    await expect.poll(getMentions).toBe(0);

    // Now the list is at its end, but the drawer lies over it. The new mention must stay unread,
    // also after the user has left for another channel from there.
    await openDrawer(page);
    mention();
    await row.getByText('1', {exact: true}).waitFor();
    await page.getByRole('navigation').getByText('Off-Topic', {exact: true}).click();
    await waitForChannel(page, 'Off-Topic');
    await openDrawer(page);
    await row.getByText('1', {exact: true}).waitFor();
    expect(getMentions()).toBe(1);
});

test('the number of new messages can be hidden, also if the user has marked them as unread', async () => {
    const page = await openChannel();
    const button = page.getByRole('button', {name: /new messages/});
    // Marked on the server while the channel is open, so the page has to learn of it through its
    // connection.
    markUnread(app.chat, user('ada'), posts.at(-30) as PostRecord);
    await expect
        .poll(async () => {
            // Small steps up, repeated until the button appears. The count isn't checked here, so
            // the pattern in `button` leaves the number open.
            await scroll(page, -80);
            return button.isVisible();
        })
        .toBe(true);
    // The search is limited to the bar with the count, so that no other button called "Close" can
    // match.
    await page
        .getByTestId(/more_messages_button/)
        .getByRole('button', {name: 'Close'})
        .click();
    await button.waitFor({state: 'hidden'});
});

test('opens at the newest message, and scrolls to new ones', async () => {
    await readAll();
    // Only the beginning of the first one is above the view.
    posts.push(postMessage(13), ...Array.from({length: 12}, () => postMessage()));
    const page = await openChannel();
    // Compares the lower edges: with a row from 600 to 690 in a view that ends at 700, the
    // difference is 10 and passes. A row without a box counts as ending at 0, which fails for a
    // view of normal height.
    const expectAtEnd = async (post?: PostRecord) => {
        const {y = 0, height = 0} = (await getRow(page, post).boundingBox()) ?? {};
        const view = (await getList(page).boundingBox()) ?? {y: 0, height: 0};
        expect(Math.abs(view.y + view.height - y - height)).toBeLessThan(24);
    };
    await page.getByRole('button', {name: '13 new messages'}).waitFor();
    await expectAtEnd(posts.at(-1));
    // With such a row, the list can scroll a little further than to the position 0.
    await getRow(page, posts.at(-1)).evaluate(row => {
        row.style.paddingTop = '0.5px';
    });
    await getList(page).evaluate(
        list =>
            new Promise(resolve => {
                // The listener must be there before the scrolling starts. The event needs a real
                // change of position, which the added half pixel makes possible at the end of the
                // list.
                list.addEventListener('scrollend', resolve, {once: true});
                list.scrollTo(0, 99);
            }),
    );
    // A message of one line and one of nine: the list has to follow both, also from the position
    // slightly past 0.
    for (const lines of [0, 8]) {
        const post = postMessage(lines);
        posts.push(post);
        await getRow(page, post).waitFor();
        await expectAtEnd(post);
    }
});

test('a mouse wheel that was turned too far at the newest end scrolls back at once', async () => {
    const page = await openChannel();
    const list = getList(page);
    // With fractional heights, which most fonts and zoom levels have, the browser can scroll to 1.
    await list.locator('> :first-child').evaluate(element => element.style.setProperty('padding-bottom', '0.6px'));
    await list.hover();
    // First far towards the end, where there is nothing left to scroll, then back. The way back
    // must not be used up by the 1200 pixels before it.
    for (const distance of [1200, -240]) {
        await page.mouse.wheel(0, distance);
        await page.waitForTimeout(500);
    }
    // Position 0 is the newest end, and older posts have negative positions. Of the 240 pixels
    // back, more than 50 must have had an effect.
    expect(await list.evaluate(({scrollTop}) => scrollTop)).toBeLessThan(-50);
});

test('pulling up the end of the list refreshes it', async () => {
    const page = await openChannel();
    const touch = await createTouch(page);
    // The wait starts together with the touch, so a request that is sent before the finger is
    // lifted is noticed too.
    await Promise.all([page.waitForRequest('**/channels/*/posts?*'), touch([195, 650, 195, 350])]);
});

test('visible posts don’t move when others are added, edited or deleted, or when a bar appears', async () => {
    const page = await openChannel();
    const read = await scroll(page, -2000);
    const index = posts.findIndex(({id}) => id === read?.id);
    const place = await getTop(page, read);

    // With the read post at index 200, these are 194, 201 and 204: one edited above it, one edited
    // just below it and one deleted further down. If `scroll` found no post, the index is -1,
    // `above` is undefined and the test stops with the error.
    const [above, below, gone] = [posts[index - 6], posts[index + 1], posts[index + 4]];
    if (!above || !below || !gone) {
        throw new Error('The list did not move.');
    }
    editPost(app.chat, above, `Longer.${'\nMuch.'.repeat(15)}`);
    editPost(app.chat, below, `Longer.${'\nMuch.'.repeat(15)}`);
    deletePost(app.chat, gone);
    posts.push(postMessage(3));
    // All three changes must be rendered before the place is compared, or the comparison could
    // succeed before anything has happened. The rows above and further down may be outside the
    // view, so for them it is enough to be in the document.
    await getRow(page, below).getByText('Longer.').waitFor();
    await getRow(page, above).getByText('Longer.').waitFor({state: 'attached'});
    await getRow(page, gone).getByText('(message deleted)').waitFor({state: 'attached'});
    // The browser corrects the place when it draws the next frame.
    await expect.poll(() => getTop(page, read)).toBe(place);

    const bar = page.getByTestId('network_indicator').getByText('No internet connection');
    // The bar takes space when it appears and gives it back when it goes. The post must hold its
    // place both times.
    for (const [isOffline, state] of [
        [true, 'visible'],
        [false, 'hidden'],
    ] as const) {
        await page.context().setOffline(isOffline);
        await bar.waitFor({state});
        await expect.poll(() => getTop(page, read)).toBe(place);
    }
});

test('the list follows a finger while older posts are rendered above', async () => {
    const page = await openChannel();
    // Chromium may measure the page between two frames at any time, for example when another finger touches it.
    await page.evaluate(() => {
        const options = {childList: true, subtree: true};
        // Reading `offsetHeight` forces the browser to compute the layout. The observer does so
        // right after each batch of changes to the document, before the next frame is drawn.
        new MutationObserver(() => document.body.offsetHeight).observe(document.body, options);
    });
    // Sends single touch events. No end of the touch is sent, so the finger stays down while the
    // older rows are added.
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove', y: number) =>
        devtools.send('Input.dispatchTouchEvent', {type, touchPoints: [{x: 195, y}]});
    await touch('touchStart', 300);
    const distance = 6000;
    // 101 moves of 60 pixels, about one per frame at 60 frames a second. The first one is at the
    // starting point.
    for (let moved = 0; moved <= distance; moved += 60) {
        await touch('touchMove', 300 + moved);
        await new Promise(resolve => setTimeout(resolve, 16));
    }
    // Older posts have negative positions, so the sign is turned to get the distance the list has
    // moved.
    const getDistance = () => getList(page).evaluate(list => -list.scrollTop);
    await expect.poll(getDistance).toBeGreaterThan(distance - 100);
    // The jumps were longer than that.
    expect(await getDistance()).toBeLessThan(distance + 100);
});

test('visible posts don’t move near the start of a short channel when many others arrive', async () => {
    const {id: channel_id} = channel('planning');
    const write = (count: number) =>
        Array.from({length: count}, () => createPost(app.chat, user('ben'), {channel_id, message: 'One more step.'}));
    // The eleventh of 30 posts. These are not added to `posts`, so the result of `scroll` is of no
    // use in this channel.
    const [read] = write(30).slice(-20);
    const page = await app.signIn('ada');
    await page.goto('/alpha/channels/planning');
    await getRow(page, read).waitFor();
    await scroll(page, -60);
    const place = await getTop(page, read);
    // The row of the last of the 25 shows that the others have arrived as well. It is below the
    // view and therefore only has to be attached.
    const newest = write(25).at(-1);
    await getRow(page, newest).waitFor({state: 'attached'});
    await expect.poll(() => getTop(page, read)).toBe(place);
});

test('scrolling on from the start of a channel doesn’t return to it when images are rendered', async () => {
    const {id: channel_id} = channel('budget');
    const message = `![a seedling](${app.url}/icons/icon-192.png)${'\nAnd more.'.repeat(12)}`;
    const [first] = Array.from({length: 30}, () => createPost(app.chat, user('ben'), {channel_id, message}));
    const page = await app.signIn('ada');
    await page.goto('/alpha/channels/budget');
    await getList(page).getByText('And more.').last().waitFor();
    // One jump reaches the oldest row that is loaded so far, so the jumps are repeated until the
    // first message has been rendered.
    while (!(await getRow(page, first).isVisible())) {
        await scroll(page, -10_000);
    }
    // `isVisible` is also true for a rendered row outside the viewport, so one more jump makes
    // sure that the list is at its very start.
    await scroll(page, -10_000);
    const place = (await getTop(page, first)) ?? 0;
    // `distance` is the sum of the steps of 500. If the first message starts at 200, it must be at
    // -300 after the first step and at -2300 after the fifth. The precision of -1 allows a
    // deviation of less than 5 pixels.
    for (const distance of [500, 1000, 1500, 2000, 2500]) {
        await scroll(page, 500);
        expect(await getTop(page, first)).toBeCloseTo(place - distance, -1);
    }
});

test('visible posts don’t move when older ones are loaded', async () => {
    const page = await openChannel();
    // Held only after the channel has opened, so that the newest posts are there, but the answer
    // with older ones waits until the place is noted.
    app.controls.hold('GET /channels/:id/posts');
    const read = await scroll(page, -100_000);
    const place = await getTop(page, read);
    const heightOf = () => getList(page).evaluate(element => element.scrollHeight);
    const height = await heightOf();
    app.controls.release('GET /channels/:id/posts');
    await expect.poll(heightOf).toBeGreaterThan(height + 1000);
    // Scrolling by 0 moves nothing, but returns only when the height has stopped changing.
    await scroll(page, 0);
    expect(await getTop(page, read)).toBe(place);
});

test('a message that is read stays in place when the device is turned', async () => {
    const page = await openChannel();
    await page.setViewportSize({width: 844, height: 390});
    // 61 lines, much more than the 390 pixels of the turned screen can show.
    const read = postMessage(60);
    posts.push(read, ...Array.from({length: 30}, () => postMessage()));
    await getRow(page, posts.at(-1)).waitFor();
    await getRow(page, read).evaluate(row => row.scrollIntoView());
    // The message fills most of the view, and `scroll` waits until the one below it is visible.
    await scroll(page, 150);
    const place = (await getTop(page, read)) ?? 0;
    await page.setViewportSize({width: 390, height: 844});
    await scroll(page, 0);
    expect(await getTop(page, read)).toBeCloseTo(place, -1);
});

test('a message near the start of a channel stays in place when the window gets narrower', async () => {
    const options = {team_id: team('alpha').id, type: 'O', name: 'garden', display_name: 'Garden'} as const;
    const {id: channel_id} = createChannel(app.chat, user('ada'), options);
    const message = 'This takes more lines in a narrow window. '.repeat(5);
    const written = Array.from({length: 25}, () => createPost(app.chat, user('ada'), {channel_id, message}));
    const page = await app.signIn('ada', {viewport: {width: 820, height: 1180}});
    await page.goto('/alpha/channels/garden');
    // The seventh of 25, so few messages are above it to make up for a change in height.
    const read = written[6];
    await getRow(page, read).evaluate(row => row.scrollIntoView());
    await scroll(page, 0);
    const place = (await getTop(page, read)) ?? 0;
    await page.setViewportSize({width: 400, height: 1180});
    await scroll(page, 0);
    expect(await getTop(page, read)).toBeCloseTo(place, -1);
});

test('visible posts don’t move near the start of a channel when the keyboard closes', async () => {
    const {id: channel_id} = channel('off-topic');
    const [first] = Array.from({length: 40}, () =>
        createPost(app.chat, user('ben'), {channel_id, message: 'A number.'}),
    );
    const page = await app.signIn('ada');
    await page.goto('/alpha/channels/off-topic');
    await page.getByRole('textbox').focus();
    // A lower viewport stands for the open keyboard; it gets 344 pixels higher again when the
    // keyboard closes.
    await page.setViewportSize({width: 390, height: 500});
    while (!(await getRow(page, first).isVisible())) {
        await scroll(page, -10_000);
    }
    await scroll(page, -10_000);
    // Slightly away from the start, so that the additional height could show what is above the
    // first message and move it.
    await scroll(page, 150);
    const place = await getTop(page, first);
    await page.setViewportSize({width: 390, height: 844});
    await scroll(page, 0);
    expect(await getTop(page, first)).toBe(place);
});

test('an expanded message stays in place, and expanded after scrolling away', async () => {
    const post = postMessage(60);
    posts.push(post);
    const page = await openChannel();
    const more = getRow(page, post).getByRole('button', {name: 'Show more'});
    // The row gets higher when the button is added.
    await more.waitFor();
    const place = (await getTop(page, post)) ?? 0;
    await more.click();
    await scroll(page, 0);
    expect(Math.abs(((await getTop(page, post)) ?? 0) - place)).toBeLessThan(5);
    // A row with the focus would stay, and so would the newest ones.
    await getRow(page, post).getByRole('button', {name: 'Show less'}).blur();
    posts.push(...Array.from({length: 6}, () => postMessage()));
    // Far enough up for the row to be removed. What was expanded must therefore be remembered
    // outside the row, which is built anew on the way back.
    await scroll(page, -10_000);
    await getRow(page, post).waitFor({state: 'detached'});
    // 0 is the newest end of the list.
    await getList(page).evaluate(element => element.scrollTo(0, 0));
    await getRow(page, post).getByRole('button', {name: 'Show less'}).waitFor();
});

test('an expanded message stays in place if its beginning is out of view', async () => {
    const post = postMessage(60);
    // The six messages after it push its beginning above the upper edge, which the check for a
    // negative place confirms.
    posts.push(post, ...Array.from({length: 6}, () => postMessage()));
    const page = await openChannel();
    const more = getRow(page, post).getByRole('button', {name: 'Show more'});
    await more.waitFor();
    await scroll(page, 0);
    const place = (await getTop(page, post)) ?? 0;
    expect(place).toBeLessThan(0);
    await more.click();
    // The new height shows that the message is expanded. Without this wait, the place could be
    // compared while nothing has changed yet.
    await expect.poll(async () => (await getRow(page, post).boundingBox())?.height).toBeGreaterThan(1200);
    await expect.poll(async () => Math.abs(((await getTop(page, post)) ?? 0) - place)).toBeLessThan(5);
});

test('shows the times of the device’s own time zone, also after a move to another one', async () => {
    const options = {team_id: team('alpha').id, type: 'O', name: 'music', display_name: 'Music'} as const;
    const {id: channel_id} = createChannel(app.chat, user('ada'), options);
    // In UTC both messages are from January 1. In New York, five hours behind in winter, the first
    // is from 11 PM on December 31 and the second from midnight on January 1, so a second date
    // must appear.
    for (const hour of [4, 5]) {
        const post = createPost(app.chat, user('ben'), {channel_id, message: 'Listen!'});
        // Changes the stored post itself, before the page loads it.
        post.create_at = Date.UTC(2020, 0, 1, hour);
    }
    const page = await app.signIn('ada');
    const devtools = await page.context().newCDPSession(page);
    await page.goto('/alpha/channels/music');
    // The system message about the new channel has the current time.
    const messages = getList(page).getByRole('article').filter({hasText: 'Listen!'});
    await messages.getByText('4:00 AM').waitFor();
    // The app doesn't need the server for this.
    const save = 'PUT /users/me/patch';
    app.controls.hold(save);
    await devtools.send('Emulation.setTimezoneOverride', {timezoneId: 'America/New_York'});
    await showPage(page, 'hidden');
    await showPage(page, 'visible');
    await messages.getByText('11:00 PM').waitFor();
    await getList(page).getByText('Tue, Dec 31, 2019').waitFor();
    await getList(page).getByText('Wed, Jan 01, 2020').waitFor();
    app.controls.release(save);
});

test('shows days in the user’s time zone', async () => {
    const books = channel('books');
    createPost(app.chat, user('ben'), {channel_id: books.id, message: 'Paper'});
    const post = createPost(app.chat, user('ben'), {channel_id: books.id, message: 'Ink'});
    // 8 PM on January 1 in Kiritimati, but 7 PM on December 31 in Pago Pago. The date in the list
    // tells which of the two zones was used.
    post.create_at = Date.UTC(2020, 0, 1, 6);
    user('ben').timezone = {useAutomaticTimezone: 'false', automaticTimezone: '', manualTimezone: 'Pacific/Kiritimati'};
    // The two zones are 25 hours apart, so that they never have the same date.
    const page = await app.signIn('ben', {timezoneId: 'Pacific/Pago_Pago'});
    await page.goto('/alpha/channels/books');
    await getList(page).getByText('Wed, Jan 01, 2020').waitFor();
    await getList(page).getByText('Today').waitFor();
    await page.getByRole('button', {name: 'Search'}).first().click();
    await page.getByTestId('search.on_section').click();
    // The current month or day in the zone of the user's settings, which can be a day ahead of the
    // browser's own. The calendar must still let the user choose it.
    const now = (options: Intl.DateTimeFormatOptions) =>
        new Date().toLocaleDateString('en', {timeZone: 'Pacific/Kiritimati', ...options});
    await page
        .getByRole('region', {name: now({month: 'long', year: 'numeric'})})
        .getByRole('button', {name: now({day: 'numeric'}), exact: true, disabled: false})
        .waitFor();
});

test('loads older posts until one is visible', async () => {
    const {id: channel_id} = channel('budget');
    createPost(app.chat, user('ben'), {channel_id, message: 'Before the crowd'});
    // These are newer than the message above and hidden by the preference below. The list starts
    // with nothing to show and has to go on loading without any scrolling.
    for (let index = 0; index < 150; index++) {
        createPost(app.chat, user('ben'), {channel_id, message: 'joined', type: 'system_join_channel'});
    }
    savePreferences(app.chat, user('ada').id, [{category: 'advanced_settings', name: 'join_leave', value: 'false'}]);
    const page = await app.signIn('ada');
    await page.goto('/alpha/channels/budget');
    await getList(page).getByText('Before the crowd').waitFor();
});

test('visible replies don’t move after scrolling far up in a long thread', async () => {
    const root_id = posts.at(-1)?.id;
    // Replies are in `posts` too, so that `scroll` can find them in the thread, and the last one
    // is what `openChannel` waits for.
    const reply = (index: number) =>
        createPost(app.chat, user('ben'), {channel_id, root_id, message: `Reply ${index}.`});
    posts.push(...Array.from({length: 300}, (_, index) => reply(index)));
    const page = await openChannel();
    await getRow(page, posts.at(-1)).click();
    const thread = page.locator('[data-screen=Thread] [data-scroller]');
    await thread.locator('[data-item]').last().waitFor();
    const read = await scroll(page, -8000, thread);
    const place = await getTop(page, read, thread);
    // The replies follow each other in `posts`, so this is the reply ten places above the read
    // one: rendered, but out of view.
    const above = posts[posts.findIndex(({id}) => id === read?.id) - 10];
    if (!above) {
        throw new Error('The list did not move.');
    }
    editPost(app.chat, above, `Longer.${'\nMuch.'.repeat(5)}`);
    await getRow(page, above, thread).getByText('Longer.').waitFor({state: 'attached'});
    await expect.poll(() => getTop(page, read, thread)).toBe(place);
});
