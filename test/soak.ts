import assert from 'node:assert/strict';
import {setTimeout as sleep} from 'node:timers/promises';
import {parseArgs} from 'node:util';
import {close} from '@/actions/live/close';
import {createPost} from '@/actions/posts/create_post';
import {increasePostVisibility} from '@/actions/posts/loading/load_older_posts';
import {getDirectChannelName} from '@/model/channels/channels';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {byName} from '../server/chat/by_name';
import type {Chat} from '../server/chat/chat';
import {startChatServer} from '../server/chat/server';
import {seeded} from '../server/sample/history';
import {spoilLine} from './support/bad_line';
import {connect} from './support/connect';
import {act, pick, type World} from './support/deeds';
import {expectSame} from './support/expect_same';
import {openPerson, type Person} from './support/person';
import {seeAll, seeHere} from './support/see';

/*
 * Two users, one of them on two devices, write to each other while everything fails that can fail, at random:
 *
 *     npm run soak -- --seed 7 --messages 5000
 */

interface Settings {
    /** The same seed makes the same things happen, as far as the program's timing allows. */
    seed: number;
    messages: number;
}

/** Sends again what could not be sent, and goes through every channel to its beginning. */
async function tidyUp({dispatch, getState, enter, settle}: Person, chat: Chat, rooms: string[]): Promise<void> {
    for (const post of getState().entities.posts.posts.values()) {
        if (post.failed) {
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

/** Answers to a message that was deleted before they came are refused for good. */
function checkMessages({db}: Chat, written: Map<string, string | undefined>): void {
    const found = Array.from(db.posts.values(), ({message}) => message.match(/^\d+/)?.[0]);
    for (const [number, rootId] of written) {
        const count = found.filter(each => each === number).length;
        const isRefused = rootId !== undefined && db.posts.get(rootId)?.delete_at !== 0;
        assert(count === 1 || (count === 0 && isRefused), `The server has message ${number} ${count} times.`);
    }
}

export async function soak({seed, messages}: Settings): Promise<void> {
    const random = seeded(seed);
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
    const mendLines = people.map((person, index) => spoilLine(person, seeded(seed + index + 1)));
    const {user} = byName(chat);
    const rooms = ['planning', 'budget', getDirectChannelName(user('ada').id, user('ben').id)];
    const written = new Map<string, string | undefined>();
    const invent: World['invent'] = rootId => {
        const number = String(written.size + 1);
        written.set(number, rootId);
        return number;
    };

    const deeds: unknown[] = [];
    while (written.size < messages) {
        deeds.push(act({random, controls, rooms, invent}, pick(random, people) ?? ada));
        const pause = random() * 5;
        const now = Date.now();
        // Until the server names a post, it goes by its user and millisecond, which two devices must not share.
        do {
            await sleep(pause);
        } while (Date.now() === now);
    }
    await Promise.all(deeds);
    for (const mend of mendLines) {
        mend();
    }
    controls.refuseSockets(false);
    // Only a new connection brings everything up to date.
    controls.refuseResuming(true);
    await Promise.all(people.map(({settle}) => settle()));

    const compare = (when: string, see: (state: GlobalState) => object = seeHere) =>
        Promise.all(people.map(person => expectSame(chat, person, `${person.username} ${when}`, see)));
    // Whoever has missed the last events learns of it with the next one.
    for (const room of rooms) {
        for (const person of people) {
            await person.say(invent(), room);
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
            await other.say(invent(), room);
        });
        await Promise.all([connect(person), ...writing]);
    }
    await compare('after a reconnect');
    for (const person of people) {
        await tidyUp(person, chat, rooms);
    }
    checkMessages(chat, written);
    await compare('with everything loaded', seeAll);
    for (const {dispatch} of people) {
        dispatch(close());
    }
    await server.close();
}

if (process.argv[1] === import.meta.filename) {
    const {values} = parseArgs({options: {seed: {type: 'string'}, messages: {type: 'string'}}});
    const {seed = Math.floor(Math.random() * 1_000_000), messages = 1000} = values;
    console.log(`Seed ${seed}`);
    try {
        await soak({seed: Number(seed), messages: Number(messages)});
        console.log('Nothing was lost, doubled or out of order.');
    } catch (error) {
        console.error(error instanceof assert.AssertionError ? error.message : error);
        process.exitCode = 1;
    }
    // What the apps have begun would keep the program alive.
    process.exit();
}
