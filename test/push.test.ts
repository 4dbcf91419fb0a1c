/*
 * Sends push messages to the app's service worker through Chromium's DevTools and checks the
 * notifications, the number on the icon and what the app shows when it starts next. Worker and app
 * pass data on through Cache Storage: one entry holds the message to open at the next start,
 * another the badge count. The tests share one server, so unread mentions of one test can count in
 * the next unless the channel is read.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import type {Page, Worker} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {viewChannel} from '../server/chat/rules/channels/reading';
import {createPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {waitForChannel} from './support/drawer';
import {showPage} from './support/show_page';

const app = await startApp();
const {user, channel} = byName(app.chat);

/** Returns a function that sends a push message to the page's service worker, in place of the push service. */
async function connectPush(page: Page) {
    const devtools = await page.context().newCDPSession(page);
    // Listens before the domain is enabled, because enabling it reports the registrations that
    // exist. A report can be empty, so the first one with a registration counts; resolving again
    // later has no effect.
    const registered = new Promise<string>(resolve =>
        devtools.on('ServiceWorker.workerRegistrationUpdated', ({registrations}) => {
            const [registration] = registrations;
            if (registration) {
                resolve(registration.registrationId);
            }
        }),
    );
    await devtools.send('ServiceWorker.enable');
    const registrationId = await registered;
    const origin = new URL(app.url).origin;
    return (payload: object) =>
        devtools.send('ServiceWorker.deliverPushMessage', {origin, registrationId, data: JSON.stringify(payload)});
}

/**
 * Runs inside the worker, where globalThis is its own scope. Uncontrolled windows count too, but a
 * blank page doesn't, as it is not of the app's origin.
 */
const countOpenPages = (worker: Worker) =>
    worker.evaluate(async () => {
        const {clients} = globalThis as unknown as ServiceWorkerGlobalScope;
        return (await clients.matchAll({type: 'window', includeUncontrolled: true})).length;
    });

/**
 * Returns pairs of title and body, because Notification objects can't leave the worker.
 */
const notifications = (worker: Worker) =>
    worker.evaluate(async () => {
        const {registration} = globalThis as unknown as ServiceWorkerGlobalScope;
        return (await registration.getNotifications()).map(({title, body}) => [title, body]);
    });

/** Waits for the message's notification. Chromium drops one that is queried before it is on the screen. */
async function pushAndWait(push: (payload: object) => Promise<unknown>, payload: object, worker: Worker) {
    await push(payload);
    // The pause also gives a notification that must not appear the time to do so, for the tests
    // that expect an empty list.
    await sleep(500);
    return notifications(worker);
}

