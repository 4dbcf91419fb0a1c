/*
 * Follows links to single messages in a browser and checks the screen they open, what the app
 * reports as read, and where Back, Cancel and the jump button lead. The tests prepare posts
 * directly on a shared server, open the app as a user, and compare the page with the server's
 * records where these matter, such as members and mention counts. Data stays between tests, so
 * counts are brought to a known value first or compared loosely.
 */
import {expect, test} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {byName} from '../server/chat/by_name';
import {getMember} from '../server/chat/rules/channels/channel_access';
import {createChannel} from '../server/chat/rules/channels/channels';
import {createPost, deletePost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {openChannel, openDrawer, waitForChannel} from './support/drawer';
import {waitForBackSteps} from './support/wait_for_back_steps';

/**
 * Without a service worker, requests go straight to the network, where page.route can catch them.
 * The test of the plugin's page needs that.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, team, user} = byName(app.chat);
const ben = user('ben');

test('asks before joining a private channel for a link, and changes nothing if the user declines', async () => {
    const cellar = createChannel(app.chat, ben, {
        team_id: team('alpha').id,
        type: 'P',
        name: 'cellar',
        display_name: 'Cellar',
    });
    const hidden = createPost(app.chat, ben, {channel_id: cellar.id, message: 'The key is under the mat.'});
    const link = `[the key](${app.url}/alpha/pl/${hidden.id})`;
    createPost(app.chat, ben, {channel_id: channel('town-square').id, message: `Here is ${link}.`});
    const isInCellar = () => app.chat.db.channelMembers.get(cellar.id)?.has(user('ada').id) ?? false;

    const ada = await app.signIn('ada');
    const follow = () => ada.getByRole('link', {name: 'the key'}).click();
    const list = ada.locator('[data-screen=Channel] [data-scroller]');
    await ada.getByRole('link', {name: 'the key'}).waitFor();
    const before = await list.innerText();

    await follow();
    await ada.getByText('Join private channel').waitFor();
    // The link's screen has a Cancel button of its own, so the last one is taken, which belongs to
    // the question on top.
    await ada.getByRole('button', {name: 'Cancel'}).last().click();
    await ada.getByTestId('permalink.screen').waitFor({state: 'hidden'});
    expect(await list.innerText()).toBe(before);
    expect(isInCellar()).toBe(false);
    await openDrawer(ada);
    // count() doesn't wait. Once Planning is there, the drawer has its channels, and a count of 0
    // for Cellar means something.
    await ada.getByRole('navigation').getByText('Planning', {exact: true}).waitFor();
    expect(await ada.getByRole('navigation').getByText('Cellar').count()).toBe(0);
    await ada.goBack();

    await follow();
    await ada.getByRole('button', {name: 'Join'}).click();
    await ada.getByTestId('permalink.screen').getByText('The key is under the mat.').waitFor();
    await ada.getByTestId('permalink.search.jump').click();
    await waitForChannel(ada, 'Cellar');
    expect(isInCellar()).toBe(true);
});

test('shows an error for a deleted message, and can jump to the newest message from a link', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const postMessage = (message: string) => createPost(app.chat, ben, {channel_id: channel('books').id, message});
    const linkTo = ({id, message}: PostRecord) => `[${message}](${app.url}/alpha/pl/${id})`;
    const deleted = postMessage('Deleted');
    postMessage('Before');
    // The inner call runs first, so 'Kept' is older than the message with the two links and comes
    // right after 'Before' by the same author.
    postMessage([postMessage('Kept'), deleted].map(linkTo).join(' '));
    // Thirty later messages push the links away from the newest end, so clicking them scrolls the
    // list and the jump has a way to go.
    Array.from({length: 30}, (_, index) => postMessage(`Page ${index}`));
    deletePost(app.chat, deleted);

    const page = await app.signIn('ben');
    await openDrawer(page);
    await page.getByRole('navigation').getByText('Books').click();
    await page.getByRole('link', {name: 'Deleted'}).click();
    await page.getByTestId('permalink.screen').getByText('Link Not Found').waitFor();
    await page.goBack();
    await page.getByRole('link', {name: 'Kept'}).click();
    const screen = page.getByTestId('permalink.screen');
    // With the author and the time, although the message above is by the same author.
    const kept = screen.getByRole('article').filter({hasText: 'Kept', has: page.getByRole('time')});
    await kept.and(page.locator(':focus')).waitFor();
    await page.getByTestId('permalink.search.jump').press('Enter');
    const list = page.locator('[data-screen=Channel] [data-scroller]');
    // Position 0 is the end with the newest message.
    await expect.poll(() => list.evaluate(element => element.scrollTop)).toBe(0);
    // Typed without choosing the text box first: after the jump, keys have to end up there.
    await page.keyboard.type('Thanks!');
    expect(await page.getByPlaceholder('Write to Books').inputValue()).toBe('Thanks!');
});

test('removes stored messages around a linked one that were deleted without an event, as during an absence', async () => {
    const postMessage = (message: string) => createPost(app.chat, ben, {channel_id: channel('budget').id, message});
    const lines = Array.from({length: 12}, (_, index) => postMessage(`Line ${index}`));
    const [line, linked] = lines.slice(5);
    const page = await app.signIn('ada');
    await openChannel(page, 'Budget');
    await page.getByText('Line 5').waitFor();
    await openChannel(page, 'Town Square');
    createPost(app.chat, ben, {channel_id: channel('town-square').id, message: `${app.url}/alpha/pl/${linked?.id}`});
    const link = page.getByRole('link', {name: linked?.id});
    await link.waitFor();

    // Changes the server's record itself, which relies on createPost returning the stored object.
    // No server function runs, so no event tells the page.
    Object.assign(line ?? {}, {delete_at: Date.now()});
    // While the answer is held, the page has to draw on what it stored during the visit to Budget.
    app.controls.hold('GET /posts/:id/thread');
    await link.click();
    const screen = page.getByTestId('permalink.screen');
    // Stored messages are shown at once.
    await screen.getByText('Line 5').waitFor();
    app.controls.release('GET /posts/:id/thread');
    await screen.getByText('Line 5').waitFor({state: 'detached'});
    await screen.getByText('Line 6').waitFor();
});

test('reads only the channel that the user goes to from a link that has started the app', async () => {
    const [square, planning] = [channel('town-square'), channel('planning')];
    const postMention = ({id}: {id: string}) => createPost(app.chat, ben, {channel_id: id, message: '@ada'});
    const countMentions = ({id}: {id: string}) => getMember(app.chat, id, user('ada').id).mention_count;
    const page = await app.signIn('ada');
    await waitForChannel(page, 'Town Square');

    // Leaves the app before posting, so that no open page can read the mentions. Then a new
    // mention waits in each of the two channels, and the link to the one in Planning starts the
    // app.
    const start = async () => {
        await page.goto('about:blank');
        postMention(square);
        await page.goto(`/alpha/pl/${postMention(planning).id}`);
        await page.getByTestId('permalink.search.jump').waitFor();
    };

    await start();
    await page.getByTestId('permalink.screen').getByRole('button', {name: 'Cancel'}).click();
    await expect.poll(() => countMentions(square)).toBe(0);
    // Planning was seen on the link's screen but not visited, so its mentions must remain. Their
    // exact number doesn't matter.
    expect(countMentions(planning)).toBeGreaterThan(0);

    await start();
    const {id} = postMention(square);
    // Waits until the new message is drawn in the channel behind the link's screen, as that would
    // be the occasion to read it by mistake.
    await page.locator(`[data-screen=Channel] [data-item="${id}"]`).waitFor();
    await page.getByTestId('permalink.search.jump').click();
    await expect.poll(() => countMentions(planning)).toBe(0);
    // Cancel brought the count to 0, start() added one mention and the test another: 0 + 1 + 1 =
    // 2. Jumping to Planning must leave them unread.
    expect(countMentions(square)).toBe(2);
});

test('reads no channel behind a plugin’s page that has started the app', async () => {
    const square = channel('town-square');
    const countMentions = () => getMember(app.chat, square.id, user('ada').id).mention_count;
    // At the root, the chat server itself answers links to plugins.
    app.controls.changeConfig({SiteURL: `${app.url}/chat`});
    const page = await app.signIn('ada');
    await expect.poll(countMentions).toBe(0);
    const start = async () => {
        await page.goto('about:blank');
        createPost(app.chat, ben, {channel_id: square.id, message: '@ada'});
        await page.goto('/chat/plugins/com.halvane.garden/map');
        // Before the first touch or key, Back leaves the app.
        await page.keyboard.press('Tab');
        await waitForBackSteps(page, 2);
    };
    await start();
    await page.frameLocator('[data-testid="plugin_internal.page"]').getByText('17 %').waitFor();
    // The one mention from start(), on top of the 0 awaited after signing in.
    expect(countMentions()).toBe(1);
    await page.goBack();
    await expect.poll(countMentions).toBe(0);

    // On a slow line, the user can go back before the code of the screen has arrived.
    await page.route('**/plugin_internal-*.js', () => {});
    // The handler above neither answers nor continues the request, so the screen's code stays on
    // its way for good.
    await start();
    await page.goBack();
    await expect.poll(countMentions).toBe(0);
    // The next test opens a link without the sub-path, so the setting has to go back.
    app.controls.changeConfig({SiteURL: app.url});
});

test('a linked message stays in place when a folded phone is opened', async () => {
    const message = 'This takes more lines in a narrow window. '.repeat(5);
    const posts = Array.from({length: 40}, () =>
        createPost(app.chat, ben, {channel_id: channel('budget').id, message}),
    );
    // Number 26 of 0 to 39 leaves long messages on both sides. Those above get shorter when the
    // window widens, which would move the row if the list didn't correct its position.
    const linked = posts[26]?.id;
    const page = await app.signIn('ada', {viewport: {width: 280, height: 653}});
    await page.goto(`/alpha/pl/${linked}`);
    const row = page.getByTestId('permalink.screen').locator(`[data-item="${linked}"]`);
    const getTop = async () => (await row.boundingBox())?.y;
    await expect.poll(getTop).toBeLessThan(100);
    // Waits until the screen has stopped moving.
    await row.click({trial: true});
    const place = await getTop();
    await page.setViewportSize({width: 720, height: 800});
    // The row has its new width after this. Without the wait, the old position could be measured
    // and pass.
    await expect.poll(() => row.evaluate(({clientWidth}) => clientWidth)).toBeGreaterThan(280);
    await expect.poll(getTop).toBe(place);
});
