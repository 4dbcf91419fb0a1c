import type {Request} from 'playwright-core';
import {memoize} from '@/utils/memoize';
import {byName} from '../../server/chat/by_name';
import type {Bench} from './bench';

/** Measures the main thread's work for an event that a user is typing in the open channel. */
export async function typing({ada, people, chat, controls}: Bench): Promise<number> {
    const {mainThread} = await ada();
    const {id} = byName(chat).channel('town-square');
    return mainThread.measure(run =>
        controls.sendEvent('typing', {user_id: people.at(run % 3)?.id, parent_id: ''}, {channel_id: id}),
    );
}

/** Measures the main thread's work for a changed status. */
export async function status({ada, people, controls}: Bench): Promise<number> {
    const {mainThread} = await ada();
    return mainThread.measure(run =>
        controls.sendEvent('status_change', {user_id: people.at(run)?.id, status: 'away'}),
    );
}

/** Measures the main thread's work for a new post in a closed channel that already has unread posts. */
export async function post({ada, postMessage, channels}: Bench): Promise<number> {
    const {mainThread} = await ada();
    return mainThread.measure(() => postMessage(channels[5]?.id ?? ''));
}

/** Creates a thousand posts in the open channel, as after a lost connection. Requests for pictures are not counted. */
const receivePosts = memoize(async ({ada, postMessage, chat}: Bench) => {
    const {page, mainThread} = await ada();
    const {id} = byName(chat).channel('town-square');
    await mainThread.settle();
    let requests = 0;
    const count = (request: Request) => {
        requests += request.resourceType() === 'image' ? 0 : 1;
    };
    page.on('request', count);
    const before = await mainThread.total();
    const posts = Array.from({length: 1000}, () => postMessage(id));
    // Before they have arrived, the page would count as settled.
    await page.getByTestId(`channel.post_list.post.${posts.at(-1)?.id}`).waitFor();
    const cost = (await mainThread.total()) - before + (await mainThread.settle());
    page.off('request', count);
    return {cost, requests};
});

/** Measures the main thread's work for a thousand posts that arrive together in the open channel. */
export const arrivals = async (bench: Bench) => (await receivePosts(bench)).cost;

/** Counts the requests that the app sends after these posts, except for those for pictures. */
export const arrivalRequests = async (bench: Bench) => (await receivePosts(bench)).requests;
