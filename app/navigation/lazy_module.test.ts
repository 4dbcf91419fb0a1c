/*
 * Checks that `lazyModule` can load after a `preload` that has used up its retries, with fake
 * timers to skip the pauses.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {isMissingModule, lazyModule} from './lazy_module';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('retries lost requests, and loads again after a failure', async () => {
    const lost = new Error('Lost.');
    const load = vi.fn().mockResolvedValue('module');
    // One request and ten retries fail in the first `preload`. The twelfth failure is left for the
    // second, which then succeeds.
    for (let request = 0; request < 12; request += 1) {
        load.mockRejectedValueOnce(lost);
    }
    const screen = lazyModule<string>(load);
    const first = expect(screen.preload()).rejects.toBe(lost);
    // Covers the ten pauses of 1000 ms between eleven requests.
    await vi.advanceTimersByTimeAsync(10_000);
    await first;
    expect(isMissingModule(lost)).toBe(true);
    const second = screen.preload();
    await vi.advanceTimersByTimeAsync(10_000);
    await second;
    expect(screen.get()).toBe('module');
});
