import type {Page} from 'playwright-core';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {memoize} from '@/utils/memoize';
import type {Bench} from './bench';
import {median} from './main_thread';
import {replaceList} from './static_rows';

/* Measures the message list without a server: the posts are put directly into the app's store. */

const MINUTE_MS = 60_000;
const PAGE_SIZE = 60;

const MESSAGES = [
    'I can be there at eight.',
    'The truck from the factory is early. 4,000 probes arrive **tomorrow**, not on Friday.',
    '@ada do we have somebody at the warehouse tomorrow morning?',
    'Three things before we go:\n\n1. Put the probe into **dry** soil for ten minutes.\n2. Water until it runs out below.\n3. Wait.',
    'Fixed with a second look, see https://example.com/changes/1482 and `battery_ok`. 🎉',
    'Found a nice one. Press the button while the battery is at 2 % and the light says *everything is fine* in green, then the probe dies. It took me an hour to see why.',
    '```c\nstatic bool battery_ok(void) {\n    uint16_t idle = read_millivolts();\n    radio_on();\n}\n```',
    '> Who has something to show?\n\nI do, five minutes are enough.',
];

/** Creates the posts with the numbers `from` to `to`, with the newest first. Each author writes two posts in a row. */
export function createPosts({people}: Bench, channelId: string, from: number, to: number): PostListResponse {
    const posts: Record<string, PostRecord> = {};
    const order: string[] = [];
    for (let number = to; number >= from; number--) {
        const id = `${channelId.slice(0, 18)}${String(number).padStart(8, '0')}`;
        const time = Date.now() - 30 * 24 * 60 * MINUTE_MS + number * MINUTE_MS;
        order.push(id);
        posts[id] = {
            id,
            channel_id: channelId,
            root_id: '',
            user_id: people[(number >> 1) % 40]?.id ?? '',
            create_at: time,
            update_at: time,
            edit_at: 0,
            delete_at: 0,
            type: '',
            message: MESSAGES[number % MESSAGES.length] ?? '',
            props: {},
            metadata: {},
        };
    }
    return {order, posts};
}

const receiveNewestPosts = (bench: Bench, channelId: string, from: number, to: number): Action[] => {
    const data = createPosts(bench, channelId, from, to);
    return [
        {type: 'RECEIVED_POSTS', data},
        {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent: true, oldest: true},
    ];
};

/**
 * Dispatches actions, and returns the milliseconds until the page has rendered. `waitsForFrames` is false for
 * measurements of the main thread's work, which additional frames would increase. The store is found through Preact's
 * tree of components.
 */
export const dispatchAndRender = (page: Page, actions: Action[], waitsForFrames = true): Promise<number> =>
    page.evaluate(
        async ([list, isWaiting]) => {
            interface VirtualNode {
                props?: {store?: {dispatch: (action: object) => void}};
                /** The child nodes. */
                __k?: VirtualNode | VirtualNode[] | null;
            }
            const nodes: Array<VirtualNode | null> = [document.querySelector('#root') as unknown as VirtualNode];
            while (nodes.length && !nodes[0]?.props?.store) {
                nodes.push(...[nodes.shift()?.__k ?? []].flat());
            }
            const store = nodes[0]?.props?.store;
            if (!store) {
                throw new Error('The page has no store.');
            }
            await (isWaiting && new Promise(requestAnimationFrame));
            const begun = performance.now();
            for (const action of list) {
                store.dispatch(action);
            }
            // Waiting for another frame would add up to 17 ms of idle time.
            await new Promise(resolve => setTimeout(resolve));
            return performance.now() - begun;
        },
        [actions, waitsForFrames] as const,
    );

const selectChannel = (channelId = ''): Action[] => [
    {type: 'SELECT_CHANNEL', data: channelId},
    {type: 'SET_LOAD_MORE_POSTS_VISIBLE', data: false},
];

const getScroller = (page: Page) => page.locator('[data-scroller]');

/** Returns the first visible post. Date lines are skipped, because they can disappear when older posts are added. */
const findFirstVisiblePost = (page: Page): Promise<string> =>
    getScroller(page).evaluate(list => {
        const {top} = list.getBoundingClientRect();
        const rows = [...list.querySelectorAll<HTMLElement>('[data-item]:not([data-item^=date])')];
        return rows.find(item => item.getBoundingClientRect().top > top + 50)?.dataset.item ?? '';
    });

const getTop = async (page: Page, item: string) =>
    (await getScroller(page).locator(`[data-item="${item}"]`).boundingBox())?.y;

/**
 * Opens two channels with 60 stored posts by turns. Returns the time until the view is filled and all the work, both as
 * multiples of those for the same rows as static HTML.
 */
const open = memoize(async (bench: Bench): Promise<{filled: number; work: number}> => {
    const {page, mainThread} = await bench.ada();
    const ids = bench.emptyChannels.slice(0, 2).map(({id}) => id);
    await dispatchAndRender(
        page,
        ids.flatMap(id => receiveNewestPosts(bench, id, 1, PAGE_SIZE)),
    );
    const filled: number[] = [];
    const work: number[] = [];
    /** Returns the time that rendering takes, and all the work that follows from it. */
    const measure = async (render: () => Promise<number>): Promise<[number, number]> => {
        await mainThread.settle();
        const before = await mainThread.total();
        const time = await render();
        await mainThread.settle();
        return [time, (await mainThread.total()) - before];
    };
    for (let run = 0; run < 9; run++) {
        const [time, total] = await measure(() => dispatchAndRender(page, selectChannel(ids[run % 2])));
        const rows = await replaceList(page);
        const [staticTime] = await measure(() => rows.show('in view'));
        const [, staticTotal] = await measure(() => rows.show('all'));
        await rows.remove();
        filled.push(time / staticTime);
        work.push(total / staticTotal);
    }
    return {filled: median(filled), work: median(work)};
});

