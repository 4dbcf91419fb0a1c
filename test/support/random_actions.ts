/*
 * Runs one random step for a person: mostly things that users do, and now and then a disturbance
 * of the connections. A weighted table is spread out into a flat list, from which
 * `runRandomAction` picks one entry. Actions on posts choose from what that person's app holds at
 * that moment, and do nothing if no post fits. The choices made here draw on the `random` of the
 * context, so a seeded generator makes the same choices again as long as the states are the same
 * too.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {close} from '@/actions/live/close_connection';
import {init} from '@/actions/live/connection';
import {PostListLocations} from '@/model/posts/constants';
import {findPosts, isPostEphemeral, isPostPendingOrFailed, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPostIdsInChannel, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';
import type {Controls} from '../../server/chat/controls';
import type {Person} from './person';

/** The data that random actions need. */
export interface SoakContext {
    /**
     * Must return numbers from 0 up to but not including 1, as `Math.random` does. `pickRandom`
     * multiplies by the length, so a 1 would point past the end of the list.
     */
    random: () => number;
    controls: Controls;
    /** The names of the channels. */
    rooms: string[];
    /** Returns the text of the next message: a number, by which missing and duplicate messages are found. */
    createMessage: (rootId?: string) => string;
    /** The drafts that were written, by device. */
    drafts: Array<{device: string; text: string}>;
}

/**
 * The result may be a promise to wait for, or a falsy value if there was nothing to do.
 */
type RandomAction = (context: SoakContext, person: Person) => unknown;

/** Returns a random item. Undefined if the list is empty. */
export const pickRandom = <T>(random: () => number, list: readonly T[]): T | undefined =>
    list[Math.floor(random() * list.length)];

const pickRoom = ({random, rooms}: SoakContext): string => pickRandom(random, rooms) ?? '';
const pickEmoji = ({random}: SoakContext): string => pickRandom(random, ['tada', 'eyes']) ?? '';

/**
 * Returns undefined if no post is left after the filter. With `onlyOwn`, which the table uses for
 * editing and removing, posts of other users are left out.
 */
function pickPost({random}: SoakContext, {getState}: Person, ids: string[], onlyOwn: boolean): PostRecord | undefined {
    const {posts} = getState().entities.posts;
    // The limit of 30 applies before the filter, so there may be far fewer candidates, even if
    // later ids would fit.
    const shown = findPosts(posts, ids.slice(0, 30)).filter(
        post =>
            !isPostPendingOrFailed(post) &&
            !isPostEphemeral(post) &&
            !isSystemMessage(post) &&
            !(onlyOwn && post.user_id !== getCurrentUserId(getState())),
    );
    return pickRandom(random, shown);
}

/**
 * One selector serves all persons, as the state is passed with each call.
 */
const getPostIdsForThread = makeGetPostIdsForThread();

/** Creates an action on a random post of the open channel. */
const onChannelPost =
    (act: (person: Person, post: PostRecord, context: SoakContext) => unknown, onlyOwn = false): RandomAction =>
    (context, person) => {
        const state = person.getState();
        const ids = getPostIdsInChannel(state, getCurrentChannelId(state)) ?? [];
        // The ids are read anew for each action, so the post comes from the channel that is open
        // now.
        const post = pickPost(context, person, ids, onlyOwn);
        return post && act(person, post, context);
    };

/** Creates an action on a random reply of the open thread. */
const onThreadReply =
    (act: (person: Person, post: PostRecord, context: SoakContext) => unknown, onlyOwn = false): RandomAction =>
    (context, person) => {
        const state = person.getState();
        const ids = getPostIdsForThread(state, state.entities.posts.selectedPostId);
        const post = pickPost(context, person, ids, onlyOwn);
        // Goes on only with posts that have a `root_id`, so the first post of the thread is left
        // alone even if it is picked.
        return post?.root_id && act(person, post, context);
    };

/** Closes the connection, and opens it again after a random time. */
const hideApp: RandomAction = async ({random}, {dispatch}) => {
    dispatch(close(true));
    // The third power favours short breaks: 0.5 gives 62.5 ms and 0.9 gives 364.5 ms, always below
    // 500 ms. Half of evenly spread numbers stay under 62.5 ms.
    await sleep(random() ** 3 * 500);
    // Does not wait for the connection, which may fail for a while.
    dispatch(init());
};

const writeDraft: RandomAction = ({drafts}, {device, draft}) => {
    // The list only grows here and is shared through the context, so its length makes each text
    // unique: "draft 0", then "draft 1". That matters because `person.draft` also uses the text as
    // the id of the thread.
    const text = `draft ${drafts.length}`;
    drafts.push({device, text});
    draft(text);
};

/**
 * Weights are relative and add up to 119, so the plain message with 40 comes up in about a third
 * of the steps. They must be whole numbers, because they become array lengths. The checks for
 * `root_id` keep replies from being used as the start of a thread. Edits append "!", so the
 * original number stays readable in the text.
 */
const WEIGHTED_ACTIONS: Array<[weight: number, action: RandomAction]> = [
    [40, (context, person) => person.send(context.createMessage(), pickRoom(context))],
    [5, writeDraft],
    [5, (context, person) => person.send(`${context.createMessage()} @ada @ben`, pickRoom(context))],
    [
        10,
        onChannelPost(
            (person, post, context) => !post.root_id && person.answer(post.message, context.createMessage(post.id)),
        ),
    ],
    [4, onChannelPost((person, {message}) => person.edit(message, `${message}!`), true)],
    [4, onChannelPost((person, {message}) => person.remove(message), true)],
    [6, onChannelPost((person, {message}, context) => person.react(message, pickEmoji(context)))],
    [3, onChannelPost((person, {message}, context) => person.unreact(message, pickEmoji(context)))],
    [3, onChannelPost((person, {message}) => person.markUnread(message))],
    [4, onChannelPost((person, post) => !post.root_id && person.openThread(post.message))],
    [2, (_context, person) => person.closeThread()],
    [2, onChannelPost((person, post, context) => !post.root_id && person.follow(post.message, context.random() < 0.5))],
    [4, onThreadReply((person, {message}) => person.remove(message), true)],
    [2, onThreadReply((person, {message}) => person.edit(message, `${message}!`), true)],
    [2, onThreadReply((person, {message}, context) => person.react(message, pickEmoji(context)))],
    [2, onThreadReply((person, {message}) => person.markUnread(message, PostListLocations.THREAD))],
    [10, (context, person) => person.enter(pickRoom(context))],
    [2, (context, person) => person.mute(pickRoom(context), context.random() < 0.5)],
    [1, (_context, person) => person.leave('off-topic')],
    [1, (_context, person) => person.join('off-topic')],
    [2, ({controls}, {username}) => controls.dropSockets(username)],
    [2, ({controls}, {username}) => controls.loseNextEvent(username)],
    [1, ({controls, random}) => controls.refuseSockets(random() < 0.3)],
    [1, ({controls, random}) => controls.refuseResuming(random() < 0.3)],
    [1, hideApp],
];

/**
 * Repeats each action as often as its weight says, 119 entries in total, so that an even pick from
 * the list respects the weights.
 */
const ACTIONS = WEIGHTED_ACTIONS.flatMap(([weight, action]) => Array<RandomAction>(weight).fill(action));

/** Runs a random action for a user, or disturbs the user's connections. */
export const runRandomAction: RandomAction = (context, person) =>
    pickRandom(context.random, ACTIONS)?.(context, person);
