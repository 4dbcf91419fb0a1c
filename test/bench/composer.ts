import type {Locator, Page} from 'playwright-core';
import type {Bench} from './bench';
import {median} from './main_thread';

const KEYS = [...'abcdefghijklmnopqrstuvwx'];

const box = (page: Page) => page.getByTestId('channel.post_draft.post.input');

/** Milliseconds from an event until the page is laid out with what came of it; the next frame shows it. */
const watch = (page: Page, event: string, until: string) =>
    page.evaluateHandle(
        ([name, text]) => ({
            shown: new Promise<number>(resolve =>
                addEventListener(
                    name,
                    () => {
                        const began = performance.now();
                        const timer = setInterval(() => {
                            if (!text || document.querySelector('[data-scroller]')?.textContent?.includes(text)) {
                                clearInterval(timer);
                                document.body.getBoundingClientRect();
                                resolve(performance.now() - began);
                            }
                        });
                    },
                    {capture: true, once: true},
                ),
            ),
        }),
        [event, until] as const,
    );

const read = (watched: Awaited<ReturnType<typeof watch>>) => watched.evaluate(({shown}) => shown);

/** From a key to its letter, while somebody writes into a field. */
export async function write(page: Page, field: Locator, keys = KEYS): Promise<number> {
    await field.focus();
    const times: number[] = [];
    for (const key of keys) {
        const watched = await watch(page, 'keydown', '');
        await page.keyboard.press(key);
        times.push(await read(watched));
    }
    return median(times);
}

async function writeMessage({ada}: Bench, before: string): Promise<number> {
    const {page, mainThread} = await ada();
    await box(page).fill(before);
    await mainThread.settle();
    const time = await write(page, box(page));
    await box(page).fill('');
    return time;
}

export const letter = (bench: Bench) => writeMessage(bench, '');

export const letterInLongText = (bench: Bench) => writeMessage(bench, 'All of it is text. '.repeat(200));

export async function send({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const times: number[] = [];
    for (const key of KEYS.slice(0, 9)) {
        const message = `Sent as ${key}.`;
        await box(page).fill(message);
        await mainThread.settle();
        const watched = await watch(page, 'click', message);
        await page.getByRole('button', {name: 'Send'}).click();
        times.push(await read(watched));
    }
    return median(times);
}
