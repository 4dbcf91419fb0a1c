import type {Page} from 'playwright-core';
import type {Bench} from './bench';
import {median} from './main_thread';

async function openDrawer(page: Page): Promise<void> {
    await page.getByRole('button', {name: 'Channels and teams'}).click();
    await page.locator('.nav-menu[data-open]').waitFor();
}

/** Milliseconds from a tap on a channel in the drawer to the frame in which its stored messages stand there. */
export async function switchChannel({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const times: number[] = [];
    for (let run = 0; run < 12; run++) {
        await openDrawer(page);
        const channel = page.getByRole('navigation').getByText(`Channel ${10 + (run % 2)}`, {exact: true});
        await mainThread.settle();
        const time = await channel.evaluate(async (element: HTMLElement) => {
            const list = document.querySelector('[data-screen=Channel]');
            const before = list?.querySelector('[data-item]');
            const begun = performance.now();
            element.click();
            do {
                await new Promise(requestAnimationFrame);
                await new Promise(resolve => setTimeout(resolve));
            } while ([before, null].includes(list?.querySelector('[data-item]')));
            return performance.now() - begun;
        });
        times.push(time);
        await mainThread.settle();
    }
    // The first visits fetch what the device has not stored yet.
    return median(times.slice(2));
}
