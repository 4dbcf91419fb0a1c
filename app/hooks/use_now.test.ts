/*
 * Runs `useNow` on a faked clock and compares the time it returns with exact instants, for the
 * three things that decide it: the timer, the return to the app and the server's offset.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {Client4} from '@/client/client4';
import {runHook} from '../../test/support/run_hook';
import {openApp} from '../../test/support/test_app';
import {useNow} from './use_now';

afterEach(() => {
    // The offset is static, so it would shift the clock of later tests.
    Client4.clockOffsetMs = 0;
    vi.useRealTimers();
});

it('notices each full minute at once', async () => {
    const app = await openApp('http://127.0.0.1:1');
    vi.useFakeTimers({now: new Date('2026-12-25T23:59:50Z')});
    const getNow = runHook(app, () => useNow(60));
    // The first wait is 60,000 - 50,000 = 10,000 ms; the other 50 leave time to render.
    await vi.advanceTimersByTimeAsync(10_050);
    expect(getNow()).toBe(Date.parse('2026-12-26T00:00:00Z'));
    await vi.advanceTimersByTimeAsync(60_000);
    expect(getNow()).toBe(Date.parse('2026-12-26T00:01:00Z'));
});

it('notices a new day when the user returns to a phone that has slept', async () => {
    const app = await openApp('http://127.0.0.1:1');
    const page = new EventTarget();
    vi.stubGlobal('document', page);
    vi.stubGlobal('window', page);
    vi.useFakeTimers({now: new Date('2026-12-25T20:00:00Z')});
    const getNow = runHook(app, () => useNow(60));
    await vi.advanceTimersByTimeAsync(50);
    const morning = Date.parse('2026-12-26T06:00:10Z');
    // Moves the clock without running the timer that is set for 20:01, as sleep does.
    vi.setSystemTime(morning);
    page.dispatchEvent(new Event('visibilitychange'));
    await vi.advanceTimersByTimeAsync(50);
    expect(getNow()).toBe(morning);
});

it("follows the server's clock, though that of the device is fast", async () => {
    const app = await openApp('http://127.0.0.1:1');
    // 300,000 ms are five minutes, so 00:05 on the device is midnight on the server.
    Client4.clockOffsetMs = 300_000;
    vi.useFakeTimers({now: new Date('2026-12-26T00:05:00Z')});
    expect(runHook(app, () => useNow())()).toBe(Date.parse('2026-12-26T00:00:00Z'));
});
