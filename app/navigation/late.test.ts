/*
 * Checks that `late` can load after a `prepare` that has used up its retries, with fake timers to
 * skip the pauses.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {late} from './late';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('gets over lost requests, and over a failure when it is asked again', async () => {
    const lost = new Error('Lost.');
    const load = vi.fn().mockResolvedValue('there');
    // A `prepare` makes three requests at most. The first one uses up three failures, and the
    // second meets the fourth before it succeeds.
    for (let request = 0; request < 4; request += 1) {
        load.mockRejectedValueOnce(lost);
    }
    const screen = late<string>(load);
    const first = expect(screen.prepare()).rejects.toBe(lost);
    await vi.runAllTimersAsync();
    await first;
    const second = screen.prepare();
    await vi.runAllTimersAsync();
    await second;
    expect(screen.read()).toBe('there');
});
