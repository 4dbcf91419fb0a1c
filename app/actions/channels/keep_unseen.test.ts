/*
 * Checks that messages stay unread until the user sees them, and read once seen on some device,
 * even if requests, answers and events are late, lost or out of order. Each test starts with
 * `openPlanning`, where ada has read the channel to its end. Then requests are held, hooked with
 * `meanwhile` or replaced through `fetch`, while others write or ada acts elsewhere. `getUnread`
 * shows the server's side, and the selectors show the app's. The server is shared, so a test has
 * to release what it holds and allow resuming again.
 */
import {expect, it, onTestFinished, vi} from 'vitest';
import {close} from '@/actions/live/close_connection';
import {init} from '@/actions/live/connection';
import {createPost} from '@/actions/posts/send_post';
import type {PostRecord} from '@/model/posts/types';
import {
    countUnseen,
    getNewMessages,
    getUnreadChannelIds,
    isManuallyUnread,
} from '@/store/selectors/channels/unread_counts';
import type {Thunk} from '@/store/store';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {markUnread, viewChannel} from '../../../server/chat/rules/channels/reading';
import {createPost as createOnServer} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {meanwhile} from '../../../test/support/meanwhile';
import {openTeam} from '../../../test/support/open_team';
import type {TestApp} from '../../../test/support/test_app';
import {getChannelAndMyMember} from './load_channel';
import {handleListMoved, markChannelViewedAndRead, setChannelCovered} from './mark_channel_read';
import {handleSelectChannel} from './switch_channel';
import {waitForViewReport} from './view_reports';

const chat = await startChat();
const {channel, user} = byName(chat.chat);

// The server never uses a time twice, so its clock can be some milliseconds ahead. Here, the app shares it.
vi.spyOn(Date, 'now').mockImplementation(() => chat.chat.now());

/** Opens a channel with a connected app, and sees everything. `getUnread` returns the first message that is unread on the server. */
async function openPlanning() {
    // The server outlives each test, so ada's sessions from earlier ones are ended before she
    // signs in again.
    chat.controls.endSessions('ada');
    const ada = await openTeam(chat, 'ada');
    const planning = ada.idOf('planning');
    // The server's clock is known only to the second otherwise.
    ada.client.getLatestTime = time => time;
    await connect(ada);
    await ada.dispatch(handleSelectChannel(planning));
    // `see` and `scrollUp` leave `isLineSeen` at true and differ in `isAtEnd` alone. Tests in
    // which the line above new messages has to stay pass false.
    const move = (isAtEnd: boolean, isLineSeen = true) =>
        ada.dispatch(handleListMoved(planning, {isAtEnd, isLineSeen}));
    const see = () => move(true);
    const write = (message: string, author = 'ben') =>
        createOnServer(chat.chat, user(author), {channel_id: planning, message});
    // Starts from a channel that is read to its end, so that the first unread message in a test is
    // one that the test wrote.
    see();
    await ada.settle();
    return {
        ada,
        planning,
        move,
        see,
        write,
        /** Scrolls up, and lets another user write a message. */
        async writeBelowView(message: string) {
            move(false, false);
            write(message);
            // Waits for exactly one unseen message. A test that calls this twice has to move to
            // the end in between, or the count would go on to two.
            await ada.until(state => countUnseen(state, planning).messages === 1);
        },
        scrollUp: () => move(false),
        leave: () => ada.dispatch(handleSelectChannel(ada.idOf('budget'))),
        open: () => ada.dispatch(handleSelectChannel(planning)),
        // Changes the server's data directly, as another device would. The app can learn of it
        // just through events or by loading.
        readElsewhere: () => viewChannel(chat.chat, user('ada'), channel('planning')),
        getUnread() {
            const {last_viewed_at} = getMember(chat.chat, planning, user('ada').id);
            const posts = chat.chat.db.channelPosts.get(planning);
            // For posts from 10, 20 and 30 in this order and a last view at 15, this is the
            // message from 20. Undefined means that the server has nothing unread.
            return posts?.find(({create_at}) => create_at > last_viewed_at)?.message;
        },
    };
}

