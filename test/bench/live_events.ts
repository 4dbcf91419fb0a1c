import type {Request} from 'playwright-core';
import {byName} from '../../server/chat/by_name';
import type {Bench} from './bench';

/** A few people go on typing in the open channel. */
export async function typing({ada, people, chat, controls}: Bench): Promise<number> {
    const {mainThread} = await ada();
    const {id} = byName(chat).channel('town-square');
    return mainThread.cost(run =>
        controls.sendEvent('typing', {user_id: people.at(run % 3)?.id, parent_id: ''}, {channel_id: id}),
    );
}

export async function status({ada, people, controls}: Bench): Promise<number> {
    const {mainThread} = await ada();
    return mainThread.cost(run => controls.sendEvent('status_change', {user_id: people.at(run)?.id, status: 'away'}));
}

/** In a channel that is not open, and already has something unread. */
export async function post({ada, say, channels}: Bench): Promise<number> {
    const {mainThread} = await ada();
    return mainThread.cost(() => say(channels[5]?.id ?? ''));
}

/** A thousand posts in the open channel, as after a time without a connection. Pictures are not counted as requests. */
async function arrive({ada, say, chat}: Bench): Promise<{cost: number; requests: number}> {
    const {page, mainThread} = await ada();
    const {id} = byName(chat).channel('town-square');
    await mainThread.settle();
    let requests = 0;
    const count = (request: Request) => {
        requests += request.resourceType() === 'image' ? 0 : 1;
    };
    page.on('request', count);
    for (let left = 1000; left > 0; left--) {
        say(id);
    }
    const cost = await mainThread.settle();
    page.off('request', count);
    return {cost, requests};
}

export const arrivals = async (bench: Bench) => (await arrive(bench)).cost;

export const arrivalRequests = async (bench: Bench) => (await arrive(bench)).requests;
