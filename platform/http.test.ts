/*
 * Runs requests and downloads against a real local HTTP server whose routes answer late, partly or
 * not at all. The server starts before the tests, and `origin` then holds its address. Cancelling
 * and a failed early request use their own `fetch` instead, so that the moment and kind of the
 * failure are fixed. The last test needs no server and checks how configuration texts become time
 * limits.
 */
import {createServer, type ServerResponse} from 'node:http';
import type {AddressInfo} from 'node:net';
import {afterAll, beforeAll, expect, test} from 'vitest';
import {download, type Fetch, request, requestEarly, requestLimits} from './http';

/** Long enough that a busy machine keeps the parts of an answer apart. */
const TIMEOUT_MS = 750;

const routes: Record<string, (response: ServerResponse) => void> = {
    '/no-answer': () => {},
    '/stalled': response => response.write('{'),
    '/aborted': response => response.write('{', () => response.destroy()),
    '/slow': response => {
        // The parts come after 250, 500 and 750 ms and the end after 1000 ms. That is longer in
        // total than the timeout of 750 ms, but no single gap is.
        for (const part of [1, 2, 3]) {
            setTimeout(() => response.write('…'), (part * TIMEOUT_MS) / 3);
        }
        setTimeout(() => response.end(), (4 * TIMEOUT_MS) / 3);
    },
    '/not-found': response => response.writeHead(404).end('<h1>Not found</h1>'),
    '/counter': response => response.end(String(++requestCount)),
};

/**
 * Shared by the tests in this file. The one that expects "1" and "2" must be the first to reach
 * the counter.
 */
let requestCount = 0;

/**
 * The query is cut off before the lookup. A path without a route gets no answer, like
 * `/no-answer`.
 */
const server = createServer(({url = ''}, response) => routes[decodeURI(url).split('?', 1)[0] ?? '']?.(response));
let origin = '';

beforeAll(async () => {
    // Port 0 lets the system choose a free one, which is known only once the server listens.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => server.closeAllConnections());

test.each(['/no-answer', '/stalled', '/aborted'])('a request to %s fails', async route => {
    await expect(request(origin + route, {timeout: TIMEOUT_MS})).rejects.toThrow();
});

test('the timeout starts again with each part of an answer', async () => {
    expect(await request(`${origin}/slow`, {timeout: TIMEOUT_MS})).toMatchObject({ok: true, text: '………'});
});

test('a download returns the complete file, or fails', async () => {
    const received: number[] = [];
    const onReceived = (bytes: number) => received.push(bytes);
    // Each "…" takes three bytes in UTF-8, so three parts make 9.
    expect((await download(`${origin}/slow`, {timeout: TIMEOUT_MS, onReceived})).content.size).toBe(9);
    expect(received.at(-1)).toBe(9);
    await expect(download(`${origin}/not-found`, {})).rejects.toThrow('404');
    await expect(download(`${origin}/aborted`, {})).rejects.toThrow();
    await expect(download(`${origin}/no-answer`, {signal: AbortSignal.timeout(50)})).rejects.toThrow();
});

test('a download that is cancelled or stalls halfway fails for that reason', async () => {
    /** Fails with a network error when it is aborted after the first byte, as in Chromium. */
    const fetch: Fetch = async (_, {signal}) => {
        const start = (body: ReadableStreamDefaultController) => {
            body.enqueue(new Uint8Array(1));
            // `exchange` must replace this error with the reason of the abort, which the
            // expectations below check by name.
            signal?.addEventListener('abort', () => body.error(new TypeError('Failed to fetch')));
        };
        return new Response(new ReadableStream({start}));
    };
    const cancel = new AbortController();
    const cancelled = download(origin, {fetch, signal: cancel.signal, onReceived: () => cancel.abort()});
    await expect(cancelled).rejects.toMatchObject({name: 'AbortError'});
    await expect(download(origin, {fetch, timeout: 50})).rejects.toMatchObject({name: 'TimeoutError'});
});

test('one request gets the answer of an early request', async () => {
    requestEarly(`${origin}/counter`, {});
    // The first request takes the early answer "1" and removes it, so the second one reaches the
    // server and gets "2".
    const texts = [await request(`${origin}/counter?time=1`), await request(`${origin}/counter?time=2`)];
    expect(texts.map(({text}) => text)).toEqual(['1', '2']);
});

test('a request is sent again if the early request has failed', async () => {
    requestEarly(`${origin}/counter`, {fetch: () => Promise.reject(new TypeError('Offline.'))});
    // Lets the rejection remove the early answer first. Otherwise `request` would return the
    // rejected promise.
    await new Promise(setImmediate);
    expect((await request(`${origin}/counter`)).ok).toBe(true);
});

test.each([
    [{}, {timeoutMs: 10_000, maxOfflineMs: 0}],
    [
        {timeout: '0', useVPN: 'false', timeoutVPN: '5'},
        {timeoutMs: 10_000, maxOfflineMs: 0},
    ],
    [
        {timeout: 'soon', useVPN: 'true'},
        {timeoutMs: 10_000, maxOfflineMs: 30_000},
    ],
    [
        {timeout: '2500', useVPN: 'true', timeoutVPN: '5'},
        {timeoutMs: 2500, maxOfflineMs: 5000},
    ],
])('with the managed configuration %j, the limits are %j', (config, limits) => {
    // "0" and "soon" fall back to the default. `timeoutVPN` is in seconds, so "5" gives 5000 ms,
    // but only if `useVPN` is "true".
    expect(requestLimits(config)).toEqual(limits);
});
