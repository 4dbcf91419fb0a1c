/*
 * Checks how thread events change the list of followed threads, the unread counts and the
 * notifications of clients connected to a simulated chat. The tests act in the chat as another
 * user or as another device of the same user, then poll the client's state, because the events
 * arrive asynchronously. Where a late response could still spoil the result, they wait for the
 * traffic to settle before they look. One chat serves all tests, so they create their own root
 * posts, and tests that count mentions first take a baseline or mark everything as read.
 */
import {expect, it, onTestFinished, vi} from 'vitest';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {selectPost} from '@/actions/posts/select_post';
import {teamChannels} from '@/actions/teams/open_team';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {getThreads} from '@/actions/threads/load_threads';
import type {ServerMessage} from '@/client/server_message';
import {getUnreads} from '@/store/selectors/channels/unread_counts';
import {getPost} from '@/store/selectors/posts/posts';
import {getThread, getThreadCountsInCurrentTeam, getThreadOrderInCurrentTeam} from '@/store/selectors/threads';
import {byName} from '../../../../server/chat/by_name';
import {createDirectChannel} from '../../../../server/chat/rules/channels/conversations';
import {createPost} from '../../../../server/chat/rules/posts/posts';
import {followThread, readAllThreads, readThread} from '../../../../server/chat/rules/threads/threads';
import {startChat} from '../../../../test/support/chat';
import {connect} from '../../../../test/support/connect';
import {enterChannel} from '../../../../test/support/enter_channel';
import {openTeam} from '../../../../test/support/open_team';
import {watchTraffic} from '../../../../test/support/traffic';
import {close} from '../close_connection';
import {doReconnect} from '../resync_after_reconnect';
import {handleEvent} from './handle_event';

const {chat, controls, signIn} = await startChat();
const {channel, team, user} = byName(chat);
controls.changeConfig({CollapsedThreads: 'always_on'});
// Some servers leave out counts that are 0.
controls.answerSparsely(true);

it('updates threads after changes by other users and on other devices', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    await ada.dispatch(getThreads(user('ada').id, ada.teamId));

    const {id: channel_id} = channel('planning');
    const root = createPost(chat, user('ada'), {channel_id, message: 'Who waters the plants?'});
    const answer = (message: string) => createPost(chat, user('ben'), {channel_id, root_id: root.id, message});
    // Waits for two separate counts: the unread replies of this one thread, and the unread
    // mentions in all threads of the team.
    const shows = (replies: number, mentions: number) =>
        ada.until(
            state =>
                getThread(state, root.id)?.unread_replies === replies &&
                getThreadCountsInCurrentTeam(state)?.total_unread_mentions === mentions,
        );

    answer('I do.');
    await shows(1, 0);
    answer('@ada unless you want to.');
    await shows(2, 1);
    expect(ada.getMessages()[0]).toBe(root.message);

    // Carries no unread counts, like an event from a server that leaves out zeros. The client has
    // to take them as 0 and go from 2 replies and 1 mention to none.
    const read = {thread_id: root.id, channel_id, timestamp: chat.now()};
    await ada.dispatch(handleEvent({event: 'thread_read_changed', data: read, broadcast: {team_id: ada.teamId}}));
    await shows(0, 0);
    // The event above went only to the client, so the chat still holds the replies as unread.
    // Reading the thread there as well lets the next answer count from 0, which gives 1 reply and
    // 1 mention.
    readThread(chat, user('ada'), ada.teamId, root, chat.now());
    answer('@ada well?');
    await shows(1, 1);
    readAllThreads(chat, user('ada'), ada.teamId);
    await shows(0, 0);

    followThread(chat, user('ada'), ada.teamId, root, false);
    await ada.until(state => !getThreadOrderInCurrentTeam(state).includes(root.id));
    // The thread is loaded when the follow event arrives. With that request failing, it gets into
    // the list only if the load is repeated.
    controls.fail('GET /users/:id/teams/:team/threads/:thread', 503);
    const other = createPost(chat, user('ben'), {channel_id, message: 'Who feeds the fish?'});
    createPost(chat, user('ben'), {channel_id, root_id: other.id, message: 'I do.'});
    followThread(chat, user('ada'), ada.teamId, other, true);
    await ada.until(state => getThreadOrderInCurrentTeam(state).includes(other.id));

    const {settle} = watchTraffic(ada);
    // Keeps the load for the next follow event under way while the unfollowing and the mention
    // after it are handled.
    controls.delay('GET /users/:id/teams/:team/threads/:thread', 100);
    followThread(chat, user('ada'), ada.teamId, other, true);
    followThread(chat, user('ada'), ada.teamId, root, false);
    // The mention makes the user follow the thread again right after unfollowing it, so it has to
    // return to the list.
    answer('@ada please come back');
    await ada.until(state => getThreadOrderInCurrentTeam(state).includes(root.id));
    // A response from before the mention must not replace the thread, however late it arrives.
    await settle();
    expect(getThreadOrderInCurrentTeam(ada.getState())).toContain(root.id);
});

