/*
 * Drives the thread screens in a real browser against one app and chat server that all tests here
 * share. Signed-in pages play the user ada, sometimes on two devices at once, while posts,
 * archiving and unfollowing by others go straight into the server through its rule functions,
 * without a second browser. The tests then look at what the pages show, or read the server's data
 * to see what the app has reported. Most of them use the planning channel and the sample message
 * about Monday, whose ID is looked up once and is part of the test IDs of its row. Since many
 * checks are about something that must not happen, the order of the waits matters: first a sign
 * that the change has arrived, then the check.
 */
import type {Locator, Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {archiveChannel, restoreChannel} from '../server/chat/rules/channels/channels';
import {createPost, deletePost} from '../server/chat/rules/posts/posts';
import {followThread} from '../server/chat/rules/threads/threads';
import {startApp} from './support/app';
import {openChannel, openDrawer} from './support/drawer';
import {activeScreen} from './support/open_screen';

/**
 * No real service worker runs here, which is why `push` dispatches its events on
 * `navigator.serviceWorker` itself.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, user} = byName(app.chat);
const root = [...app.chat.db.posts.values()].find(({message}) => message === 'Shall we meet on Monday?');
const root_id = root?.id ?? '';

/**
 * Writes to the server directly as ben, so that the pages learn of the reply only from the server,
 * as they would with another person's device.
 */
const postReply = (message: string) =>
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, root_id, message});

/** Lets a push message about the planning channel arrive, or the user tap its notification. */
const push = (page: Page, payload: object, tapped: boolean) =>
    page.evaluate(data => navigator.serviceWorker.dispatchEvent(new MessageEvent('message', {data})), {
        push: {payload: {type: 'message', channel_id: channel('planning').id, ...payload}, tapped},
    });

/**
 * Returns only when the row of the sample thread is there, so callers can use the list at once. It
 * doesn't suit a list in which many newer threads come before that row.
 */
async function openThreads(page: Page) {
    await openDrawer(page);
    await page.getByTestId('threads_sidebar_entry').click();
    await page.getByTestId(`global_threads.${root_id}.item`).waitFor();
}

test('updates threads that are read or answered on another device', async () => {
    // Set before anyone signs in, so that the app starts with it. The server is shared and one of
    // the tests turns the setting off, so a test can't count on what an earlier one has left.
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const phone = await app.signIn('ada');
    const tablet = await app.signIn('ada');
    await openThreads(phone);
    await openThreads(tablet);
    const row = tablet.getByTestId(`global_threads.${root_id}.item`);
    const mentions = tablet.getByTestId(`global_threads.${root_id}.unread_mentions`);

    postReply('@ada or Tuesday?');
    await mentions.waitFor();
    await phone.getByTestId(`global_threads.${root_id}.item`).click();
    const thread = phone.locator('[data-screen=Thread]');
    await thread.getByText('or Tuesday?').waitFor();
    // The phone has opened the thread, and the tablet hears of it only through the server.
    await mentions.waitFor({state: 'hidden'});

    await thread.getByTestId('thread.post_draft.post.input').fill('Tuesday it is.');
    await thread.getByRole('button', {name: 'Send'}).click();
    // The sample thread has one reply. With ben's and the one just sent there are three, and ben's
    // next one makes four.
    await row.getByText('3 replies').waitFor();

    postReply('@ada good.');
    await thread.getByRole('main').getByText('good.').waitFor();
    // Shows that the tablet has received the reply. Without this wait, the next line could pass
    // before the mention had a chance to appear.
    await row.getByText('4 replies').waitFor();
    await mentions.waitFor({state: 'hidden'});
    // The line stays above the replies that were unread when the thread was opened.
    expect(await thread.getByText('New Messages').count()).toBe(1);

    // The profile covers the thread, which stays open below it. A reply that arrives now has not
    // been seen, so it must stay unread until the user goes back.
    await thread.getByRole('button', {name: 'ben'}).first().click();
    await phone.locator('[data-screen=UserProfile]').waitFor();
    postReply('@ada are you there?');
    await mentions.waitFor();
    // Leaves time for a mistaken report that the thread was read to reach the tablet.
    await phone.waitForTimeout(300);
    expect(await mentions.count()).toBe(1);
    await phone.goBack();
    await mentions.waitFor({state: 'hidden'});
});

