import assert from 'node:assert/strict';
import {writeFileSync} from 'node:fs';
import {setTimeout as sleep} from 'node:timers/promises';
import {parseArgs} from 'node:util';
import {increasePostVisibility} from '@/actions/channel_posts';
import {createPost} from '@/actions/create_post';
import {close} from '@/actions/websocket/close';
import {init} from '@/actions/websocket/connection';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPostIdsInChannel} from '@/store/selectors/posts';
import type {PostRecord} from '@/store/types/posts';
import {getDirectChannelName} from '@/utils/channels';
import {findPosts, isSystemMessage} from '@/utils/posts';
import {byName} from '../server/chat/by_name';
import {startChatServer} from '../server/chat/server';
import {seeded} from '../server/sample/history';
import {connect} from './support/connect';
import {expectSame} from './support/expect_same';
import {openPerson, type Person} from './support/person';

/*
 * Two users write to each other while everything fails that can fail, at random:
 *
 *     npm run soak -- --seed 7 --messages 5000
 */

interface Settings {
    /** The same seed makes the same things happen, as far as the program's timing allows. */
    seed: number;
    messages: number;
}

type Random = () => number;

const pick = <T>(random: Random, list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)];

/** Lets calls be late, fail, or lose their answers, until the line is calm. */
function disturb({client: {surroundings}}: Person, random: Random) {
    const line = {isCalm: false};
    const {fetch = globalThis.fetch} = surroundings;
    surroundings.fetch = async (url, options) => {
        const [before, after, fate] = [random(), random(), random()];
        if (line.isCalm) {
            return fetch(url, options);
        }
        await sleep(before < 0.2 ? before * 100 : 0);
        if (fate < 0.05) {
            throw new TypeError('The request got lost.');
        }
        const response = await fetch(url, options);
        await sleep(after < 0.2 ? after * 100 : 0);
        if (fate > 0.97) {
            throw new TypeError('The answer got lost.');
        }
        return response;
    };
    return line;
}

