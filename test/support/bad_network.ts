import {setTimeout as sleep} from 'node:timers/promises';
import type {TestApp} from './test_app';

const MAX_DELAY_MS = 20;

/**
 * Simulates a bad network for an app: delays one in eight requests and answers, and loses a few. The returned
 * function stops the losses; the delays remain.
 */
export function simulateBadNetwork({client: {environment}}: TestApp, random: () => number): () => void {
    let isLossy = true;
    const {fetch = globalThis.fetch} = environment;
    const delay = (chance: number) => (chance < 1 / 8 ? sleep(chance * 8 * MAX_DELAY_MS) : undefined);
    environment.fetch = async (url, options) => {
        const [before, after, loss] = [random(), random(), random()];
        await delay(before);
        if (isLossy && loss < 0.05) {
            throw new TypeError('The request got lost.');
        }
        const response = await fetch(url, options);
        await delay(after);
        if (isLossy && loss > 0.97) {
            throw new TypeError('The answer got lost.');
        }
        return response;
    };
    return () => {
        isLossy = false;
    };
}