test('shows a notification while the app is closed, opens its channel, and closes it once the channel is read', async () => {
    const first = await app.signIn('ada', {permissions: ['notifications']});
    await first.evaluate(() => navigator.serviceWorker.ready);
    const context = first.context();
    // This blank page stays open after the app's page closes, and the DevTools session stays with
    // it.
    const page = await context.newPage();
    const push = await connectPush(page);
    const [worker] = context.serviceWorkers();
    if (!worker) {
        throw new Error('There is no service worker.');
    }
    await first.close();
    await expect.poll(() => countOpenPages(worker)).toBe(0);

    const budget = channel('budget');
    const {id} = createPost(app.chat, user('ben'), {channel_id: budget.id, message: '@ada 12 or 13?'});
    const payload = {
        type: 'message',
        post_id: id,
        channel_id: budget.id,
        team_id: budget.team_id,
        channel_name: 'Budget',
        message: 'ben: @ada 12 or 13?',
    };
    const notify = () => pushAndWait(push, payload, worker);
    // Each try of the poll pushes again. As exactly one notification is expected, a retry can pass
    // only if a repeated message replaces the earlier one.
    await expect.poll(notify).toEqual([['Budget', 'ben: @ada 12 or 13?']]);

    // The worker can't open a page here, because browsers allow that only after a real tap.
    await worker.evaluate(async () => {
        const scope = globalThis as unknown as ServiceWorkerGlobalScope;
        const [notification] = await scope.registration.getNotifications();
        if (notification) {
            scope.dispatchEvent(new NotificationEvent('notificationclick', {notification}));
        }
    });
    // The click leaves the message in a cache under '/'. Until it is there, match() gives
    // undefined and the poll goes on. The start below then opens Budget because of it.
    await expect
        .poll(() => worker.evaluate(async () => (await caches.match('/', {cacheName: 'corvantis-launch'}))?.ok))
        .toBe(true);
    await page.goto(app.url);
    await page.getByText('12 or 13?').waitFor();

    await page.goto('about:blank');
    await expect.poll(notify).toHaveLength(1);
    await push({type: 'clear', channel_id: budget.id});
    await expect.poll(() => notifications(worker)).toEqual([]);

    // Not every device gets a message about reading while the app is closed.
    payload.channel_id = channel('planning').id;
    // notify holds on to the payload object, so it now pushes for Planning.
    await expect.poll(notify).toHaveLength(1);
    // Reads the channel on the server, with no 'clear' push from the test. The app has to find out
    // at its start that the notification is outdated.
    viewChannel(app.chat, user('ada'), channel('planning'));
    await page.goto(app.url);
    // The browser closes notifications by itself after 20 seconds.
    await expect.poll(() => notifications(worker), {timeout: 15_000}).toEqual([]);
});

test('counts messages on the icon while the app is hidden or closed, but leaves counting to an open app', async () => {
    // Removes any earlier mentions in Planning, so that the count can start at 0.
    viewChannel(app.chat, user('ada'), channel('planning'));
    const page = await app.signIn('ada', {permissions: ['notifications']});
    await page.evaluate(() => navigator.serviceWorker.ready);
    const push = await connectPush(page);
    const [worker] = page.context().serviceWorkers();
    if (!worker) {
        throw new Error('There is no service worker.');
    }
    const badge = () => worker.evaluate(async () => (await caches.match('/', {cacheName: 'corvantis-badge'}))?.text());
    await expect.poll(badge).toBe('0');
    await showPage(page, 'hidden');
    const {id: openId} = channel('town-square');
    createPost(app.chat, user('ben'), {channel_id: openId, message: '@ada 12?'});
    // The app is hidden but open and counts this mention itself. If the worker added it as well,
    // the sum below would be 5.
    await push({type: 'message', post_id: '0', channel_id: openId});
    await page.getByText('12?').first().waitFor();
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: '@ada 13?'});
    await page.goto('about:blank');
    await expect.poll(() => countOpenPages(worker)).toBe(0);
    const channel_id = channel('budget').id;
    const notify = (post_id: string) => push({type: 'message', post_id, channel_id, message: post_id});
    // The three pushes go out at once, and none may overwrite the result of another: 1 from before
    // and 3 make 4.
    await Promise.all(['1', '2', '3'].map(notify));
    await expect.poll(badge).toBe('4');

    await page.goto(app.url);
    // The pushes for Budget had no posts on the server, so the app's own count replaces the sum.
    // Town Square is read on opening, and the mention in Planning remains.
    await expect.poll(badge).toBe('1');
    await push({type: 'clear', channel_id});
    await expect.poll(() => notifications(worker)).toEqual([]);
    await page.goto('about:blank');
    await expect.poll(() => countOpenPages(worker)).toBe(0);
    await notify('4');
    await expect.poll(badge).toBe('2');
    // A phone that was offline learns at once of a message and that it was read.
    const clear = {type: 'clear', channel_id};
    // Both pushes go out together, and the list is read after the second. The message's
    // notification must not outlast the 'clear'.
    const [, shown] = await Promise.all([notify('5'), pushAndWait(push, clear, worker)]);
    expect(shown).toEqual([]);
});