/** The user leaves the channel while a report about it is running, and misses a message. */
async function leaveDuringReport({ada, planning, leave, write}: Awaited<ReturnType<typeof openPlanning>>) {
    // Has to come before the report starts. The report then reaches the server after "Wait!" was
    // written, and a view dated by its arrival would cover that message.
    chat.controls.hold('POST /channels/members/me/view');
    ada.dispatch(markChannelViewedAndRead(planning));
    await leave();
    write('Wait!');
    await ada.until(state => countUnseen(state, planning).messages === 1);
    chat.controls.release('POST /channels/members/me/view');
    // Callers go on when the report has ended, so they check what remains of its effects.
    await waitForViewReport(ada.services, planning);
}

/** Makes all requests fail for a moment after the next answer from a URL that contains the text. */
function loseNetworkAfter(app: TestApp, request: string): void {
    const {environment} = app.client;
    const {fetch} = environment;
    const loseRequests = () => {
        // Rejects with a TypeError, as `fetch` does when there is no network, so the app sees a
        // lost connection and not an answer with an error.
        environment.fetch = () => Promise.reject(new TypeError('No network'));
        // The network returns after 200 ms, which lets later attempts get through.
        setTimeout(() => {
            environment.fetch = fetch;
        }, 200);
    };
    meanwhile(app, loseRequests, request);
}

const message = (channel_id: string) => createPost({channel_id, message: 'On my way.'});

/** Calls `handle` in place of the next request for a message. `send` sends that request. */
function interceptMessage({client}: TestApp, handle: (send: () => Promise<Response>) => Promise<Response>): void {
    const {environment} = client;
    const {fetch = globalThis.fetch} = environment;
    environment.fetch = (url, init) => {
        const send = () => fetch(url, init);
        if (!url.endsWith('/posts') || init.method !== 'post') {
            return send();
        }
        // Restored before `handle` runs, so that one message is intercepted, and both a retry and
        // the requests that `handle` causes go the normal way. `send` keeps its own reference to
        // the real `fetch`.
        environment.fetch = fetch;
        return handle(send);
    };
}

// A row has the way to stop seeing the channel, the way to see it again, a label for the title,
// the path of the held request, the action that sends it and whether its answer gets lost.
it.each<['leave' | 'scrollUp', 'see' | 'open', string, string, (channelId: string) => Thunk<unknown>, boolean?]>([
    ['leave', 'open', 'a message', '/posts', message],
    ['leave', 'open', 'a report', '/channels/members/me/view', markChannelViewedAndRead],
    ['leave', 'open', 'a report without an answer', '/channels/members/me/view', markChannelViewedAndRead, true],
    ['scrollUp', 'see', 'a message', '/posts', message],
    ['scrollUp', 'see', 'a report', '/channels/members/me/view', markChannelViewedAndRead],
])('after "%s", keeps unread what others write until "%s", though %s arrives later', async (...row) => {
    const [stop, resume, , path, read, isLost = false] = row;
    const {ada, planning, write, getUnread, ...user} = await openPlanning();
    chat.controls.hold(`POST ${path}`);
    if (isLost) {
        // The rejection replaces an answer that the server has already given, so the request took
        // effect although the app sees a failure.
        meanwhile(ada, () => Promise.reject(new TypeError('The answer got lost.')), path);
    }
    ada.dispatch(read(planning));
    // "Hurry!" arrives during the held request and is seen. "Wait!" comes after the user has
    // stopped looking. The boundary has to fall between them: keeping the whole view would hide
    // "Wait!", and taking it back entirely would make "Hurry!" unread again.
    const {id} = write('Hurry!');
    await ada.until(({entities}) => entities.posts.posts.has(id));
    user.see();
    await user[stop]();
    write('Wait!');
    await ada.until(state => countUnseen(state, planning).messages === 1);
    chat.controls.release(`POST ${path}`);
    await ada.settle();
    // Polling allows for a short time in which the server has the message as read, until the app
    // has corrected that.
    await expect.poll(getUnread).toBe('Wait!');
    expect(countUnseen(ada.getState(), planning).messages).toBeGreaterThan(0);
    await user[resume]();
    await expect.poll(getUnread).toBeUndefined();
    expect(countUnseen(ada.getState(), planning).messages).toBe(0);
});

