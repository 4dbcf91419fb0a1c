/*
 * Checks both modes of `debounce` on a fake clock, so that the times are exact.
 */
import {afterEach, beforeEach, expect, test, vi} from 'vitest';
import {debounce} from './debounce';

beforeEach(() => {
    vi.useFakeTimers();
});
afterEach(() => {
    vi.useRealTimers();
});

// With a wait of 20, the calls at 0, 5 and 10 form one burst that ends at 30. The call at 50
// therefore starts a new one.
test.each([
    ['runs the last call of a burst, after a pause', false, [0, 5, 10, 50], ['3 at 30', '4 at 70']],
    ['runs the first call of a burst at once', true, [0, 5, 10, 50], ['1 at 0', '4 at 50']],
])('%s', (_rule, immediate, times, expected) => {
    const start = Date.now();
    const ran: string[] = [];
    const afterCall = vi.fn();
    const call = debounce((name: number) => ran.push(`${name} at ${Date.now() - start}`), 20, immediate, afterCall);
    for (const [index, time] of times.entries()) {
        // The times count from the start, so the clock moves only by what is still missing.
        vi.advanceTimersByTime(start + time - Date.now());
        call(index + 1);
    }
    vi.runAllTimers();
    expect(ran).toEqual(expected);
    expect(afterCall).toHaveBeenCalledTimes(expected.length);
});
