import type {Locator, Page} from 'playwright-core';

/** From one point of the screen to another. */
type Way = [fromX: number, fromY: number, toX: number, toY: number];

const STEPS = 8;

/** Fingers on a page's screen. Each goes on a straight way of its own, all at the same time. */
export async function fingersOn(page: Page) {
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ways: Way[], share = 0) => {
        const points = ways.map(([x, y, toX, toY], id) => ({id, x: x + (toX - x) * share, y: y + (toY - y) * share}));
        return devtools.send('Input.dispatchTouchEvent', {type, touchPoints: points});
    };
    return async (...ways: Way[]): Promise<void> => {
        await touch('touchStart', ways);
        for (let step = 1; step <= STEPS; step += 1) {
            await touch('touchMove', ways, step / STEPS);
        }
        await touch('touchEnd', []);
    };
}

/** A finger that comes down on something. Gives the way to lift it. */
export async function pressOn(target: Locator): Promise<() => Promise<unknown>> {
    // Waits until nothing covers it: screens that have just opened or closed block touches for a moment.
    await target.tap({trial: true});
    const {x = 0, y = 0, width = 0, height = 0} = (await target.boundingBox()) ?? {};
    const devtools = await target.page().context().newCDPSession(target.page());
    const touchPoints = [{x: x + width / 2, y: y + height / 2}];
    await devtools.send('Input.dispatchTouchEvent', {type: 'touchStart', touchPoints});
    return () => devtools.send('Input.dispatchTouchEvent', {type: 'touchEnd', touchPoints: []});
}
