import type {Page} from 'playwright-core';
import type {Bench, Device} from './bench';
import {median} from './main_thread';

async function openDrawer(page: Page): Promise<void> {
    await page.getByRole('button', {name: 'Channels and teams'}).click();
    await page.locator('.nav-menu[data-open]').waitFor();
}

/** Measures the milliseconds from a tap on a channel until the frame with its stored messages. */
async function timeSwitches({page, mainThread}: Device, prepare?: typeof openDrawer): Promise<number> {
    const times: number[] = [];
    for (let run = 0; run < 12; run++) {
        await prepare?.(page);
        const channel = page.getByRole('navigation').getByText(`Channel ${10 + (run % 2)}`, {exact: true});
        await mainThread.settle();
        const time = await channel.evaluate(async (element: HTMLElement) => {
            const list = document.querySelector('[data-screen=Channel]');
            const before = list?.querySelector('[data-item]');
            const begun = performance.now();
            element.click();
            do {
                await new Promise(requestAnimationFrame);
                // Comes right after the frame, before the timers of what the app does later.
                await new Promise(resolve => {
                    const {port1, port2} = new MessageChannel();
                    port1.onmessage = resolve;
                    port2.postMessage('');
                });
            } while ([before, null].includes(list?.querySelector('[data-item]')));
            return performance.now() - begun;
        });
        times.push(time);
        await mainThread.settle();
    }
    // The first visits load posts that are not stored yet.
    return median(times.slice(2));
}

/** Measures the milliseconds from a tap on a channel in the drawer to its stored messages. */
export const switchChannel = async ({ada}: Bench) => timeSwitches(await ada(), openDrawer);

/** Measures the same on a tablet, where the sidebar is beside the channel. */
export async function switchBeside({ada}: Bench): Promise<number> {
    const device = await ada();
    await device.page.setViewportSize({width: 834, height: 1112});
    const time = await timeSwitches(device);
    await device.page.setViewportSize({width: 390, height: 844});
    return time;
}