export async function soak({seed, messages}: Settings): Promise<void> {
    const random = seeded(seed);
    const server = await startChatServer({controls: true});
    const {chat, controls} = server;
    const {user, channel} = byName(chat);
    controls.changeConfig({
        CollapsedThreads: random() < 0.5 ? 'always_on' : 'disabled',
        EnableReliableWebSockets: String(random() < 0.5),
    });
    const people = {ada: await openPerson(server, 'ada'), ben: await openPerson(server, 'ben')};
    const names = ['ada', 'ben'] as const;
    const lines = names.map((name, index) => disturb(people[name], seeded(seed + index + 1)));
    const rooms = ['planning', 'budget', getDirectChannelName(user('ada').id, user('ben').id)];

    const running = new Set<Promise<unknown>>();
    const unsent = new Set<string>();
    let written = 0;

    const write = async (send: (message: string) => Promise<{data: boolean}>, mention = '') => {
        written += 1;
        const message = `${written}${mention}`;
        const {data: isSent} = await send(message);
        if (!isSent) {
            unsent.add(message);
        }
    };

    /** What the person sees in the open channel, as far as it can be answered or changed. */
    const look = ({getState}: Person): PostRecord[] => {
        const state = getState();
        const ids = getPostIdsInChannel(state, getCurrentChannelId(state)) ?? [];
        return findPosts(state.entities.posts.posts, ids).filter(
            post => !post.state && !post.failed && post.id !== post.pending_post_id && !isSystemMessage(post),
        );
    };
    const some = (person: Person) => pick(random, look(person).slice(0, 20));
    const own = (person: Person) =>
        pick(
            random,
            look(person)
                .slice(0, 20)
                .filter(post => post.user_id === getCurrentUserId(person.getState())),
        );

    type Deed = (person: Person, name: (typeof names)[number]) => unknown;
    const deeds: Array<[weight: number, Deed]> = [
        [40, person => write(message => person.say(message, pick(random, rooms) ?? ''))],
        [
            5,
            (person, name) =>
                write(
                    message => person.say(message, pick(random, rooms) ?? ''),
                    name === 'ada' ? ' for @ben' : ' for @ada',
                ),
        ],
        [
            10,
            person => {
                const post = some(person);
                return post && !post.root_id && write(message => person.answer(post.message, message));
            },
        ],
        [
            4,
            person => {
                const post = own(person);
                return post && person.edit(post.message, `${post.message}!`);
            },
        ],
        [
            3,
            person => {
                const post = own(person);
                return post && person.remove(post.message);
            },
        ],
        [
            6,
            person => {
                const post = some(person);
                return post && person.react(post.message, pick(random, ['tada', 'eyes']) ?? '');
            },
        ],
        [
            3,
            person => {
                const post = some(person);
                return post && person.unreact(post.message, pick(random, ['tada', 'eyes']) ?? '');
            },
        ],
        [
            3,
            person => {
                const post = some(person);
                return post && person.markUnread(post.message);
            },
        ],
        [10, person => person.enter(pick(random, rooms) ?? '')],
        [2, person => person.mute(pick(random, rooms) ?? '', random() < 0.5)],
        [2, (_person, name) => controls.dropSockets(name)],
        [2, (_person, name) => controls.loseNextEvent(name)],
        [1, () => controls.refuseSockets(random() < 0.3)],
        [1, () => controls.refuseResuming(random() < 0.3)],
        [
            1,
            async person => {
                person.dispatch(close(true));
                await sleep(random() * 30);
                // It comes about whenever it can.
                person.dispatch(init());
            },
        ],
    ];
    const chances = deeds.flatMap(([weight, deed]) => Array<Deed>(weight).fill(deed));

    while (written < messages) {
        const name = pick(random, names) ?? 'ada';
        const deed = pick(random, chances);
        const done = Promise.resolve(deed?.(people[name], name));
        running.add(done);
        done.finally(() => running.delete(done));
        await sleep(random() * 5);
    }

    for (const line of lines) {
        line.isCalm = true;
    }
    controls.refuseSockets(false);
    controls.refuseResuming(true);
    await Promise.all(running);
    await Promise.all(names.map(name => people[name].settle()));
    await Promise.all(
        names.map(name => {
            people[name].dispatch(close(true));
            return connect(people[name]);
        }),
    );
    await Promise.all(names.map(name => people[name].settle()));
    for (const name of names) {
        const {dispatch, getState, enter} = people[name];
        for (const room of rooms) {
            await enter(room);
            const {id} = channel(room);
            await people[name].settle();
            while (await dispatch(increasePostVisibility(id, getPostIdsInChannel(getState(), id)?.at(-1)))) {}
        }
        const failed = [...getState().entities.posts.posts.values()].filter(post => post.failed);
        for (const post of failed) {
            const {data: isSent} = await dispatch(createPost(post));
            console.log(name, 'sends again', post.message, isSent);
        }
    }
    for (const name of names) {
        await expectSame(chat, people[name], `${name}, seed ${seed}`);
    }
    await server.close();
}

if (process.argv[1] === import.meta.filename) {
    const {values} = parseArgs({options: {seed: {type: 'string'}, messages: {type: 'string', default: '1000'}}});
    const seed = Number(values.seed ?? Math.floor(Math.random() * 1e6));
    console.log(`Seed ${seed}`);
    await soak({seed, messages: Number(values.messages)}).catch(error => {
        console.error(error instanceof assert.AssertionError ? error.message : error);
        if (error.actual) {
            writeFileSync(`/tmp/actual.${seed}.json`, JSON.stringify(error.actual, null, 1));
            writeFileSync(`/tmp/expected.${seed}.json`, JSON.stringify(error.expected, null, 1));
        }
        process.exitCode = 1;
    });
    console.log('done', process.uptime());
    process.exit();
}