test('shows a notification in front of the app only while that is locked', async () => {
    const page = await app.signIn('ada', {permissions: ['notifications']});
    await page.evaluate(() => navigator.serviceWorker.ready);
    const push = await connectPush(page);
    const [worker] = page.context().serviceWorkers();
    if (!worker) {
        throw new Error('There is no service worker.');
    }
    const payload = {type: 'message', channel_id: channel('budget').id, channel_name: 'Budget', message: '15?'};
    expect(await pushAndWait(push, payload, worker)).toEqual([]);
    // Init scripts run at the next load, before the app's own code, hence the reload. The fake
    // managed configuration makes the app demand a screen lock.
    await page.addInitScript(() => {
        const getManagedConfiguration = async () => ({inAppPinCode: 'true'});
        const managed = Object.assign(new EventTarget(), {getManagedConfiguration});
        Object.defineProperty(navigator, 'managed', {value: managed});
    });
    await page.reload();
    await page.getByText('This device must be secured with a screen lock').waitFor();
    await expect.poll(() => pushAndWait(push, payload, worker)).toEqual([['Budget', '15?']]);
});

test('signing out ends the push subscription and removes the icon’s number, even without a network', async () => {
    // Opened without signing in, because the replacements below must be in place before the app
    // subscribes.
    const page = await app.open({permissions: ['notifications']});
    // Headless Chromium has no push service.
    await page.addInitScript(() => {
        // Starts as null on each load of the page. subscribe() fills it and unsubscribe() empties
        // it, which isSubscribed sees through getSubscription().
        let subscription: object | null = null;
        PushManager.prototype.getSubscription = async () => subscription as PushSubscription | null;
        PushManager.prototype.subscribe = async options => {
            subscription = {options, unsubscribe: async () => (subscription = null)};
            return subscription as PushSubscription;
        };
    });
    const badges: number[] = [];
    // Carries each number from the page into the array here. Of the badge functions, setAppBadge
    // alone is replaced, so the app has to pass 0 to it for the removal to be seen.
    await page.exposeFunction('showBadge', (count: number) => badges.push(count));
    await page.addInitScript('navigator.setAppBadge = showBadge');
    await page.reload();
    await page.evaluate(() => navigator.serviceWorker.ready);
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: '@ada 14?'});
    await app.enter(page, 'ada');
    await expect.poll(() => badges.at(-1)).toBeGreaterThan(0);
    const isSubscribed = () =>
        page.evaluate(async () => (await (await navigator.serviceWorker.ready).pushManager.getSubscription()) !== null);
    await expect.poll(isSubscribed).toBe(true);
    // From here on no request gets through, so signing out has to do its work on the device alone.
    await page.context().setOffline(true);
    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Logout').click();
    await expect.poll(isSubscribed).toBe(false);
    await expect.poll(() => badges.at(-1)).toBe(0);
});

test('a notification of a reply starts the app with the thread and its channel', async () => {
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {id: channel_id, team_id} = channel('budget');
    const root = createPost(app.chat, user('ada'), {channel_id, message: 'Who orders the seeds?'});
    createPost(app.chat, user('ben'), {channel_id, root_id: root.id, message: 'I do.'});
    const page = await app.signIn('ada');
    await page.evaluate(
        async payload => {
            // Writes what a click on a notification leaves for the next start. Pages and worker
            // share the caches of their origin.
            const launch = await caches.open('corvantis-launch');
            await launch.put('/', new Response(JSON.stringify(payload)));
        },
        {type: 'message', channel_id, team_id, root_id: root.id},
    );
    await page.reload();
    // Until the page is touched, Back leaves the app.
    await page.locator('[data-screen=Thread]').getByText('I do.').click();
    // The test never opened Budget itself, so the start must have put the channel below the
    // thread.
    await page.goBack();
    await waitForChannel(page, 'Budget');
});
