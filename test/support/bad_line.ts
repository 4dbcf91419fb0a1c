import {setTimeout as sleep} from 'node:timers/promises';
import type {TestApp} from './test_app';

/** Milliseconds that a request or an answer can be held up. */
const LONGEST_DELAY = 20;

/**
 * Makes an app's calls slow, one in eight on either way, and lets a few requests and answers get lost. The result lets
 * no more of them get lost; slow the line remains.
 */
export function spoilLine({client: {surroundings}}: TestApp, random: () => number): () => void {
    let isLossy = true;
    const {fetch = globalThis.fetch} = surroundings;
    const delay = (chance: number) => (chance < 1 / 8 ? sleep(chance * 8 * LONGEST_DELAY) : undefined);
    surroundings.fetch = async (url, options) => {
        const [before, after, fate] = [random(), random(), random()];
        await delay(before);
        if (isLossy && fate < 0.05) {
            throw new TypeError('The request got lost.');
        }
        const response = await fetch(url, options);
        await delay(after);
        if (isLossy && fate > 0.97) {
            throw new TypeError('The answer got lost.');
        }
        return response;
    };
    return () => {
        isLossy = false;
    };
}
