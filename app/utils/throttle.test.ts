/*
 * Checks the run times of `throttle` on a simulated clock, so that no real time passes.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {throttle} from './throttle';

beforeEach(() => {
    vi.useFakeTimers();
});
afterEach(() => {
    vi.useRealTimers();
});

// The calls at 10 and 50 ms share the run at 100.
it('runs at the first call of a burst, and once more after the interval', () => {
    const runs: number[] = [];
    const start = performance.now();
    const run = throttle(name => runs.push(performance.now() - start, name), 100, 7);
    run();
    vi.advanceTimersByTime(10);
    run();
    vi.advanceTimersByTime(40);
    run();
    vi.advanceTimersByTime(1000);
    expect(runs).toEqual([0, 7, 100, 7]);
});