test('a tap anywhere on the text of a message or thread doesn’t press the buttons around it', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const page = await app.signIn('ada');
    // Reports taps instead of letting them open something. The clicks of a test are those of a mouse, also on a phone.
    const pressed = await page.evaluateHandle(() => {
        const buttons: string[] = [];
        const onClick = (event: Event) => {
            if ((event as PointerEvent).pointerType === 'touch') {
                // The listener runs in the capture phase on the window, so stopping the event here
                // keeps it from every handler further down. Clicks with a mouse pass, which lets
                // `openChannel` and `openThreads` work as usual.
                event.stopPropagation();
                // The markup of the button tells in a failed comparison which one was hit.
                buttons.push((event.target as Element).closest('button')?.outerHTML ?? 'none');
            }
        };
        addEventListener('click', onClick, true);
        // The handle refers to the live array, so later taps show up in it. Loading the page again
        // would lose both the array and the listener.
        return buttons;
    });
    const tapAllOver = async (text: Locator) => {
        // Waits until it has stopped moving.
        await text.click({trial: true});
        const {x = 0, y = 0, width = 0, height = 0} = (await text.boundingBox()) ?? {};
        // Two lines, 4 pixels inside the upper and lower edge of the text, where a button nearby
        // would most easily catch the tap.
        for (const line of [y + 4, y + height - 4]) {
            for (const share of [0.02, 0.15, 0.3, 0.5, 0.8]) {
                await page.touchscreen.tap(x + width * share, line);
            }
        }
    };
    await openChannel(page, 'Planning');
    await tapAllOver(page.getByText('Shall we meet on Monday?'));
    await openThreads(page);
    await tapAllOver(page.getByText('Shall we meet on Monday?'));
    // Two lines with five taps each, in the channel and in the list of threads, make 2 × 5 × 2 =
    // 20 clicks. The count also proves that no tap got lost.
    await expect.poll(() => pressed.jsonValue()).toEqual(Array(20).fill('none'));
});

test('a tap on the line below a mention opens the thread', async () => {
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: '@cleo\nthe door is open'});
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    const mention = page.getByRole('article').filter({hasText: 'the door is open'}).getByRole('link');
    // Hovering scrolls the link into view and waits until it rests, so the box measured next is
    // still right for the tap.
    await mention.hover();
    const {x = 0, y = 0, height = 0} = (await mention.boundingBox()) ?? {};
    // Aims at the second line of the message, just below the link: if that starts at 100 and is 20
    // high, the tap lands at 126.
    await page.touchscreen.tap(x + 10, y + height + 6);
    await activeScreen(page, 'Thread').waitFor();
});

test('marks the channel as read when the user returns to it from the threads', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const page = await app.signIn('ada');
    await openDrawer(page);
    const planning = page.getByRole('navigation').getByText('Planning', {exact: true});
    // Opening the channel first makes it the one that the user returns to, and leaves no older
    // mentions in the count.
    await planning.click();
    await openThreads(page);
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: '@ada are you there?'});
    const mentions = () => app.chat.db.channelMembers.get(channel('planning').id)?.get(user('ada').id)?.mention_count;
    // `createPost` has already updated the server's data when it returns, so this needs no
    // polling, unlike the app's answer below.
    expect(mentions()).toBe(1);
    await openDrawer(page);
    await planning.click();
    await expect.poll(mentions).toBe(0);
});

test('closes only the thread of an archived channel that was opened from the list of threads', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const page = await app.signIn('ada');
    await openThreads(page);
    const row = page.getByTestId(`global_threads.${root_id}.item`);
    await row.click();
    archiveChannel(app.chat, user('ada'), channel('planning'));
    const closeButton = page.getByRole('button', {name: 'Close Channel'});
    await closeButton.click();
    // Waits until the button has left the document, so the row is checked after the thread has
    // closed. If the list had closed too, the row would be gone.
    await closeButton.waitFor({state: 'detached'});
    expect(await row.isVisible()).toBe(true);
    // Tests further down post to this channel too.
    restoreChannel(app.chat, user('ada'), channel('planning'));
});

