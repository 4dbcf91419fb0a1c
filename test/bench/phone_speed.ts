import type {Page} from 'playwright-core';
import {median} from './main_thread';

/** The milliseconds that `timeWork` takes on a phone. All goals in milliseconds hold for this speed. */
const PHONE_MS = 24;

/** Measures the milliseconds for a mix of what the app does: data, elements, styles and layout. */
async function timeWork(page: Page): Promise<number> {
    const times = await page.evaluate(() =>
        Array.from({length: 100}, () => {
            const begun = performance.now();
            const texts = Array.from({length: 3000}, (_, index) => `Message ${(index * 7919) % 3000}`).sort();
            const posts: Array<{text: string}> = JSON.parse(JSON.stringify(texts.map(text => ({text}))));
            const list = document.createElement('div');
            for (const {text} of posts.slice(0, 400)) {
                const row = document.createElement('p');
                row.append(text, document.createElement('b'));
                list.append(row);
            }
            document.body.append(list);
            list.getBoundingClientRect();
            list.remove();
            return performance.now() - begun;
        }),
    );
    return median(times);
}

/** Returns the factor by which this machine is faster than a phone at the moment. `page` is an empty page. */
export const measureSlowdown = async (page: Page): Promise<number> => Math.max(1, PHONE_MS / (await timeWork(page)));