it('keeps unread what others write before a report arrives, though the event about the report is late', async () => {
    const opened = await openPlanning();
    const {ada, planning, getUnread} = opened;
    await leaveDuringReport(opened);
    // Sent by hand after the report has ended, so it is certain to be late. The app must not take
    // it for a new view that includes "Wait!".
    chat.chat.hub.publish('channel_viewed', {channel_id: planning}, {user_id: user('ada').id});
    await ada.settle();
    await expect.poll(getUnread).toBe('Wait!');
    expect(countUnseen(ada.getState(), planning).messages).toBe(1);
});

it('keeps unread what others write before a report arrives, though the network fails right after that', async () => {
    const opened = await openPlanning();
    const {ada, getUnread} = opened;
    // Set up before the report starts, because it waits for the answer to that. The app's next
    // requests then fail, and "Wait!" has to become unread on the server nevertheless.
    loseNetworkAfter(ada, '/view');
    await leaveDuringReport(opened);
    await expect.poll(getUnread).toBe('Wait!');
});

it('keeps unread what others write before a message arrives, though a report ends during its request', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    chat.controls.hold('POST /posts');
    // The app loads the channel again before the answer to the message.
    meanwhile(ada, () => ada.dispatch(getChannelAndMyMember(planning)), '/posts');
    const sending = ada.dispatch(message(planning));
    // This report runs and ends while the message is still held. "Wait!" is written after it, so
    // the late arrival of the message is what could mark it as read.
    await ada.dispatch(markChannelViewedAndRead(planning));
    await waitForViewReport(ada.services, planning);
    await leave();
    write('Wait!');
    await ada.until(state => getUnreadChannelIds(state).includes(planning));
    chat.controls.release('POST /posts');
    await sending;
    await expect.poll(getUnread).toBe('Wait!');
    expect(getUnreadChannelIds(ada.getState())).toContain(planning);
});

it('keeps unread what others write before a message arrives, though its request has failed by then', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    interceptMessage(ada, async send => {
        await leave();
        write('Wait!');
        await ada.until(state => countUnseen(state, planning).messages === 1);
        // The app sees its request fail, but the server gets the message 100 ms later. "Wait!" is
        // older than that arrival, so the message must not make it read.
        setTimeout(send, 100);
        throw new TypeError('No network');
    });
    await ada.dispatch(message(planning));
    await expect.poll(getUnread).toBe('Wait!');
});

it('leaves the line above earlier new messages in place', async () => {
    const {ada, planning, move, writeBelowView, getUnread} = await openPlanning();
    await writeBelowView('First');
    // Reaches the end without having seen the line, so the line above "First" stays.
    move(true, false);
    await ada.settle();
    // Taken before "Wait!" exists. Marking "Wait!" as unread again must not move the line from
    // "First" down to it.
    const {viewedAt} = getNewMessages(ada.getState(), planning);
    chat.controls.hold('POST /posts');
    const sending = ada.dispatch(message(planning));
    await writeBelowView('Wait!');
    chat.controls.release('POST /posts');
    await sending;
    await expect.poll(getUnread).toBe('Wait!');
    await ada.settle();
    expect(getNewMessages(ada.getState(), planning).viewedAt).toBe(viewedAt);
});

