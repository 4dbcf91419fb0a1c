/*
 * Builds page helpers from a driver's three functions, which open a page, evaluate an expression
 * and perform input actions. Finding an element rests on running a function inside the page, and a
 * click rests on finding: it waits until the element has settled and then presses its middle.
 * Typing names no element, so the keys go wherever the page has its focus.
 */
import {vi} from 'vitest';
import type {Driver} from './drivers';

/** Returns functions that control the driver's page. */
export function pageOf({open, evaluate, perform}: Driver) {
    /** Runs a function in the page. The function can use only its arguments and the page. */
    async function run<A extends unknown[], R>(script: (...args: A) => R, ...args: A): Promise<Awaited<R>> {
        // The function travels as source text, so a variable from around it would be undefined in
        // the page.
        const call = `(${script})(...${JSON.stringify(args)})`;
        // JSON.stringify returns undefined for a script without a result, so the text 'null'
        // stands in and JSON.parse gets valid input.
        return JSON.parse(await evaluate(`(async () => JSON.stringify(await ${call}) ?? 'null')()`));
    }

    /** Waits until an element is visible and doesn't move. Returns its position in the window. */
    const find = (selector: string) =>
        vi.waitFor(
            async () => {
                const position = await run(async css => {
                    const element = document.querySelector(css);
                    const before = element?.getBoundingClientRect();
                    await new Promise(resolve => setTimeout(resolve, 50));
                    const {x = 0, y = 0, width = 0, height = 0} = element?.getBoundingClientRect() ?? {};
                    const middle = {x: x + width / 2, y: y + height / 2};
                    // For a missing element, x is 0 but before?.x is undefined, so the comparison
                    // fails before before.y is read.
                    const isReady =
                        x === before?.x &&
                        y === before.y &&
                        element?.contains(document.elementFromPoint(middle.x, middle.y));
                    return isReady ? {top: y, middle} : null;
                }, selector);
                if (!position) {
                    throw new Error(`${selector} is missing, moving or covered.`);
                }
                return position;
            },
            {timeout: 20_000, interval: 100},
        );

    async function press(x: number, y: number): Promise<void> {
        const actions = [
            {type: 'pointerMove', x: Math.round(x), y: Math.round(y)},
            {type: 'pointerDown', button: 0},
            {type: 'pointerUp', button: 0},
        ];
        await perform([{type: 'pointer', id: 'finger', actions}]);
    }

    return {
        open,
        run,
        find,
        press,
        async click(selector: string) {
            const {middle} = await find(selector);
            await press(middle.x, middle.y);
        },
        async type(text: string) {
            // Spreading splits the text by code points, so an emoji made of two UTF-16 units stays
            // one key.
            const actions = [...text].flatMap(value => [
                {type: 'keyDown', value},
                {type: 'keyUp', value},
            ]);
            await perform([{type: 'key', id: 'keyboard', actions}]);
        },
    };
}