it('removes the notifications of threads that were read on another device', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {id: channel_id} = channel('planning');
    // Holds the texts of the notifications on display. Closing one deletes its text, so the set
    // shows what is left.
    const shown = new Set(['Who sows?', 'Who mows?', 'Who harvests?']);
    const roots = [...shown].map(message => createPost(chat, user('ada'), {channel_id, message}));
    const notifications = roots.map(({id: root_id, message}) => {
        createPost(chat, user('ben'), {channel_id, root_id, message: 'I do.'});
        return {data: {channel_id, root_id, shown_at: chat.now()}, close: () => shown.delete(message)};
    });
    // The replies have to be in the store as unread before the threads are read, or the events of
    // both could overlap.
    await ada.until(state => roots.every(({id}) => getThread(state, id)?.unread_replies));
    const registration = {getNotifications: async () => notifications};
    // Replaces the whole navigator object, so during the rest of the test it offers nothing but
    // this service worker registration.
    vi.stubGlobal('navigator', {serviceWorker: {getRegistration: async () => registration}});
    // Restores the global even if an expectation fails, so that later tests don't get the stub.
    onTestFinished(() => void vi.unstubAllGlobals());

    const [first] = roots;
    if (first) {
        readThread(chat, user('ada'), ada.teamId, first, chat.now());
    }
    await expect.poll(() => [...shown]).toEqual(['Who mows?', 'Who harvests?']);
    // Reading all threads sends an event without a thread ID, which takes another path through the
    // handler than the single thread above.
    readAllThreads(chat, user('ada'), ada.teamId);
    await expect.poll(() => shown.size).toBe(0);
});

it('handles events that arrive together in their order', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    await connect(ben);
    const {settle} = watchTraffic(ben);
    const {id: channel_id} = channel('planning');
    const root = createPost(chat, user('ben'), {channel_id, message: 'Who has the key?'});
    await ben.until(state => getThread(state, root.id, true));
    const messages: ServerMessage[] = [];
    // Collects the events instead of handling them on arrival, so that they can be handed over
    // together below.
    ben.webSocket.setEventCallback(message => messages.push(message));
    createPost(chat, user('ada'), {channel_id, root_id: root.id, message: 'I have.'});
    followThread(chat, user('ben'), ben.teamId, root, false);
    // The unfollowing came last, so once its event is here, those of the reply are in the list
    // too.
    await expect.poll(() => messages.at(-1)?.event).toBe('thread_follow_changed');
    // Starts all handlers without waiting for one to finish. The reply's events may still be
    // loading when the unfollowing is handled, and their results must not put the thread back into
    // the list.
    await Promise.all(messages.map(message => ben.dispatch(handleEvent(message))));
    await settle();
    expect(getThreadOrderInCurrentTeam(ben.getState())).not.toContain(root.id);
});

it('loads the replies and mentions from before the first event', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const {id: channel_id} = channel('planning');
    const root = createPost(chat, user('ben'), {channel_id, message: 'Who waters the flowers?'});
    await ada.dispatch(getThreads(user('ada').id, ada.teamId));
    await ada.dispatch(getPostThread(root.id));
    const countMentions = (state = ada.getState()) => getThreadCountsInCurrentTeam(state)?.total_unread_mentions ?? 0;
    // The chat is shared with the tests above, so the expected count is relative: one more than
    // before the reply.
    const mentions = countMentions();
    ada.dispatch(selectPost(root.id));
    // Written before the client connects, so no event tells of it. Both the reply and its mention
    // have to be loaded once the connection is made.
    const reply = createPost(chat, user('ben'), {channel_id, root_id: root.id, message: '@ada you do.'});
    await connect(ada);
    await ada.until(state => getPost(state, reply.id) && countMentions(state) === mentions + 1);
});

