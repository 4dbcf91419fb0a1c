import type {Page} from 'playwright-core';
import type {Bench} from './bench';
import {median} from './main_thread';

/** Milliseconds from the page's beginning to the moment that its text is there. */
export async function timeToText(page: Page, text: string): Promise<number> {
    const shown = await page.waitForFunction(
        wanted => document.querySelector('#root')?.textContent?.includes(wanted) && performance.now(),
        text,
    );
    return Number(await shown.jsonValue());
}

/** From a tap on the app's icon to the channels that the device has stored: the middle of several starts. */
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
