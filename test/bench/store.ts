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
import type {GlobalState} from '@/store/types/state';
import {buildTree, post} from './tree';

const SIZES = [1_000, 10_000, 50_000];
const RUNS = 101;

/** The median time of `measure` in milliseconds. What `prepare` does before each run is not counted. */
function median<T>(prepare: () => T, measure: (prepared: T) => unknown): number {
    const times = Array.from({length: RUNS}, () => {
        const prepared = prepare();
        const begin = performance.now();
        measure(prepared);
        return performance.now() - begin;
    });
    return times.sort((a, b) => a - b)[RUNS >> 1] ?? Number.NaN;
}

const readSidebar = (state: GlobalState) => getOrderedChannelIds(state, null, 'by_type', 'alpha', true, true);

const readChannel = (state: GlobalState) => [
    getCurrentChannel(state),
    getPostIdsInCurrentChannel(state),
    getPostsInCurrentChannel(state),
];

/** The text is put together only when it is first read, as the storage does. */
const write = (state: GlobalState) => serialize(toDocument(cutDown(state)))?.charCodeAt(0);

const restore = (text: string) => cleanUpState({...initialState, ...fromDocument(JSON.parse(text))});

function measure(posts: number): Record<string, number> {
    const {state: loaded, channels, authors} = buildTree(posts);
    const [elsewhere = ''] = channels.map(({id}) => id);
    let state = loaded;
    let count = posts;

    const apply = (action: Action | BatchedAction) => {
        state = rootReducer(state, action);
        return state;
    };
    const newPost = (): Action => ({type: 'RECEIVED_NEW_POST', data: post(count++, elsewhere, authors)});
    const receivePost = () =>
        apply(
            batchActions([
                newPost(),
                {type: 'INCREMENT_TOTAL_MSG_COUNT', data: {channelId: elsewhere, amount: 1, amountRoot: 1}},
            ]),
        );
    const typing = () => apply({type: 'typing', data: {id: elsewhere, userId: 'someone', now: count++}});

    return {
        'apply one received post': median(newPost, apply),
        'sidebar, after someone typed': median(typing, readSidebar),
        'sidebar, after a post in another channel': median(receivePost, readSidebar),
        'channel, after someone typed': median(typing, readChannel),
        'channel, after a post in another channel': median(receivePost, readChannel),
        'prepare a write after one post': median(receivePost, write),
        'for comparison: JSON.stringify of the tree': median(receivePost, JSON.stringify),
        'restore the tree': median(() => serialize(toDocument(cutDown(state))) ?? '', restore),
    };
}

const results = SIZES.map(size => [`${size} posts`, measure(size)] as const);
const figures = Object.keys(results[0]?.[1] ?? {});
console.log('Medians in milliseconds');
console.table(
    Object.fromEntries(
        figures.map(figure => [
            figure,
            Object.fromEntries(results.map(([size, times]) => [size, Number(times[figure]?.toFixed(3))])),
        ]),
    ),
);
