import type {Locator, Page} from 'playwright-core';
import type {Bench} from './bench';
import {median} from './main_thread';

const KEYS = [...'abcdefghijklmnopqrstuvwx'];

const messageField = (page: Page) => page.getByTestId('channel.post_draft.post.input');

/** Starts to measure the milliseconds from the next event until the page has its new layout, which the next frame shows. */
const startTimer = (page: Page, event: string, until: string) =>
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

const readTimer = (timer: Awaited<ReturnType<typeof startTimer>>) => timer.evaluate(({shown}) => shown);

/** Measures the milliseconds from a key to its letter in the focused text field. */
async function measureKey(page: Page, key: string): Promise<number> {
    const timer = await startTimer(page, 'keydown', '');
    await page.keyboard.press(key);
    return readTimer(timer);
}

export async function measureTyping(page: Page, field: Locator, keys = KEYS): Promise<number> {
    await field.focus();
    const times: number[] = [];
    for (const key of keys) {
        times.push(await measureKey(page, key));
    }
    return median(times);
}

/** Measures typing a message, as a multiple of the time that the text field of an empty page takes. */
async function measureMessage({ada, open}: Bench, before: string): Promise<number> {
    const {page, mainThread} = await ada();
    const {page: emptyPage} = await open();
    await emptyPage.setContent('<textarea autofocus></textarea>');
    await emptyPage.locator('textarea').fill(before);
    await messageField(page).fill(before);
    await mainThread.settle();
    await messageField(page).focus();
    const ratios: number[] = [];
    for (const key of KEYS) {
        ratios.push((await measureKey(page, key)) / (await measureKey(emptyPage, key)));
    }
    await messageField(page).fill('');
    await emptyPage.context().close();
    return median(ratios);
}

export const letter = (bench: Bench) => measureMessage(bench, '');

export const letterInLongText = (bench: Bench) => measureMessage(bench, 'All of it is text. '.repeat(200));

export async function send({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const times: number[] = [];
    for (const key of KEYS.slice(0, 9)) {
        const message = `Sent as ${key}.`;
        await messageField(page).fill(message);
        await mainThread.settle();
        const timer = await startTimer(page, 'click', message);
        await page.getByRole('button', {name: 'Send'}).click();
        times.push(await readTimer(timer));
    }
    return median(times);
}