it('keeps unread what the user marks on another device after an event about a mark from here was missed', async () => {
    const {ada, planning, see, scrollUp, write, getUnread} = await openPlanning();
    chat.controls.hold('POST /posts');
    const sending = ada.dispatch(message(planning));
    scrollUp();
    write('Wait!');
    await ada.until(state => countUnseen(state, planning).messages === 1);
    // Closes the connection while this request is running, so that the app misses the event about
    // its own mark.
    meanwhile(ada, () => ada.dispatch(close(true)), '/members/me');
    chat.controls.release('POST /posts');
    await sending;
    await expect.poll(getUnread).toBe('Wait!');
    // With resuming refused, the app starts a new connection and cannot count on getting the
    // missed event later.
    chat.controls.refuseResuming(true);
    await connect(ada);
    await ada.settle();
    chat.controls.refuseResuming(false);
    see();
    await expect.poll(getUnread).toBeUndefined();

    const post = write('Look!');
    await ada.until(({entities}) => entities.posts.posts.has(post.id));
    await ada.settle();
    // An app that still expected the event about its own mark could mistake this one for it and
    // not accept that the user chose this on another device.
    markUnread(chat.chat, user('ada'), post);
    await ada.until(state => isManuallyUnread(state, planning));
    await ada.settle();
    expect(getUnread()).toBe('Look!');
});

it('keeps read what the user has answered on another device, though a message from here arrives later', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    chat.controls.hold('POST /posts');
    ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    await leave();
    write('Which room?');
    // Ada's own answer, written on the server as from another device, makes "Which room?" read.
    // The message that is still held arrives after it and must not bring the question back as
    // unread.
    const {id} = write('Number four.', 'ada');
    await ada.until(({entities}) => entities.posts.posts.has(id));
    chat.controls.release('POST /posts');
    await ada.settle();
    expect(getUnread()).toBeUndefined();
});

it('keeps unread what others wrote during an outage in which the user answers and leaves', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    // Without a connection, the app does not hear of "Wait!" when it is written. It has to find
    // out after `init` that its own message arrived later than one that the user never saw.
    ada.dispatch(close(true));
    write('Wait!');
    chat.controls.hold('POST /posts');
    const sending = ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    await leave();
    chat.controls.release('POST /posts');
    await sending;
    ada.dispatch(init());
    await expect.poll(getUnread).toBe('Wait!');
    await ada.until(state => getUnreadChannelIds(state).includes(planning));
});

it('marks nothing as unread in a channel that shows what others wrote during an outage', async () => {
    const {ada, write, planning} = await openPlanning();
    ada.dispatch(close(true));
    const {id} = write('Wait!');
    await ada.dispatch(message(planning));
    // Drops the requests recorded so far, so that the check at the end covers just those after the
    // outage.
    ada.take();
    ada.dispatch(init());
    await ada.until(({entities}) => entities.posts.posts.has(id));
    await ada.settle();
    // The channel is still open and shows "Wait!" by now, so its being read is correct, and there
    // is no view to take back.
    expect(ada.take().requests).not.toContain('POST /users/:id/posts/:id/set_unread');
});

it('keeps unread what others wrote in a channel that the user opened, answered and left without a connection', async () => {
    const {ada, leave, open, write, getUnread, planning} = await openPlanning();
    await leave();
    ada.dispatch(close(true));
    await open();
    await ada.settle();
    // Written when the opened channel has finished loading and no events arrive, so the user
    // answers and leaves without seeing it.
    write('Wait!');
    await ada.dispatch(message(planning));
    await leave();
    ada.dispatch(init());
    await expect.poll(getUnread).toBe('Wait!');
    await ada.until(state => getUnreadChannelIds(state).includes(planning));
});

// The value is a message that another user writes during the outage, or undefined for none. The
// second row makes sure that the user's own message alone does not leave the channel unread.
it.each(['Wait!', undefined])(
    'counts right after an outage during the request for a message (later: %s)',
    async later => {
        const {ada, planning, leave, write, getUnread} = await openPlanning();
        interceptMessage(ada, async send => {
            await leave();
            ada.dispatch(close(true));
            if (later) {
                write(later);
            }
            // The server has the message before the app connects again, but the answer is returned
            // after that. The app therefore loads the channel with its own message in it while it
            // still waits for the answer.
            const answer = await send();
            chat.controls.refuseResuming(true);
            await connect(ada);
            const sentAt = chat.chat.db.channels.get(planning)?.last_post_at;
            // Waits until the store has the server's time of the last post. Otherwise, the answer
            // could come before the app has caught up, and the test would miss the case that it is
            // for.
            await ada.until(({entities}) => entities.channels.channels[planning]?.last_post_at === sentAt);
            chat.controls.refuseResuming(false);
            return answer;
        });
        await ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
        await expect.poll(getUnread).toBe(later);
        await ada.until(state => getUnreadChannelIds(state).includes(planning) === Boolean(later));
    },
);

