/*
 * Runs the app in a browser against a chat server in the test's own process, and checks that
 * screens recover from a lost network or a failed request. The tests change and read the server's
 * data directly through app.chat, while app.controls makes requests fail or wait. They share one
 * server, and nothing here undoes its changes, so posts, channels and the setting for threads last
 * into later tests.
 */
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createChannel} from '../server/chat/rules/channels/channels';
import {createPost, pinPost} from '../server/chat/rules/posts/posts';
import {toThreadRecord} from '../server/chat/rules/threads/threads';
import {startApp} from './support/app';
import {openChannel, openDrawer, waitForChannel} from './support/drawer';
import {openScreen} from './support/open_screen';

const app = await startApp();
const {channel, team, user} = byName(app.chat);
const {id: planning} = channel('planning');

test('loads the content of screens that were opened without a network when it is back', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const root = createPost(app.chat, user('ada'), {channel_id: planning, message: 'Who has the key?'});
    for (const message of ['@ada me', '@ada or Gil', '@ada no, me']) {
        createPost(app.chat, user('ben'), {channel_id: planning, root_id: root.id, message});
    }
    const countMentions = () => toThreadRecord(app.chat, user('ada').id, root, false).unread_mentions;
    const page = await app.signIn('ada');
    const thread = page.locator('[data-screen=Thread]');
    const link = page.getByTestId('permalink.screen');
    await waitForChannel(page, 'Town Square');
    // After the next start, the app's files are cached.
    await page.evaluate(async () => void (await navigator.serviceWorker.ready));
    await page.reload();
    await waitForChannel(page, 'Town Square');

    await page.context().setOffline(true);
    await openDrawer(page);
    await page.getByRole('navigation').getByText('Off-Topic', {exact: true}).click();
    await waitForChannel(page, 'Off-Topic');
    await page.goto('/alpha/channels/budget');
    await waitForChannel(page, 'Budget');
    await page.getByText('Messages will load when you have an internet connection.').waitFor();
    await page.getByRole('textbox').fill('Is there any left?');
    await page.getByRole('button', {name: 'Send'}).click();
    await page.getByText('Is there any left?').waitFor();
    await page.context().setOffline(false);
    // Nothing in the page is touched after the network is back, so the app itself has to load the
    // channel.
    await page.getByText('Beginning of Budget').waitFor();

    await openDrawer(page);
    await page.getByRole('navigation').getByText('Planning', {exact: true}).click();
    await page.getByText('Who has the key?').waitFor();
    await page.context().setOffline(true);
    // The channel's messages are loaded, but the thread was not open before, so its replies are
    // still to be fetched. A failed attempt must not mark it as read, hence the 3 below.
    await page.getByText('Who has the key?').click();
    await thread.getByTestId('thread.retry').waitFor();
    expect(countMentions()).toBe(3);
    await page.context().setOffline(false);
    await thread.getByText('no, me').waitFor();
    await expect.poll(countMentions).toBe(0);
    await page.goBack();

    await page.getByRole('button', {name: 'Search'}).click();
    const field = page.getByTestId('search.search_bar.search.input');
    await field.fill('minute');
    await field.press('Enter');
    const found = page.getByTestId('search.results_list').getByText('Do you have a minute?');
    await found.waitFor();
    // Fails the search for 'hour' alone: without a count as third argument the failure doesn't
    // last, and the later Refresh gets an answer.
    app.controls.fail('POST /teams/:id/posts/search', 400);
    await field.fill('hour');
    await field.press('Enter');
    const refresh = page.getByRole('button', {name: 'Refresh'});
    await refresh.waitFor();
    // The earlier results stay visible.
    await found.waitFor();
    // Refresh searches for the new text.
    await field.fill('have');
    await refresh.click();
    // The earlier results were visible all along, so finding them proves something only after the
    // button has gone. 'have' is in the found message, 'hour' is not.
    await refresh.waitFor({state: 'hidden'});
    await found.waitFor();
    await page.context().setOffline(true);
    await found.click();
    await link.getByText('Messages will load when you have an internet connection.').waitFor();
    await page.context().setOffline(false);
    await link.getByText('Of course.').waitFor();
});

test('loads more pages if the first ones don’t fill the list', async () => {
    const [ada, ben] = [user('ada'), user('ben')];
    // Ada creates 65 channels, plot-10 to plot-74, and Ben the last 5. Two-digit numbers keep the
    // names in numeric order, so Ben's channels come after all of hers.
    for (let index = 10; index < 80; index++) {
        const name = `plot-${index}`;
        createChannel(app.chat, index < 75 ? ada : ben, {
            team_id: team('alpha').id,
            type: 'O',
            name,
            display_name: name,
        });
    }
    const page = await app.signIn('ada');
    await openDrawer(page);
    await page.getByRole('button', {name: 'Add Channels: CHANNELS'}).click();
    await page.getByText('More Channels', {exact: true}).click();
    // The test doesn't scroll, so the list has to ask for further pages by itself until Ben's
    // channels arrive.
    for (const name of ['plot-75', 'plot-79']) {
        await page.getByTestId('more_channels.custom_list').getByText(name).waitFor();
    }
});

test('updates an open list of pinned messages after an outage', async () => {
    const pin = (message: string) =>
        pinPost(app.chat, createPost(app.chat, user('ben'), {channel_id: planning, message}), true);
    pin('The key is under the mat.');
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await openScreen(page, 'PinnedPosts');
    const list = page.getByTestId('pinned_messages.screen');
    await list.getByText('under the mat').waitFor();
    await page.context().setOffline(true);
    // Waits until the app has noticed the outage, so that the next message is pinned while it is
    // cut off. 'attached' asks for the text in the document, whether visible or not.
    await page.getByTestId('network_indicator').getByText('No internet connection').waitFor({state: 'attached'});
    pin('The key is in the shed.');
    // Set before the network returns, so that the app can't catch up by resuming and has to load
    // the list anew.
    app.controls.refuseResuming(true);
    await page.context().setOffline(false);
    await list.getByText('in the shed').waitFor();
});

test('ends a search when the user empties the field, or removes the failed search from the recent ones', async () => {
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'Search'}).click();
    const field = page.getByTestId('search.search_bar.search.input');
    const results = page.getByText('Search Results');
    app.controls.hold('POST /teams/:id/posts/search');
    await field.fill('minute');
    await field.press('Enter');
    await results.waitFor();
    // The held request is still unanswered here, so the results close while the search is running.
    await field.fill('');
    await results.waitFor({state: 'detached'});
    app.controls.release('POST /teams/:id/posts/search');
    // With an infinite count, each further search fails, and the Refresh button can't give way to
    // results.
    app.controls.fail('POST /teams/:id/posts/search', 500, Number.POSITIVE_INFINITY);
    await field.fill('hour');
    await field.press('Enter');
    await page.getByRole('button', {name: 'Refresh'}).waitFor();
    await page.getByRole('button', {name: 'Remove: hour'}).click();
    await results.waitFor({state: 'detached'});
});
