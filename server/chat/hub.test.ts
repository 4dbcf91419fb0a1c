/*
 * Checks which websocket frames clients get while the chat changes on a real server, which all the
 * tests share. `connect` opens a socket, signs in with a token and sorts what arrives into events
 * and answers. The tests then call the chat's rules directly, or send actions through the socket,
 * and compare the recorded events. An answered request marks the point up to which events have
 * arrived, so a test has to make one before it looks at them. Users, channels and streams outlive
 * a test, so what one test changes is still there for the next.
 */
import {once} from 'node:events';
import {afterAll, beforeAll, describe, expect, onTestFinished, test} from 'vitest';
import {WebSocket} from 'ws';
import {byName} from './by_name';
import {getCategories, updateCategories} from './rules/channels/categories';
import {joinChannel, leaveChannel} from './rules/channels/channel_members';
import {archiveChannel, createChannel} from './rules/channels/channels';
import {viewChannel} from './rules/channels/reading';
import {createPost} from './rules/posts/posts';
import {createSession, endSession} from './rules/users/sessions';
import {setStatus} from './rules/users/statuses';
import {updateUser} from './rules/users/users';
import {type ChatServer, startChatServer} from './server';

/**
 * Either an event, with `event` and `seq`, or an answer, with `status` and `seq_reply`. A failed
 * answer has `error` in place of `data`.
 */
interface Frame {
    event?: string;
    data: Record<string, unknown>;
    seq: number;
    seq_reply?: number;
    status?: string;
}

let server: ChatServer;
let of: ReturnType<typeof byName>;

beforeAll(async () => {
    server = await startChatServer();
    of = byName(server.chat);
});
afterAll(() => server.close());

/** Connects a client that records events. An answer arrives after all earlier events, so no test has to wait for them. */
async function connect(token: string, resume?: {connection_id: unknown; sequence_number: number}) {
    const query = resume ? `?connection_id=${resume.connection_id}&sequence_number=${resume.sequence_number}` : '';
    // Replaces just the first "http", so "https" would become "wss".
    const socket = new WebSocket(`${server.url.replace('http', 'ws')}/api/v4/websocket${query}`);
    // Registered before anything can fail, so the socket is also closed after a failed test. It
    // ties `connect` to a running test: it can't be called from `beforeAll`.
    onTestFinished(() => socket.terminate());
    const events: Frame[] = [];
    const replies: Frame[] = [];
    socket.on('message', raw => {
        const frame: Frame = JSON.parse(String(raw));
        // Requests count from 1, so a `seq_reply` of 0 never belongs to an answered request.
        // Events have none at all.
        (frame.seq_reply ? replies : events).push(frame);
    });
    await once(socket, 'open');
    let seq = 0;
    const request = async (action: string, data: unknown = null) => {
        seq++;
        socket.send(JSON.stringify({action, seq, data}));
        // Events wake this loop too, so it checks the number again after each message. The
        // listener above was added first and has already stored the frame by then. `seq` is shared
        // by the client's requests, so they must be awaited one after the other.
        while (replies.at(-1)?.seq_reply !== seq) {
            await once(socket, 'message');
        }
        return replies.at(-1);
    };
    // The socket is opened without a token in its headers, so the server opens or resumes the
    // stream during this request. "hello" or the missed events thus come before `answer`.
    const answer = await request('authentication_challenge', {token});
    return {
        socket,
        request,
        answer,
        events,
        /** Returns the names of the events since the last call. */
        takeEventNames: async () => {
            await request('get_statuses');
            // Empties the array in place, because `events` is also handed out to the tests.
            return events.splice(0).map(({event}) => event);
        },
    };
}

const signIn = (username: string) => createSession(server.chat, of.user(username)).token;
const postMessage = (message: string) =>
    createPost(server.chat, of.user('ben'), {channel_id: of.channel('planning').id, message});
const getSequenceNumbers = (events: readonly Frame[]) => events.map(({seq}) => seq);