test('an open thread stays unfollowed if the user has unfollowed it on another device during an outage', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {id: channel_id, team_id} = channel('planning');
    const question = createPost(app.chat, user('ada'), {channel_id, message: 'Who has the keys?'});
    const answer = (message: string) => createPost(app.chat, user('ben'), {channel_id, root_id: question.id, message});
    const {create_at} = answer('Not me.');
    const getMembership = () => app.chat.db.threads.get(question.id)?.get(user('ada').id);
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await page.getByText('Who has the keys?').click();
    const thread = activeScreen(page, 'Thread');
    // The app must have reported the thread as read before the connection goes. A report that
    // arrived later could follow the thread again and spoil the test.
    await expect.poll(() => getMembership()?.last_viewed_at).toBeGreaterThan(create_at);
    await page.context().setOffline(true);
    await page.getByTestId('network_indicator').getByText('No internet connection').waitFor({state: 'attached'});
    // Changes the membership on the server while the page is offline, as another device would. The
    // page can learn of it only after it reconnects.
    followThread(app.chat, user('ada'), team_id, question, false);
    answer('Ask Cleo.');
    // Comes before the page is online again, so that it already applies to the first attempt to
    // reconnect.
    app.controls.refuseResuming(true);
    await page.context().setOffline(false);
    await thread.getByText('Ask Cleo.').waitFor();
    // Marking the new reply as read would follow the thread again.
    await thread.getByRole('button', {name: 'Follow', exact: true}).waitFor();
    expect(getMembership()?.following).toBe(false);
});

test('keeps the channel unread while the user reads a thread of another one, also without collapsed threads', async () => {
    app.controls.changeConfig({CollapsedThreads: 'disabled'});
    const {id: channel_id} = channel('town-square');
    const question = createPost(app.chat, user('ben'), {
        channel_id: channel('planning').id,
        message: '@ada who cooks?',
    });
    const page = await app.signIn('ada');
    // Reaching the thread through the mentions leaves town-square as the channel behind it,
    // without opening planning.
    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Recent Mentions').click();
    await page.getByRole('article').filter({hasText: 'who cooks?'}).press(' ');
    await page.getByText('Reply', {exact: true}).click();
    await page.locator('[data-screen=Thread]').getByText('who cooks?').waitFor();
    // This goes to the channel behind the thread, which the user can't see. Its mention must
    // therefore still count at the end.
    createPost(app.chat, user('ben'), {channel_id, message: '@ada who eats?'});
    await push(page, {root_id: question.id}, false);
    // Both checks below are for things that must not happen, so a mistaken notification or read
    // report gets half a second to show up.
    await page.waitForTimeout(500);
    expect(await page.getByTestId('notification').count()).toBe(0);
    expect(app.chat.db.channelMembers.get(channel_id)?.get(user('ada').id)?.mention_count).toBe(1);
});

test('a notification replaces the open thread, and there is none for a visible thread', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {id: channel_id} = channel('planning');
    const other = createPost(app.chat, user('ben'), {channel_id, message: 'Who brings the cake?'});
    const page = await app.signIn('ada');
    await openThreads(page);
    await page.getByTestId(`global_threads.${root_id}.item`).click();
    await page.locator('[data-screen=Thread]').getByText('on Monday?').waitFor();

    await push(page, {root_id: other.id}, true);
    await page.locator('[data-screen=Thread]').getByText('the cake?').waitFor();
    // Polls because the old screen may still be there for a moment while the new one opens.
    await expect.poll(() => page.locator('[data-screen=Thread]').count()).toBe(1);
    await push(page, {root_id: other.id}, false);
    await page.waitForTimeout(300);
    expect(await page.getByTestId('notification').count()).toBe(0);
    // The sample thread has been replaced and is no longer visible, so a message in it does call
    // for a notification.
    await push(page, {root_id}, false);
    await page.getByTestId('notification').waitFor();

    await page.locator('[data-screen=Thread]').getByRole('button', {name: 'ben'}).first().click();
    await page.locator('[data-screen=UserProfile]').waitFor();
    // With the profile on top, even the open thread counts as hidden. Of three messages in quick
    // succession, only the last may remain on display.
    await Promise.all(['Who?', 'Me?', 'You?'].map(message => push(page, {root_id: other.id, message}, false)));
    await page.getByTestId('notification').getByText('You?').waitFor();
    expect(await page.getByTestId('notification').count()).toBe(1);
});

