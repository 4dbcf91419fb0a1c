import 'fake-indexeddb/auto';
import assert from 'node:assert/strict';
import {setTimeout as sleep} from 'node:timers/promises';
import {close} from '@/actions/live/close_connection';
import {createPost} from '@/actions/posts/send_post';
import {getDirectChannelName} from '@/model/channels/channels';
import {findUnsentPosts} from '@/store/cleanup/kept_posts';
import {getAllPosts, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {increasePostVisibility} from '@/unused/actions/load_posts';
import {byName} from '../server/chat/by_name';
import type {Chat} from '../server/chat/chat';
import {type ChatServer, startChatServer} from '../server/chat/server';
import {createSeededRandom} from '../server/sample/history';
import {simulateBadNetwork} from './support/bad_network';
import {connect} from './support/connect';
import {describeAll, describeOpen} from './support/describe_state';
import {expectInSync} from './support/expect_in_sync';
import {openPerson, type Person} from './support/person';
import {pickRandom, runRandomAction, type SoakContext} from './support/random_actions';

/*
 * Two users on three devices do random things while requests and connections fail at random. In half of the runs, a
 * second window is opened and closed on one device. Then all devices have to be in sync with the server.
 */

interface Settings {
    /** The seed for the random numbers. The same seed gives nearly the same run, apart from timing. */
    seed: number;
    messages: number;
}

/** Sends failed posts again, and loads all posts of each channel. */
async function sendAndLoadAll({dispatch, getState, enter, settle}: Person, chat: Chat, rooms: string[]): Promise<void> {
    for (const post of getState().entities.posts.posts.values()) {
        if (post.id && post.failed) {
            await dispatch(createPost(post));
        }
    }
    for (const room of rooms) {
        await enter(room);
        await settle();
        const {id} = byName(chat).channel(room);
        let hasMore = true;
        while (hasMore) {
            const oldestId = getPostIdsInChannel(getState(), id)?.at(-1);
            hasMore = (await dispatch(increasePostVisibility(id, oldestId))).data ?? false;
        }
    }
}

/**
 * Throws if a message is missing on the server, or is there twice. A reply that was not sent before its thread was deleted
 * has to be in a text box instead: that of the channel, or of the thread if that was open.
 */
function checkMessages({db}: Chat, people: Person[], written: Map<string, string | undefined>): void {
    const findNumbers = (texts: string[]) => texts.flatMap(text => text.match(/^\d+/gm) ?? []);
    const sent = findNumbers(Array.from(db.posts.values(), ({message}) => message));
    const states = people.map(({getState}) => getState());
    const drafts = states.map(({views: {channel, thread}}) =>
        findNumbers([channel.drafts, thread.drafts].flatMap(Object.values).map(({draft = ''}) => draft)),
    );
    const unsent = states.map(state => findNumbers(findUnsentPosts(getAllPosts(state)).map(({message}) => message)));
    for (const [number, rootId] of written) {
        const count = (found: string[]) => found.filter(each => each === number).length;
        const isReturned = rootId !== undefined && Math.max(...drafts.map(count)) > 0;
        assert(
            count(sent) === 1 || (count(sent) === 0 && isReturned),
            `The server has message ${number} ${count(sent)} times. Text boxes: ${drafts.map(count)}. Unsent: ${unsent.map(count)}.`,
        );
    }
}

let lastActionAt = 0;

/** Runs a random action. Pending posts are identified by their user and time in milliseconds, which must differ. */
async function runAfter(delay: number, context: SoakContext, person: Person): Promise<{action: unknown}> {
    do {
        await sleep(delay);
    } while (Date.now() <= lastActionAt);
    const action = runRandomAction(context, person);
    lastActionAt = Date.now();
    return {action};
}

/**
 * Ends all requests and connections of a window, including the running ones. Waits for its writes, which the next window
 * of a browser would finish.
 */
async function closeWindow({client, webSocket, dispatch, finishWrites}: Person): Promise<void> {
    client.environment.fetch = () => new Promise(() => {});
    dispatch(close());
    webSocket.initialize = async () => {};
    await finishWrites();
}

/** Opens a second window of an app, runs some actions there, closes it, and repeats this. */
async function openWindows(
    server: ChatServer,
    first: Person,
    context: SoakContext,
    isOver: () => boolean,
): Promise<void> {
    const {random} = context;
    while (!isOver()) {
        const person = await openPerson(server, first.username, first);
        simulateBadNetwork(person, random);
        for (let actions = random() * 20; actions > 0; actions -= 1) {
            await runAfter(random() * 10, context, person);
        }
        await closeWindow(person);
        await sleep(random() * 100);
    }
}

/**
 * Runs random actions of two users with a bad network, until this number of messages is written. Throws if a message or
 * draft is lost or doubled, or if a device is not in sync with the server afterwards.
 */
export async function soak({seed, messages}: Settings): Promise<void> {
    const random = createSeededRandom(seed);
    const server = await startChatServer({controls: true});
    const {chat, controls} = server;
    controls.changeConfig({
        CollapsedThreads: seed % 2 ? 'always_on' : 'disabled',
        EnableReliableWebSockets: seed % 4 < 2 ? 'true' : 'false',
    });
    const [ada, tablet, ben] = await Promise.all([
        openPerson(server, 'ada'),
        openPerson(server, 'ada'),
        openPerson(server, 'ben'),
    ]);
    const people = [ada, tablet, ben];
    const stopLosses = people.map((person, index) => simulateBadNetwork(person, createSeededRandom(seed + index + 1)));
    const {user} = byName(chat);
    const rooms = ['planning', 'budget', getDirectChannelName(user('ada').id, user('ben').id)];
    const written = new Map<string, string | undefined>();
    const createMessage: SoakContext['createMessage'] = rootId => {
        const number = String(written.size + 1);
        written.set(number, rootId);
        return number;
    };

    const context: SoakContext = {random, controls, rooms, createMessage, drafts: []};
    const isOver = () => written.size >= messages;
    const hasWindows = seed % 8 >= 4;
    const running: unknown[] = [hasWindows && openWindows(server, ada, context, isOver)];
    while (!isOver()) {
        const {action} = await runAfter(random() * 5, context, pickRandom(random, people) ?? ada);
        running.push(action);
    }
    await Promise.all(running);
    for (const stop of stopLosses) {
        stop();
    }
    controls.refuseSockets(false);
    if (hasWindows) {
        // This window finds what the closed ones have not sent.
        people.push(await openPerson(server, 'ada', ada));
    }
    // After a new connection, the apps load everything again.
    controls.refuseResuming(true);
    await Promise.all(people.map(({settle}) => settle()));

    const compare = (when: string, describe: (state: GlobalState) => object = describeOpen) =>
        Promise.all(people.map(person => expectInSync(chat, person, `${person.username} ${when}`, describe)));
    // An app notices missed events only with the next one.
    for (const room of rooms) {
        for (const person of people) {
            await person.send(createMessage(), room);
        }
    }
    await compare('after a bad time');
    for (const room of rooms) {
        await Promise.all(people.map(person => person.enter(room)));
        await compare(`in "${room}"`);
    }

    for (const [person, other] of [
        [ada, ben],
        [tablet, ben],
        [ben, ada],
    ] as const) {
        person.dispatch(close(true));
        const writing = rooms.map(async room => {
            await sleep(random() * 100);
            await other.send(createMessage(), room);
        });
        await Promise.all([connect(person), ...writing]);
    }
    await compare('after a reconnect');
    for (const person of people) {
        await sendAndLoadAll(person, chat, rooms);
    }
    checkMessages(chat, people, written);
    for (const {username, device, getState} of people) {
        const found = getState().views.thread.drafts;
        const missing = context.drafts.filter(draft => draft.device === device && !found[draft.text]);
        assert.deepEqual(missing, [], `${username} has lost drafts.`);
    }
    await compare('with everything loaded', describeAll);
    for (const {dispatch} of people) {
        dispatch(close());
    }
    await server.close();
}