/** Measures opening a stored channel until the view is filled, as a multiple of the same rows as static HTML. */
export const openChannel = async (bench: Bench) => (await open(bench)).filled;
/** Measures all the work for it, as a multiple of the work for these static rows. */
export const openChannelWork = async (bench: Bench) => (await open(bench)).work;

/** Measures a new post in the open channel, as a multiple of a static row. */
export async function arrival(bench: Bench): Promise<number> {
    const {page, mainThread} = await bench.ada();
    const id = bench.emptyChannels[2]?.id ?? '';
    await dispatchAndRender(page, [...receiveNewestPosts(bench, id, 1, PAGE_SIZE), ...selectChannel(id)]);
    await mainThread.settle();
    let last = PAGE_SIZE;
    const cost = await mainThread.measure(() => {
        last += 1;
        const [data] = Object.values(createPosts(bench, id, last, last).posts);
        return data && dispatchAndRender(page, [{type: 'RECEIVED_NEW_POST', data}], false);
    });
    const rows = await replaceList(page);
    await rows.show('all');
    const staticCost = await mainThread.measure(rows.addRow);
    await rows.remove();
    return cost / staticCost;
}

/** Measures the milliseconds for adding 60 older posts above the visible ones. Throws if the visible posts move. */
export async function olderPosts(bench: Bench): Promise<number> {
    const {page, mainThread} = await bench.ada();
    const id = bench.emptyChannels[3]?.id ?? '';
    const last = 10 * PAGE_SIZE;
    await dispatchAndRender(page, [...receiveNewestPosts(bench, id, last - PAGE_SIZE + 1, last), ...selectChannel(id)]);
    const frames: number[] = [];
    for (let oldest = last - PAGE_SIZE + 1; oldest > 1; oldest -= PAGE_SIZE) {
        await getScroller(page).evaluate(list => list.scrollTo(0, list.clientHeight - list.scrollHeight + 300));
        await mainThread.settle();
        const read = await findFirstVisiblePost(page);
        const place = await getTop(page, read);
        const data = createPosts(bench, id, oldest - PAGE_SIZE, oldest - 1);
        const {order} = createPosts(bench, id, oldest, oldest);
        frames.push(
            await dispatchAndRender(page, [
                {type: 'RECEIVED_POSTS', data},
                {type: 'RECEIVED_POSTS_BEFORE', channelId: id, data, beforePostId: order[0] ?? ''},
            ]),
        );
        await mainThread.settle();
        if ((await getTop(page, read)) !== place) {
            throw new Error('The list moved.');
        }
    }
    return median(frames);
}

interface Fling {
    frames: number[];
    blankFrames: number;
}

/** Scrolls up a channel of 5,000 posts with eight quick swipes of 3,000 pixels a second. */
const fling = memoize(async (bench: Bench): Promise<Fling> => {
    const {page, mainThread} = await bench.ada();
    const id = bench.emptyChannels[4]?.id ?? '';
    await dispatchAndRender(page, [...receiveNewestPosts(bench, id, 1, 5000), ...selectChannel(id)]);
    await mainThread.settle();
    const recording = page.evaluate(async () => {
        const fling: Fling = {frames: [], blankFrames: 0};
        const list = document.querySelector('[data-scroller]');
        const {x = 0, y = 0} = list?.getBoundingClientRect() ?? {};
        let last = performance.now();
        let place = list?.scrollTop;
        let still = 0;
        while (!fling.frames.length || still <= 60) {
            const now = await new Promise(requestAnimationFrame);
            still = list?.scrollTop === place ? still + 1 : 0;
            place = list?.scrollTop;
            if (!still) {
                fling.frames.push(now - last);
                // Missing rows appear at the upper edge first. Checking the whole list would take longer than a frame.
                fling.blankFrames += Number(!document.elementFromPoint(x + 1, y + 1)?.closest('[data-item]'));
            }
            last = now;
        }
        return fling;
    });
    const devtools = await page.context().newCDPSession(page);
    for (let times = 0; times < 8; times++) {
        await devtools.send('Input.synthesizeScrollGesture', {x: 200, y: 300, yDistance: 3000, speed: 3000});
    }
    return recording;
});

const getPercentage = (part: number, whole: number) => (100 * part) / whole;

const measureFramesOver = (limit: number) => async (bench: Bench) => {
    const {frames} = await fling(bench);
    return getPercentage(frames.filter(time => time > limit).length, frames.length);
};

/** Returns the percentage of frames over 17.5 ms while scrolling quickly through 5,000 posts. */
export const slowFrames = measureFramesOver(17.5);
/**
 * Returns the percentage of frames over 50 ms while scrolling in the same way. The browser scrolls on without the main
 * thread, so users only notice them where rows are missing.
 */
export const longFrames = measureFramesOver(50);

/** Returns the percentage of frames in which rows are missing while scrolling in the same way. */
export async function whiteFrames(bench: Bench): Promise<number> {
    const {frames, blankFrames} = await fling(bench);
    return getPercentage(blankFrames, frames.length);
}