describe('a websocket connection', () => {
    test('begins with "hello", and numbers events but not answers', async () => {
        const client = await connect(signIn('gil'));
        postMessage('one');
        // This puts an answer between the two posts. If answers used up numbers, the last check
        // would find a gap.
        await client.request('get_statuses');
        postMessage('two');
        await client.request('get_statuses');
        expect(client.events[0]).toMatchObject({
            event: 'hello',
            seq: 0,
            data: {connection_id: expect.any(String), server_version: expect.stringMatching(/^\d+\.\d+\.\d+\./)},
        });
        const posts = client.events.filter(({event}) => event === 'posted');
        // The post is JSON text within the JSON frame, so it has to be parsed a second time.
        expect(posts.map(({data}) => JSON.parse(String(data.post)).message)).toEqual(['one', 'two']);
        expect(getSequenceNumbers(client.events)).toEqual(client.events.map((_event, index) => index));
    });

    test('gets no events and is closed without a valid session', async () => {
        const client = await connect('made up');
        expect(client.answer).toMatchObject({status: 'FAIL', error: {status_code: 401}});
        // The socket is refused but may not be closed yet, so this shows that it has no stream
        // that could receive the post.
        postMessage('not for strangers');
        await once(client.socket, 'close');
        expect(client.events).toEqual([]);
    });

    /** Opens a connection and closes it. Returns the parameters to resume it. */
    const loseConnection = async (token: string) => {
        const client = await connect(token);
        await client.request('get_statuses');
        // Numbers begin at 0, so the count of received events is the number of the next one: after
        // events 0 and 1, the client resumes from 2.
        const resume = {connection_id: client.events[0]?.data.connection_id, sequence_number: client.events.length};
        // Unlike the end of a session, this keeps the stream on the server, so it can be resumed.
        // It closes the connections of "gil", so the token must be that user's.
        server.chat.hub.disconnect(of.user('gil').id);
        await once(client.socket, 'close');
        return resume;
    };

    test('resumes with the missed events, and without another "hello"', async () => {
        const token = signIn('gil');
        const resume = await loseConnection(token);
        // No socket is attached at this moment, so the stream has to keep the post until the
        // client returns.
        postMessage('missed');
        const client = await connect(token, resume);
        postMessage('live');
        await client.request('get_statuses');
        expect(client.events.filter(({event}) => event === 'posted')).toHaveLength(2);
        expect(client.events.some(({event}) => event === 'hello')).toBe(false);
        // The numbers continue where the lost connection stopped: with 3 received events, the new
        // socket begins with 3, then 4.
        expect(getSequenceNumbers(client.events)).toEqual(
            client.events.map((_event, index) => resume.sequence_number + index),
        );
    });

    test('gets a lost event again when it is resumed from there', async () => {
        const token = signIn('gil');
        const client = await connect(token);
        await client.request('get_statuses');
        const [hello] = client.events;
        // The number that the next event will get, and also its index in `client.events` as long
        // as nothing is lost.
        const expected = client.events.length;
        server.chat.hub.loseNextEvent(of.user('gil').id);
        postMessage('lost');
        postMessage('found');
        await client.request('get_statuses');
        // With 2 events received before, "lost" takes number 2 and "found" number 3. As "lost"
        // never arrived, "found" is at index 2, and this gap is how a client notices the loss.
        expect(client.events.at(expected)?.seq).toBe(expected + 1);

        // The first socket is still open here, so a stream can be resumed before the server has
        // seen its connection close.
        const again = await connect(token, {
            connection_id: hello?.data.connection_id,
            sequence_number: expected,
        });
        await again.request('get_statuses');
        expect(JSON.parse(String(again.events[0]?.data.post)).message).toBe('lost');
    });

    // Each row breaks one condition for resuming: the stream must exist, have reached the
    // requested number, and belong to the same session. The last row changes neither parameter, so
    // just the session differs.
    test.each([
        ['unknown', {connection_id: 'unknown'}, false],
        ['not yet at that number', {sequence_number: 10_000}, false],
        ['of another session', {}, true],
    ])('gets a new stream when the one to resume is %s', async (_name, changes, isOtherSession) => {
        const token = signIn('gil');
        const resume = await loseConnection(token);
        const client = await connect(isOtherSession ? signIn('gil') : token, {...resume, ...changes});
        await client.request('get_statuses');
        expect(client.events[0]).toMatchObject({event: 'hello', seq: 0});
    });

    test('is closed when its session ends', async () => {
        const token = signIn('gil');
        const client = await connect(token);
        endSession(server.chat, token);
        await once(client.socket, 'close');
        // Ending the session also invalidates its token, so the client can't simply connect again.
        expect((await connect(token)).answer).toMatchObject({status: 'FAIL'});
    });
});