it('keeps unread what others wrote while a screen covered the channel, until that closes', async () => {
    const {ada, planning, write, getUnread} = await openPlanning();
    chat.controls.hold('POST /posts');
    const sending = ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    // The channel stays the current one, but what arrives from now on is hidden. "Wait!" therefore
    // has to remain unread although the user never left.
    ada.dispatch(setChannelCovered(true));
    const {id} = write('Wait!');
    await ada.until(({entities}) => entities.posts.posts.has(id));
    chat.controls.release('POST /posts');
    await sending;
    // Another reason to compare the channel with the server while that is running.
    ada.dispatch(setChannelCovered(true));
    await expect.poll(getUnread).toBe('Wait!');
    await ada.settle();
    // Uncovering the channel shows "Wait!", which counts as reading it, on the server too.
    ada.dispatch(setChannelCovered(false));
    await expect.poll(getUnread).toBeUndefined();
    expect(getUnreadChannelIds(ada.getState())).not.toContain(planning);
});

it('keeps read what the user reads on another device before a report from here gets through', async () => {
    const {ada, planning, leave, write, readElsewhere, getUnread} = await openPlanning();
    ada.dispatch(close(true));
    // The first report fails with status 503, so the one that gets through comes after "Wait!" was
    // written and read elsewhere. The app has not shown that message, but must not mark it as
    // unread.
    chat.controls.fail('POST /channels/members/me/view', 503);
    ada.dispatch(markChannelViewedAndRead(planning));
    await leave();
    write('Wait!');
    readElsewhere();
    await waitForViewReport(ada.services, planning);
    await ada.settle();
    expect(getUnread()).toBeUndefined();
});

// With "Wait!", the app knows the last message before it goes offline. With "Hello?", the last one
// is written during the outage, and the app learns of it when it is already read.
it.each(['Wait!', 'Hello?'])(
    'keeps read what the user reads on another device while a message from here waits for a network (last: %s)',
    async last => {
        const {ada, planning, move, write, writeBelowView, readElsewhere, getUnread} = await openPlanning();
        await writeBelowView('Look!');
        move(true, false);
        await writeBelowView('Wait!');
        await ada.settle();
        const {environment} = ada.client;
        const {fetch} = environment;
        environment.fetch = () => Promise.reject(new TypeError('No network'));
        // `fetch` rejects and `onLine` is false, so the message finds no network in either way.
        // The stub replaces the whole `navigator`, and the hook below removes it even if the test
        // fails.
        vi.stubGlobal('navigator', {onLine: false});
        onTestFinished(() => void vi.unstubAllGlobals());
        ada.dispatch(close(true));
        const sending = ada.dispatch(message(planning));
        if (last !== 'Wait!') {
            write(last);
        }
        readElsewhere();
        // The network returns after the view on the other device, so the message reaches the
        // server later than that view and must not make older messages unread again.
        environment.fetch = fetch;
        await sending;
        ada.dispatch(init());
        await ada.until(({entities}) => [...entities.posts.posts.values()].some(({message}) => message === last));
        await ada.settle();
        expect(getUnread()).toBeUndefined();
        // A `viewedAt` of 0 means that the line is gone, and not just its number.
        expect(getNewMessages(ada.getState(), planning)).toEqual({viewedAt: 0, count: 0});
    },
);

it('keeps read what the user reads on another device while the app loads what a message from here has marked', async () => {
    const {ada, planning, writeBelowView, readElsewhere, getUnread} = await openPlanning();
    chat.controls.hold('POST /posts');
    const sending = ada.dispatch(message(planning));
    await writeBelowView('Wait!');
    // Puts the view on the other device into the time in which the app loads the posts since a
    // given time. What the app then decides from these posts is out of date and must not undo the
    // view.
    meanwhile(ada, readElsewhere, 'posts?since');
    chat.controls.release('POST /posts');
    await sending;
    await ada.until(state => countUnseen(state, planning).messages === 0);
    expect(getUnread()).toBeUndefined();
});

