import type {Page} from 'playwright-core';
import type {Bench} from './bench';
import {median} from './main_thread';

/** Measures the milliseconds from the start of the page until it contains a text. */
export async function timeToText(page: Page, text: string): Promise<number> {
    const shown = await page.waitForFunction(
        wanted => document.querySelector('#root')?.textContent?.includes(wanted) && performance.now(),
        text,
    );
    return Number(await shown.jsonValue());
}

/** Measures the milliseconds from a start of the app until it shows the stored channels. */
export async function start({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const times: number[] = [];
    for (let run = 0; run < 7; run++) {
        await page.reload({waitUntil: 'commit'});
        times.push(await timeToText(page, 'Town Square'));
        await mainThread.settle();
    }
    return median(times);
}

/** A mobile network with bad reception. */
const SLOW_NETWORK = {offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 100_000};

/** Measures the milliseconds from the first start on a new device to the login form, with a slow network. */
export async function firstLoad({open}: Bench): Promise<number> {
    const times: number[] = [];
    for (let run = 0; run < 5; run++) {
        const {page} = await open();
        const devtools = await page.context().newCDPSession(page);
        await devtools.send('Network.emulateNetworkConditions', SLOW_NETWORK);
        await page.goto('/', {waitUntil: 'commit'});
        times.push(await timeToText(page, 'Sign in'));
        await page.context().close();
    }
    return median(times);
}