it('keeps the later pages of the list when an older thread has a new reply, and after a reconnect', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {id: channel_id} = channel('planning');
    // One thread more than the two pages below load: 30 and 2 make 32, which leaves out the
    // oldest, the first in this array.
    const roots = Array.from({length: 33}, () => {
        const root = createPost(chat, user('ada'), {channel_id, message: 'Who waters the plants?'});
        createPost(chat, user('ben'), {channel_id, root_id: root.id, message: 'I do.'});
        return root;
    });
    const {settle} = watchTraffic(ada);
    await settle();
    const load = (before = '') =>
        ada.dispatch(getThreads(user('ada').id, ada.teamId, {before, unread: false, perPage: before ? 2 : 30}));
    // The inner call loads the first page of 30. The ID of its last thread is the cursor for the
    // outer call, which loads the 2 threads before it.
    await load((await load()).data?.threads.at(-1)?.id);
    expect(getThreadOrderInCurrentTeam(ada.getState())).toHaveLength(32);
    createPost(chat, user('ben'), {channel_id, root_id: roots[0]?.id, message: 'Still me.'});
    await settle();
    expect(getThreadOrderInCurrentTeam(ada.getState())).toHaveLength(33);
    const {environment} = ada.client;
    const {fetch = globalThis.fetch} = environment;
    // Plays a server that limits the length of a page. With 200, the 33 threads fit into one
    // response. With 31, the first response is 2 short, and the client has to ask for more to keep
    // its list.
    for (const longestPage of [200, 31]) {
        // Calls the function saved before the loop, so the limit of the first round doesn't carry
        // over into the second.
        environment.fetch = (url, init) =>
            fetch(url.replace('per_page=33', `per_page=${Math.min(33, longestPage)}`), init);
        await ada.dispatch(doReconnect(Date.now()));
        await settle();
        expect(getThreadOrderInCurrentTeam(ada.getState())).toHaveLength(33);
    }
});

it('lists an old thread that the user starts to follow by marking it as unread', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const write = (message: string, root_id = '') =>
        createPost(chat, user('ben'), {channel_id: ada.channelId, root_id, message});
    const old = write('The gate is open.');
    write('Closed.', old.id);
    // Creates six newer threads that mention the user. The inner call writes the root post first,
    // and its ID then makes the mention a reply. This pushes the old thread down, so that
    // reloading only the newest threads may not reach it.
    for (let count = 0; count < 6; count += 1) {
        write('@ada', write('Who has the key?').id);
    }
    const {settle} = watchTraffic(ada);
    await settle();
    // Sets the time of reading to that of the root post, so the later reply becomes unread.
    // Nothing has mentioned the user in this thread, so it wasn't followed before.
    readThread(chat, user('ada'), ada.teamId, old, old.create_at);
    await expect.poll(() => getThreadOrderInCurrentTeam(ada.getState())).toContain(old.id);
});

it('counts the mentions in threads once and for all teams, whichever team is open', async () => {
    const beta = team('beta').id;
    const phone = await openTeam({signIn}, 'ada');
    const tablet = await openTeam({signIn}, 'ada');
    // Puts the two devices into different teams. Both must still show the same number of mentions,
    // which covers threads of all teams and of direct channels.
    await tablet.dispatch(handleTeamChange(beta));
    await tablet.dispatch(teamChannels(beta).run);
    const expectMentions = (count: number) =>
        Promise.all(
            [phone, tablet].map(({getState}) => expect.poll(() => getUnreads(getState()).mentionCount).toBe(count)),
        );
    const receiveReply = (channel_id: string) => {
        const root = createPost(chat, user('ada'), {channel_id, message: 'Who has time?'});
        createPost(chat, user('ben'), {channel_id, root_id: root.id, message: '@ada, I do.'});
        return root;
    };
    // Clears what earlier tests left unread, so that the counts below can be absolute.
    readAllThreads(chat, user('ada'), phone.teamId);
    // Happens before either device connects, so this first mention has to come from loaded counts
    // and not from an event.
    const direct = receiveReply(createDirectChannel(chat, user('ada'), user('ben')).id);
    await Promise.all([phone, tablet].map(connect));
    await expectMentions(1);
    const planning = receiveReply(channel('planning').id);
    await expectMentions(2);
    readThread(chat, user('ada'), phone.teamId, direct, chat.now());
    await expectMentions(1);
    // The tablet can't pick up its old connection, so it doesn't get the events it missed. The
    // reading that happens while it is disconnected reaches it only if it loads the counts again,
    // while the connected phone learns of it by event.
    controls.refuseResuming(true);
    tablet.dispatch(close(true));
    readThread(chat, user('ada'), phone.teamId, planning, chat.now());
    await connect(tablet);
    await expectMentions(0);
});
