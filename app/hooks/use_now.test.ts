import {afterEach, expect, it, vi} from 'vitest';
import {runHook} from '../../test/support/run_hook';
import {openApp} from '../../test/support/test_app';
import {useNow} from './use_now';

afterEach(() => vi.useRealTimers());

it('notices each full minute at once', async () => {
    const app = await openApp('http://127.0.0.1:1');
    vi.useFakeTimers({now: new Date('2026-12-25T23:59:50Z')});
    const getNow = runHook(app, () => useNow(60));
    await vi.advanceTimersByTimeAsync(10_050);
    expect(getNow()).toBe(Date.parse('2026-12-26T00:00:00Z'));
    await vi.advanceTimersByTimeAsync(60_000);
    expect(getNow()).toBe(Date.parse('2026-12-26T00:01:00Z'));
});