test('the list of threads has no gap after an old thread has changed, and stays in place when it is answered', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {id: channel_id} = channel('planning');
    const roots = Array.from({length: 40}, (_, index) =>
        createPost(app.chat, user('ada'), {channel_id, message: `Question ${index}`}),
    );
    // Gives each question two replies, in the order of the questions. `first` is thus a reply to
    // Question 0, the oldest thread, and Question 39 is the newest.
    const [first] = roots.flatMap(({id}) =>
        [1, 2].map(() => createPost(app.chat, user('ben'), {channel_id, root_id: id, message: 'Yes.'})),
    );
    const page = await app.signIn('ada');
    const rowOf = (index: number) => page.getByTestId(`global_threads.${roots[index]?.id}.item`);
    await openDrawer(page);
    await page.getByTestId('threads_sidebar_entry').click();
    await rowOf(39).waitFor();
    if (first) {
        // Changes the oldest thread while the list shows the newest. If the list took it for the
        // next one after those it has loaded, the threads between them would be missing and row 5
        // would not turn up.
        deletePost(app.chat, first);
    }
    const list = page.getByTestId('global_threads');
    await expect
        .poll(async () => {
            // Scrolls in small steps, so that the list can load and draw further rows on the way.
            await list.evaluate(element => element.scrollBy(0, 300));
            return rowOf(5).isVisible();
        })
        .toBe(true);

    const getTop = async () => (await rowOf(5).boundingBox())?.y;
    const getOffset = () => list.evaluate(element => element.scrollTop);
    const [top, offset] = [await getTop(), await getOffset()];
    createPost(app.chat, user('ben'), {channel_id, root_id: roots[0]?.id, message: 'Or no.'});
    // The answered thread moves from the end to a place above row 5. The list has to scroll by the
    // height that was added, say from 2000 to 2080 for a row of 80, to keep row 5 where it was.
    // The larger offset also shows that the change has arrived.
    await expect.poll(getOffset).toBeGreaterThan(offset);
    expect(await getTop()).toBe(top);

    // A new thread waits until the rows may move.
    const {id: root_id} = createPost(app.chat, user('ada'), {channel_id, message: 'Question 40'});
    createPost(app.chat, user('ben'), {channel_id, root_id, message: 'Yes.'});
    createPost(app.chat, user('ben'), {channel_id, root_id: roots[5]?.id, message: '@ada No.'});
    // This mention was posted after the new thread. Once it shows, the absence of the new row
    // means that the list holds it back, not that the news is still on its way.
    await page.getByTestId(`global_threads.${roots[5]?.id}.unread_mentions`).waitFor();
    const newRow = page.getByTestId(`global_threads.${root_id}.item`);
    expect(await newRow.count()).toBe(0);
    await newRow.waitFor({state: 'attached'});
});

test('offers another try to load missing replies, unless the message is deleted', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {id: channel_id} = channel('planning');
    const question = createPost(app.chat, user('ben'), {channel_id, message: 'Who has the tickets?'});
    createPost(app.chat, user('ben'), {channel_id, root_id: question.id, message: 'Not me.'});
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    // Set after the channel has loaded and before the thread opens. The failure has no end, so
    // repeated attempts can't make the button disappear.
    app.controls.fail('GET /posts/:post_id/thread', 500, Number.POSITIVE_INFINITY);
    await page.getByText('Who has the tickets?').click();
    const retry = page.getByTestId('thread.retry');
    await retry.waitFor();
    const thread = page.locator('[data-screen=Thread]');
    app.controls.fail('POST /posts');
    await thread.getByRole('textbox').fill('Nor me.');
    await thread.getByRole('button', {name: 'Send', exact: true}).click();
    await thread.getByRole('button', {name: 'Unable to send your message'}).waitFor();
    // A reply of the user's own that could not be sent must not pass for the missing ones.
    expect(await retry.isVisible()).toBe(true);
    deletePost(app.chat, question);
    // Loading still fails at this point, so the button can only go because the message is deleted.
    await retry.waitFor({state: 'hidden'});
    expect(await thread.getByText('(message deleted)').isVisible()).toBe(true);
});
