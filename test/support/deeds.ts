/*
 * Makes simulated users act at random on a chat, mixed with faults of the connection. One random
 * number picks a deed from a weighted table; the deed may then draw again for its room, post or
 * emoji before it calls the person or the server's controls. Deeds on posts read the person's own
 * state at that moment, and do nothing if it holds no suitable post.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {close} from '@/actions/live/close';
import {init} from '@/actions/live/connection';
import {PostListLocations} from '@/model/posts/constants';
import {findPosts, isPostEphemeral, isPostPendingOrFailed, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPostIdsInChannel, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';
import type {Controls} from '../../server/chat/controls';
import type {Person} from './person';

/** Where things happen by chance. */
export interface World {
    /**
     * Must give numbers from 0 up to, but not including, 1, as they are turned into an index. The
     * choices here use no other source of chance.
     */
    random: () => number;
    controls: Controls;
    /** The channels that people write in. */
    rooms: string[];
    /** The next message: a number, so that none can be missing or come twice unnoticed. */
    invent: (rootId?: string) => string;
}

type Deed = (world: World, person: Person) => unknown;

/**
 * With a random number of 0.5, a list of 4 gives index 2. An empty list gives undefined, which
 * callers must handle.
 */
export const pick = <T>(random: () => number, list: readonly T[]): T | undefined =>
    list[Math.floor(random() * list.length)];

const pickRoom = ({random, rooms}: World): string => pick(random, rooms) ?? '';
const pickEmoji = ({random}: World): string => pick(random, ['tada', 'eyes']) ?? '';

/**
 * Cuts the list to its first 30 ids before it filters, so fewer candidates may remain. In a
 * channel, these are the newest posts.
 */
function pickPost({random}: World, {getState}: Person, ids: string[], onlyOwn: boolean): PostRecord | undefined {
    const {posts} = getState().entities.posts;
    const shown = findPosts(posts, ids.slice(0, 30)).filter(
        post =>
            !isPostPendingOrFailed(post) &&
            !isPostEphemeral(post) &&
            !isSystemMessage(post) &&
            !(onlyOwn && post.user_id !== getCurrentUserId(getState())),
    );
    return pick(random, shown);
}

const getPostIdsForThread = makeGetPostIdsForThread();

/** What a user can do to a message that stands in the open channel. */
const toPost =
    (act: (person: Person, post: PostRecord, world: World) => unknown, onlyOwn = false): Deed =>
    (world, person) => {
        const state = person.getState();
        const ids = getPostIdsInChannel(state, getCurrentChannelId(state)) ?? [];
        const post = pickPost(world, person, ids, onlyOwn);
        return post && act(person, post, world);
    };

/** The same to a message of the open thread. */
const inThread =
    (act: (person: Person, post: PostRecord, world: World) => unknown, onlyOwn = false): Deed =>
    (world, person) => {
        const state = person.getState();
        const ids = getPostIdsForThread(state, state.entities.posts.selectedPostId);
        const post = pickPost(world, person, ids, onlyOwn);
        // Only replies have a root_id. If the draw hits the thread's first post, nothing happens.
        return post?.root_id && act(person, post, world);
    };

/** Comes back at once, or after much was missed. */
const hideApp: Deed = async ({random}, {dispatch}) => {
    dispatch(close(true));
    // Cubing favours short pauses: 0.5 gives 62.5 ms, 0.9 gives about 365 ms, and the limit is 500
    // ms.
    await sleep(random() ** 3 * 500);
    // The connection comes about whenever it can.
    dispatch(init());
};

/**
 * The numbers are relative weights that add up to 114, so the first deed comes up in about 35% of
 * the draws. A draw can come to nothing, for example if the post picked for an answer is itself a
 * reply. Posts are passed on by their text, so the texts must differ.
 */
const CHANCES: Array<[times: number, deed: Deed]> = [
    [40, (world, person) => person.say(world.invent(), pickRoom(world))],
    [5, (world, person) => person.say(`${world.invent()} @ada @ben`, pickRoom(world))],
    [10, toPost((person, post, world) => !post.root_id && person.answer(post.message, world.invent(post.id)))],
    [4, toPost((person, {message}) => person.edit(message, `${message}!`), true)],
    [4, toPost((person, {message}) => person.remove(message), true)],
    [6, toPost((person, {message}, world) => person.react(message, pickEmoji(world)))],
    [3, toPost((person, {message}, world) => person.unreact(message, pickEmoji(world)))],
    [3, toPost((person, {message}) => person.markUnread(message))],
    [4, toPost((person, post) => !post.root_id && person.openThread(post.message))],
    [2, (_world, person) => person.closeThread()],
    [2, toPost((person, post, world) => !post.root_id && person.follow(post.message, world.random() < 0.5))],
    [4, inThread((person, {message}) => person.remove(message), true)],
    [2, inThread((person, {message}) => person.edit(message, `${message}!`), true)],
    [2, inThread((person, {message}, world) => person.react(message, pickEmoji(world)))],
    [2, inThread((person, {message}) => person.markUnread(message, PostListLocations.THREAD))],
    [10, (world, person) => person.enter(pickRoom(world))],
    [2, (world, person) => person.mute(pickRoom(world), world.random() < 0.5)],
    [1, (_world, person) => person.leave('off-topic')],
    [1, (_world, person) => person.join('off-topic')],
    [2, ({controls}, {username}) => controls.dropSockets(username)],
    [2, ({controls}, {username}) => controls.loseNextEvent(username)],
    [1, ({controls, random}) => controls.refuseSockets(random() < 0.3)],
    [1, ({controls, random}) => controls.refuseResuming(random() < 0.3)],
    [1, hideApp],
];

/**
 * Repeats each deed as often as its weight, so that an even draw becomes a weighted one. Weights
 * must be whole numbers, since Array throws a RangeError for others.
 */
const DEEDS = CHANCES.flatMap(([times, deed]) => Array<Deed>(times).fill(deed));

/** Lets someone do something, or something happen to them. */
export const act: Deed = (world, person) => pick(world.random, DEEDS)?.(world, person);
