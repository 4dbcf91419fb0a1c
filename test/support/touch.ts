import type {Locator, Page} from 'playwright-core';

/** The start and the end of a finger's movement, in pixels. */
type Movement = [fromX: number, fromY: number, toX: number, toY: number];

const STEPS = 8;

/**
 * Returns a function that moves several fingers at the same time, each in a straight line. They rest for `pauseMs` after
 * each step.
 */
export async function createTouch(page: Page, pauseMs = 0) {
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', movements: Movement[], progress = 0) => {
        const points = movements.map(([x, y, toX, toY], id) => ({
            id,
            x: x + (toX - x) * progress,
            y: y + (toY - y) * progress,
        }));
        return devtools.send('Input.dispatchTouchEvent', {type, touchPoints: points});
    };
    return async (...ways: Movement[]): Promise<void> => {
        await touch('touchStart', ways);
        for (let step = 1; step <= STEPS; step += 1) {
            await touch('touchMove', ways, step / STEPS);
            await new Promise(resolve => setTimeout(resolve, pauseMs));
        }
        await touch('touchEnd', []);
    };
}

/** Puts a finger on each of the elements. Returns a function that lifts them. */
export async function touchDown(target: Locator, ...others: Locator[]): Promise<() => Promise<unknown>> {
    // Waits until nothing covers it: screens that have just opened or closed block touches for a moment. With a trial of
    // `tap`, the browser would take the touch for the second one of a double tap.
    await target.click({trial: true});
    const boxes = await Promise.all([target, ...others].map(each => each.boundingBox()));
    const touchPoints = boxes.map((box, id) => {
        const {x = 0, y = 0, width = 0, height = 0} = box ?? {};
        return {id, x: x + width / 2, y: y + height / 2};
    });
    const devtools = await target.page().context().newCDPSession(target.page());
    await devtools.send('Input.dispatchTouchEvent', {type: 'touchStart', touchPoints});
    return () => devtools.send('Input.dispatchTouchEvent', {type: 'touchEnd', touchPoints: []});
}