it('removes the notification and the line of what the user reads on another device right before an outage', async () => {
    const {ada, planning, move, writeBelowView, readElsewhere} = await openPlanning();
    await writeBelowView('Look!');
    move(true, false);
    // `close` takes the notification out of the array that `getNotifications` returns, so the
    // array is empty once the app has closed it.
    const shown = [{data: {channel_id: planning}, close: () => shown.pop()}];
    const registration = {getNotifications: async () => shown};
    vi.stubGlobal('navigator', {serviceWorker: {getRegistration: async () => registration}});
    onTestFinished(() => void vi.unstubAllGlobals());
    await writeBelowView('Wait!');
    await ada.settle();
    // The event about the view makes the app load the membership.
    loseNetworkAfter(ada, '/members/me');
    readElsewhere();
    await expect.poll(() => shown).toEqual([]);
    expect(getNewMessages(ada.getState(), planning)).toEqual({viewedAt: 0, count: 0});
});

it('keeps unread what the user marks on another device while a request from here is running', async () => {
    const {ada, planning, write, readElsewhere, getUnread} = await openPlanning();
    const arrivalOf = ({id}: PostRecord) => ada.until(({entities}) => entities.posts.posts.has(id));
    const post = write('Look!');
    await arrivalOf(post);
    await ada.settle();
    const markElsewhere = () => {
        markUnread(chat.chat, user('ada'), post);
        return arrivalOf(write('Next'));
    };
    // Marks "Look!" as unread after the server has handled the message and before the app has the
    // answer.
    meanwhile(ada, markElsewhere, '/posts');
    await ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    await ada.settle();
    // Everything from the marked message on counts: "Look!", "On my way." and "Next".
    expect(countUnseen(ada.getState(), planning).messages).toBe(3);

    // The app asks whether the user has viewed the marked channel since.
    meanwhile(ada, markElsewhere, '/members/me');
    readElsewhere();
    // The second mark also writes a second "Next", so the count goes from three to four. If the
    // view had won over the newer mark, it would not get there.
    await ada.until(state => countUnseen(state, planning).messages === 4);
    await ada.settle();
    // Checked again when all is quiet, because a late answer about the view could still have
    // cleared the count.
    expect(countUnseen(ada.getState(), planning).messages).toBe(4);
    expect(getUnread()).toBe('Look!');

    // Another request stores the view first.
    meanwhile(ada, () => ada.dispatch(getChannelAndMyMember(planning)), '/members/me');
    readElsewhere();
    // This time nobody marks the channel again, so the view has to end the mark, even if the app
    // finds it in the store already.
    await ada.until(state => !isManuallyUnread(state, planning));
});

it.each([true, false])('shows nothing as new that the user has read on another device (resync: %s)', async resync => {
    const {ada, planning, write, readElsewhere} = await openPlanning();
    ada.dispatch(close(true));
    const {id} = write('Are you there?');
    readElsewhere();
    // Covers both ways back: with true, the app has to start a new connection, and with false it
    // may resume the old one.
    chat.controls.refuseResuming(resync);
    ada.dispatch(init());
    await ada.until(({entities}) => entities.posts.posts.has(id));
    await ada.settle();
    chat.controls.refuseResuming(false);
    expect(getNewMessages(ada.getState(), planning)).toEqual({viewedAt: 0, count: 0});

    // Scrolled up, the user does not see the next message. This checks that the view from
    // elsewhere does not keep later messages from being counted as new.
    ada.dispatch(handleListMoved(planning, {isAtEnd: false, isLineSeen: true}));
    const later = write('Hello?');
    await ada.until(state => getNewMessages(state, planning).count === 1);
    // The line belongs above "Hello?", so its time has to be earlier than that of the message.
    expect(getNewMessages(ada.getState(), planning).viewedAt).toBeLessThan(later.create_at);
});