// The steps build on each other, so their order matters: "news" is created, joined and then
// archived, and "ben" is removed from "budget" before that is archived, which is why he doesn't
// hear of it.
test('sends each event only to users who may see it', async () => {
    const {chat} = server;
    const [ada, ben, cleo, gil] = [of.user('ada'), of.user('ben'), of.user('cleo'), of.user('gil')];
    const team_id = of.channel('planning').team_id;
    const clients = {
        ada: await connect(signIn('ada')),
        ben: await connect(signIn('ben')),
        cleo: await connect(signIn('cleo')),
        gil: await connect(signIn('gil')),
    };
    const takeAllEventNames = async () => {
        const heard: Record<string, string> = {};
        for (const [name, client] of Object.entries(clients)) {
            const events = (await client.takeEventNames()).join(' ');
            // Users who heard nothing are left out, so comparing the whole record also proves that
            // nobody else got an event.
            if (events) {
                heard[name] = events;
            }
        }
        return heard;
    };
    // Drops the events that signing in has caused, such as "hello", so the first step starts with
    // empty lists.
    await takeAllEventNames();

    const posted = {ada: 'posted', ben: 'posted', gil: 'posted'};
    const left = {ada: 'posted user_removed', ben: 'user_removed'};
    const joined = 'posted user_added';
    const archived = 'posted channel_deleted';
    // Each step has a name, an action and the events expected per user, in their order. The
    // actions are functions because some look up "news", which doesn't exist until an earlier step
    // has run. The public channel shows two audiences: its members "ada" and "cleo" also get the
    // post about archiving, the others just "channel_deleted".
    const steps: Array<[string, () => unknown, Record<string, string>]> = [
        ['a message', () => postMessage('hello'), posted],
        [
            'a user changes the name, whom the guest does not know',
            () => updateUser(chat, cleo, {nickname: 'C'}),
            {ada: 'user_updated', ben: 'user_updated', cleo: 'user_updated'},
        ],
        [
            'the same user goes away',
            () => setStatus(chat, cleo.id, 'away'),
            {ada: 'status_change', ben: 'status_change', cleo: 'status_change'},
        ],
        [
            'a mention of a user who is not a member',
            () => postMessage('hello @cleo'),
            {...posted, ben: 'posted ephemeral_message'},
        ],
        [
            'typing',
            () => clients.ben.request('user_typing', {channel_id: of.channel('planning').id, parent_id: ''}),
            {ada: 'typing', gil: 'typing'},
        ],
        ['a user reads a channel', () => viewChannel(chat, gil, of.channel('planning')), {gil: 'channel_viewed'}],
        [
            'a new channel',
            () => createChannel(chat, ada, {team_id, type: 'O', name: 'news', display_name: 'News'}),
            {ada: 'posted channel_created'},
        ],
        ['a user joins', () => joinChannel(chat, cleo, of.channel('news')), {ada: joined, cleo: joined}],
        ['a user is removed', () => leaveChannel(chat, ben, of.channel('budget'), ada), left],
        [
            'a public channel is archived',
            () => archiveChannel(chat, ada, of.channel('news')),
            {ada: archived, ben: 'channel_deleted', cleo: archived, gil: 'channel_deleted'},
        ],
        ['a private channel is archived', () => archiveChannel(chat, ada, of.channel('budget')), {ada: archived}],
        [
            'the sidebar changes',
            () => {
                const category = getCategories(chat, cleo.id, team_id)[1];
                // Saves the category unchanged, which is enough for the event. Without a category
                // nothing is saved, and the step fails because the event is missing.
                return category && updateCategories(chat, cleo.id, team_id, new Map([[category, category]]));
            },
            {cleo: 'sidebar_category_updated'},
        ],
    ];
    for (const [step, act, expected] of steps) {
        await act();
        expect(await takeAllEventNames(), step).toEqual(expected);
    }
    // Answers are filtered like events: "cleo" is connected too, but the guest "gil" doesn't get
    // her status.
    const statuses = await clients.gil.request('get_statuses');
    expect(new Set(Object.keys(statuses?.data ?? {}))).toEqual(new Set([ada.id, ben.id, gil.id]));
});

test.each<[string, (caller: Awaited<ReturnType<typeof connect>>, token: string) => unknown]>([
    ['its last participant disconnects', ({socket}) => socket.terminate()],
    [
        'its last participant joins another one',
        async ({request, socket}) => {
            // Joining the second call has to end the first, and closing the socket ends the
            // second. Otherwise a call would remain and the count wouldn't reach 0.
            await request('custom_com.halvane.calls_join', {channelID: of.channel('town-square').id});
            socket.terminate();
        },
    ],
    [
        'its last participant disconnects after trying to resume the connection',
        async ({events, socket}, token) => {
            // This second socket stays open until the test finishes, so the call has to end
            // because the first one is gone.
            await connect(token, {connection_id: events[0]?.data.connection_id, sequence_number: 1});
            socket.terminate();
        },
    ],
    ['its channel is archived', () => archiveChannel(server.chat, of.user('ada'), of.channel('planning'))],
])('a voice call lasts until %s', async (_, end) => {
    const channelID = of.channel('planning').id;
    const listener = await connect(signIn('ada'));
    const token = signIn('ben');
    const caller = await connect(token);
    // Drops the events from both sign-ins, so the exact list below holds nothing but those of the
    // call.
    await listener.takeEventNames();
    await caller.request('custom_com.halvane.calls_join', {channelID});
    await caller.request('custom_com.halvane.calls_unmute');
    const calls = (names: Array<string | undefined>) =>
        names.map(name => name?.replace('custom_com.halvane.calls_', ''));
    expect(calls(await listener.takeEventNames())).toEqual(['posted', 'call_start', 'user_connected', 'user_unmuted']);

    // Taken before the call ends, because its row is then deleted and couldn't be looked up for
    // the last check.
    const call = server.chat.db.calls.get(channelID);
    await end(caller, token);
    // The server notices a terminated socket some time later, and no answer can be awaited on it,
    // so this has to poll.
    await expect.poll(() => server.chat.db.calls.size).toBe(0);
    // The ways to end a call cause different further events, so this requires these two and
    // ignores others and their order.
    expect(calls(await listener.takeEventNames())).toEqual(
        expect.arrayContaining(['user_disconnected', 'post_edited']),
    );
    expect(call?.post.props).toEqual({start_at: call?.start_at, end_at: expect.any(Number)});
});
