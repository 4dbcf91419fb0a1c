/*
 * Times store updates, selectors and serialization on states of three sizes, and prints a table
 * with a row per figure and a column per size. For each size, `measure` keeps the newest state in
 * a local variable that the actions advance through the reducer. `medians` calls a prepare step
 * before each run, and `time` starts the clock only once that step has returned. Everything runs
 * synchronously as soon as the module loads.
 */
import type {Action, BatchedAction} from '@/store/actions';
import {batchActions} from '@/store/actions';
import {cleanUpState, cutDown} from '@/store/cleanup';
import {initialState} from '@/store/initial_state';
import {fromDocument, toDocument} from '@/store/persistence/document';
import {serialize} from '@/store/persistence/serialize';
import {rootReducer} from '@/store/reducers';
import {getCurrentChannel} from '@/store/selectors/channels';
import {getPostsInCurrentChannel} from '@/store/selectors/decorated_posts';
import {getPostIdsInCurrentChannel} from '@/store/selectors/posts';
import {getOrderedChannelIds} from '@/store/selectors/sidebar';
import type {GlobalState} from '@/store/state';
import {buildTree, post} from './tree';

const SIZES = [1_000, 10_000, 50_000];
const RUNS = 101;

/**
 * Only synchronous work counts: a promise returned by `measure` would not be awaited.
 */
function time<T>(prepare: () => T, measure: (prepared: T) => unknown): number {
    const prepared = prepare();
    const begin = performance.now();
    measure(prepared);
    return performance.now() - begin;
}

/**
 * Sorts the given array in place. With 101 times, `101 >> 1` is 50, the middle index. An empty
 * array gives NaN.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1] ?? Number.NaN;

/**
 * Median times in milliseconds. What `prepare` does before each run is not counted. Measures that are to be compared
 * take turns, so that a busy moment of the machine counts for each of them.
 */
function medians<T>(prepare: () => T, measures: Record<string, (prepared: T) => unknown>): Record<string, number> {
    // `prepare` runs anew for each measure, not once per round. Two measures after `receivePost`
    // therefore add two posts in each round.
    const rounds = Array.from({length: RUNS}, () => Object.values(measures).map(measure => time(prepare, measure)));
    return Object.fromEntries(
        Object.keys(measures).map((name, index) => [name, median(rounds.map(times => times[index] ?? Number.NaN))]),
    );
}

const readSidebar = (state: GlobalState) => getOrderedChannelIds(state, null, 'by_type', 'alpha', true, true);

const readChannel = (state: GlobalState) => [
    getCurrentChannel(state),
    getPostIdsInCurrentChannel(state),
    getPostsInCurrentChannel(state),
];

/** The text is put together only when it is first read, as the storage does. */
const write = (state: GlobalState) => serialize(toDocument(cutDown(state)))?.charCodeAt(0);

/**
 * Fields that the document lacks keep their initial values, because the stored ones are spread
 * last. Parsing the JSON is part of the measured time.
 */
const restore = (text: string) => cleanUpState({...initialState, ...fromDocument(JSON.parse(text))});

function measure(posts: number): Record<string, number> {
    const {state: loaded, channels, authors} = buildTree(posts);
    const [elsewhere = ''] = channels.map(({id}) => id);
    let state = loaded;
    let count = posts;

    // Keeps the new state, so that the next action builds on it, and returns it as the input for a
    // selector.
    const apply = (action: Action | BatchedAction) => {
        state = rootReducer(state, action);
        return state;
    };
    const newPost = (): Action => ({type: 'RECEIVED_NEW_POST', data: post(count++, elsewhere, authors)});
    // The batch reaches the reducer as one action, so the selectors see a single change of state.
    const receivePost = () =>
        apply(
            batchActions([
                newPost(),
                {type: 'INCREMENT_TOTAL_MSG_COUNT', data: {channelId: elsewhere, amount: 1, amountRoot: 1}},
            ]),
        );
    const typing = () => apply({type: 'typing', data: {id: elsewhere, userId: 'someone', now: count++}});

    // The groups run in this order on the same `state`, which keeps growing: 101 + 101 + 101 + 202
    // = 505 posts have been added when the restore is prepared.
    return {
        ...medians(newPost, {'apply one received post': apply}),
        ...medians(typing, {'sidebar, after someone typed': readSidebar}),
        ...medians(receivePost, {'sidebar, after a post in another channel': readSidebar}),
        ...medians(typing, {'channel, after someone typed': readChannel}),
        ...medians(receivePost, {'channel, after a post in another channel': readChannel}),
        ...medians(receivePost, {
            'prepare a write after one post': write,
            'for comparison: JSON.stringify of the tree': JSON.stringify,
        }),
        ...medians(() => serialize(toDocument(cutDown(state))) ?? '', {'restore the tree': restore}),
    };
}

const results = SIZES.map(size => [`${size} posts`, measure(size)] as const);
const figures = Object.keys(results[0]?.[1] ?? {});
console.log('Medians in milliseconds');
// `Number` turns the rounded text back into a number. A figure that is missing for a size becomes
// NaN.
console.table(
    Object.fromEntries(
        figures.map(figure => [
            figure,
            Object.fromEntries(results.map(([size, times]) => [size, Number(times[figure]?.toFixed(3))])),
        ]),
    ),
);
