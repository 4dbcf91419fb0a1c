import type {Page} from 'playwright-core';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import type {Bench} from './bench';

/* The list of messages by itself: what it shows is put into the app's store, so that no server has a part in it. */

const MINUTE = 60_000;
const PAGE = 60;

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

/** Posts by number, the newest first, as pages come. Two in a row are by the same author. */
export function postsOf({people}: Bench, channelId: string, from: number, to: number): PostListResponse {
    const posts: Record<string, PostRecord> = {};
    const order: string[] = [];
    for (let number = to; number >= from; number--) {
        const id = `${channelId.slice(0, 18)}${String(number).padStart(8, '0')}`;
        const time = Date.now() - 30 * 24 * 60 * MINUTE + number * MINUTE;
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

const newest = (bench: Bench, channelId: string, from: number, to: number): Action[] => {
    const data = postsOf(bench, channelId, from, to);
    return [
        {type: 'RECEIVED_POSTS', data},
        {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent: true, oldest: true},
    ];
};

/**
 * Changes the store, and gives the milliseconds until the page has shown what follows from it. Where the page's work is
 * measured, nothing waits for frames, which would be work of their own. The store is reached through the tree that the app
 * draws.
 */
export const change = (page: Page, actions: Action[], waitsForFrames = true): Promise<number> =>
    page.evaluate(
        async ([list, isWaiting]) => {
            interface Drawn {
                props?: {store?: {dispatch: (action: object) => void}};
                /** What is drawn within. */
                __k?: Drawn | Drawn[] | null;
            }
            const found: Array<Drawn | null> = [document.querySelector('#root') as unknown as Drawn];
            while (found.length && !found[0]?.props?.store) {
                found.push(...[found.shift()?.__k ?? []].flat());
            }
            const store = found[0]?.props?.store;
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

const select = (channelId = ''): Action[] => [
    {type: 'SELECT_CHANNEL', data: channelId},
    {type: 'SET_LOAD_MORE_POSTS_VISIBLE', data: false},
];

const scroller = (page: Page) => page.locator('[data-scroller]');

/** The first post that begins in the view. Above it, a day's line may go when older posts come. */
const firstInView = (page: Page): Promise<string> =>
    scroller(page).evaluate(list => {
        const {top} = list.getBoundingClientRect();
        const rows = [...list.querySelectorAll<HTMLElement>('[data-item]:not([data-item^=date])')];
        return rows.find(item => item.getBoundingClientRect().top > top + 50)?.dataset.item ?? '';
    });

const placeOf = async (page: Page, item: string) =>
    (await scroller(page).locator(`[data-item="${item}"]`).boundingBox())?.y;

const middle = (numbers: number[]): number => numbers.sort((a, b) => a - b)[numbers.length >> 1] ?? Number.NaN;

/** Opens channels with 60 stored posts each, by turns. */
async function open(bench: Bench): Promise<{filled: number; work: number}> {
    const {page, mainThread} = await bench.ada();
    const ids = bench.channels.slice(20, 22).map(({id}) => id);
    await change(
        page,
        ids.flatMap(id => newest(bench, id, 1, PAGE)),
    );
    const [filled, work]: [number[], number[]] = [[], []];
    for (let run = 0; run < 9; run++) {
        await mainThread.settle();
        const before = await mainThread.total();
        filled.push(await change(page, select(ids[run % 2])));
        await mainThread.settle();
        work.push((await mainThread.total()) - before);
    }
    return {filled: middle(filled), work: middle(work)};
}

export const openChannel = async (bench: Bench) => (await open(bench)).filled;
export const openChannelWork = async (bench: Bench) => (await open(bench)).work;

/** People who are known write in the open channel. */
export async function arrival(bench: Bench): Promise<number> {
    const {page, mainThread} = await bench.ada();
    const id = bench.channels[22]?.id ?? '';
    await change(page, [...newest(bench, id, 1, PAGE), ...select(id)]);
    await mainThread.settle();
    let last = PAGE;
    return mainThread.cost(() => {
        last += 1;
        const [data] = Object.values(postsOf(bench, id, last, last).posts);
        return data && change(page, [{type: 'RECEIVED_NEW_POST', data}], false);
    });
}

/** Goes up a channel, and puts older posts in front each time when the oldest one is near. */
export async function olderPosts(bench: Bench): Promise<number> {
    const {page, mainThread} = await bench.ada();
    const id = bench.channels[23]?.id ?? '';
    const last = 10 * PAGE;
    await change(page, [...newest(bench, id, last - PAGE + 1, last), ...select(id)]);
    const frames: number[] = [];
    for (let oldest = last - PAGE + 1; oldest > 1; oldest -= PAGE) {
        await scroller(page).evaluate(list => list.scrollTo(0, list.clientHeight - list.scrollHeight + 300));
        await mainThread.settle();
        const read = await firstInView(page);
        const place = await placeOf(page, read);
        const data = postsOf(bench, id, oldest - PAGE, oldest - 1);
        const {order} = postsOf(bench, id, oldest, oldest);
        frames.push(
            await change(page, [
                {type: 'RECEIVED_POSTS', data},
                {type: 'RECEIVED_POSTS_BEFORE', channelId: id, data, beforePostId: order[0] ?? ''},
            ]),
        );
        await mainThread.settle();
        if ((await placeOf(page, read)) !== place) {
            throw new Error('The list moved.');
        }
    }
    return middle(frames);
}

interface Fling {
    frames: number[];
    white: number;
}

/** Flings up a channel of 5,000 posts, eight times at 3,000 pixels a second. */
async function fling(bench: Bench): Promise<Fling> {
    const {page, mainThread} = await bench.ada();
    const id = bench.channels[24]?.id ?? '';
    await change(page, [...newest(bench, id, 1, 5000), ...select(id)]);
    await mainThread.settle();
    const recording = page.evaluate(async () => {
        const fling: Fling = {frames: [], white: 0};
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
                // What is not drawn yet comes in at the upper edge. To look at every page would take longer than to draw.
                fling.white += Number(!document.elementFromPoint(x + 1, y + 1)?.closest('[data-item]'));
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
}

const share = (part: number, whole: number) => (100 * part) / whole;

const framesOver = (limit: number) => async (bench: Bench) => {
    const {frames} = await fling(bench);
    return share(frames.filter(time => time > limit).length, frames.length);
};

export const slowFrames = framesOver(17.5);
export const longFrames = framesOver(50);

export async function whiteFrames(bench: Bench): Promise<number> {
    const {frames, white} = await fling(bench);
    return share(white, frames.length);
}
