import type {Locator, Page} from 'playwright-core';
import type {Bench} from './bench';
import {median} from './main_thread';

const KEYS = [...'abcdefghijklmnopqrstuvwx'];

const messageField = (page: Page) => page.getByTestId('channel.post_draft.post.input');

/** Measures the milliseconds from a key to its letter in the focused text field: until the page has its new layout. */
async function measureKey(page: Page, key: string): Promise<number> {
    const timer = await page.evaluateHandle(() => ({
        shown: new Promise<number>(resolve =>
            addEventListener(
                'keydown',
                () => {
                    const begun = performance.now();
                    setTimeout(() => {
                        document.body.getBoundingClientRect();
                        resolve(performance.now() - begun);
                    });
                },
                {capture: true, once: true},
            ),
        ),
    }));
    await page.keyboard.press(key);
    return timer.evaluate(({shown}) => shown);
}

/** Types into a field, and returns the median of the milliseconds from a key to its letter. */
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

/** Measures typing a message, as a multiple of typing on an empty page. */
export const letter = (bench: Bench) => measureMessage(bench, '');

/** Measures the same after 3,800 characters. */
export const letterInLongText = (bench: Bench) => measureMessage(bench, 'All of it is text. '.repeat(200));

/** Presses "Send", and returns the milliseconds until the list shows the message. */
const measureSending = (button: Locator, message: string): Promise<number> =>
    button.evaluate(async (element: HTMLElement, text) => {
        const begun = performance.now();
        element.click();
        while (!document.querySelector('[data-screen=Channel] [data-scroller]')?.textContent?.includes(text)) {
            if (performance.now() - begun > 10_000) {
                throw new Error('The list does not show the message.');
            }
            await new Promise(resolve => setTimeout(resolve));
        }
        document.body.getBoundingClientRect();
        return performance.now() - begun;
    }, message);

/** Measures the milliseconds from "Send" to the message in the list. */
export async function send({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const times: number[] = [];
    for (const key of KEYS.slice(0, 9)) {
        const message = `Sent as ${key}.`;
        await messageField(page).fill(message);
        await mainThread.settle();
        times.push(await measureSending(page.getByRole('button', {name: 'Send'}), message));
    }
    return median(times);
}
