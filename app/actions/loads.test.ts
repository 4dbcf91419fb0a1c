/*
 * Drives the load thunks through a real app store with a faked clock, so that waits of many
 * seconds pass at once. Every test builds a load from a list of errors, dispatches it, moves the
 * time on and then compares the number of requests with the state in the entries. The load never
 * asks a server: its outcome is the next error in the list, or success once the list is empty.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import {openApp, type TestApp} from '../../test/support/test_app';
import {doFirstConnect, doMissedEvents} from './live/connection';
import {getLoads, keepLoaded, type Load, startLoad} from './loads';

const NO_NETWORK = new ServerRequestError('', {url: '/', details: new TypeError('No network.')});
const REFUSED = new ServerRequestError('', {url: '/', status_code: 403});

let app: TestApp;
beforeEach(async () => {
    app = await openApp('http://127.0.0.1:1');
    // The clock is faked only once the app is open, so opening it runs on real time.
    vi.useFakeTimers();
});
afterEach(() => {
    vi.useRealTimers();
});

/** A load that fails with these errors, one after the other, and then succeeds. */
function failWith(...errors: unknown[]) {
    const run = vi.fn(async () => {
        const error = errors.shift();
        return error ? {error} : {data: true};
    });
    const load: Load = {key: 'content', run};
    // Undefined while there is no entry for the key, for example after the last screen has closed.
    const getStatus = () => app.dispatch(getLoads()).entries.get(load.key)?.state.status;
    return {load, run, getStatus};
}

it.each([
    ['repeats a load until it succeeds', [NO_NETWORK, NO_NETWORK], 3, 'ready'],
    ['does not repeat a load that the server refuses', [REFUSED], 1, 'failed'],
])('%s', async (_, errors, calls, status) => {
    const {load, run, getStatus} = failWith(...errors);
    const stop = app.dispatch(keepLoaded(load));
    expect(getStatus()).toBe('loading');
    // Long enough for the request to settle, too short for the first retry.
    await vi.advanceTimersByTimeAsync(100);
    expect(getStatus()).toBe('failed');
    await vi.advanceTimersByTimeAsync(30_000);
    expect([run.mock.calls.length, getStatus()]).toEqual([calls, status]);
    stop();
});

it.each([
    ['a first connection', () => doFirstConnect(Date.now())],
    ['a reconnect', doMissedEvents],
])('repeats failed loads at once after %s, also refused ones', async (_, onConnect) => {
    const {load, run, getStatus} = failWith(REFUSED);
    app.dispatch(keepLoaded(load));
    await vi.advanceTimersByTimeAsync(100);
    app.dispatch(onConnect());
    await vi.advanceTimersByTimeAsync(100);
    expect([run.mock.calls.length, getStatus()]).toEqual([2, 'ready']);
    // The load is ready by now, so another connect must leave it alone.
    app.dispatch(onConnect());
    expect(run).toHaveBeenCalledTimes(2);
});

it('waits longer after each failure, until the connection is back', async () => {
    const {load, run} = failWith(...Array.from({length: 9}, () => NO_NETWORK));
    app.dispatch(keepLoaded(load));
    const counts: number[] = [];
    for (const seconds of [4, 6, 12, 24, 30]) {
        await vi.advanceTimersByTimeAsync(seconds * 1000);
        counts.push(run.mock.calls.length);
    }
    // The runs come within 4, 10, 22, 46 and 76 seconds of the start.
    expect(counts).toEqual([2, 3, 4, 5, 6]);
    app.dispatch(doMissedEvents());
    await vi.advanceTimersByTimeAsync(4000);
    // Run 7 follows the reconnect at once. It fails too, but the count of failures began again at
    // 0, so run 8 comes within 4 seconds. The retry still waiting from run 6 finds another entry
    // and does nothing.
    expect(run).toHaveBeenCalledTimes(8);
});

it('repeats a load until the last screen that needs it has closed', async () => {
    const {load, run} = failWith(NO_NETWORK, NO_NETWORK, NO_NETWORK);
    // Both screens pass the same object. Each needs its own copy in the set, or closing the first
    // would end the load for both.
    const [closeFirst, closeLast] = [load, load].map(needed => app.dispatch(keepLoaded(needed)));
    closeFirst?.();
    await vi.advanceTimersByTimeAsync(4000);
    expect(run).toHaveBeenCalledTimes(2);
    closeLast?.();
    await vi.advanceTimersByTimeAsync(30_000);
    expect(run).toHaveBeenCalledTimes(2);
});

it('sends one request for an action that opens a screen and for the screen', async () => {
    const {load, run, getStatus} = failWith();
    app.dispatch(startLoad(load));
    app.dispatch(keepLoaded(load));
    await vi.advanceTimersByTimeAsync(100);
    expect(run).toHaveBeenCalledTimes(1);
    app.dispatch(startLoad(load));
    // An explicit start runs a ready load again, and the content stays ready meanwhile.
    expect([run.mock.calls.length, getStatus()]).toEqual([2, 'ready']);
});
