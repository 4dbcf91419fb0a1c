import {createServer, type ServerResponse} from 'node:http';
import type {AddressInfo} from 'node:net';
import {afterAll, beforeAll, expect, test} from 'vitest';
import {download, request, requestEarly, requestLimits} from './http';

/** Long enough for a busy machine to keep the halves apart. */
const SILENCE = 500;

const routes: Record<string, (response: ServerResponse) => void> = {
    '/silent': () => {},
    '/stalls': response => response.write('{'),
    '/breaks off': response => response.write('{', () => response.destroy()),
    '/slow': response => {
        for (const part of [1, 2, 3]) {
            setTimeout(() => response.write('…'), (part * SILENCE) / 2);
        }
        setTimeout(() => response.end(), 2 * SILENCE);
    },
    '/refuses': response => response.writeHead(404).end('<h1>Not found</h1>'),
    '/counts': response => response.end(String(++asked)),
};

let asked = 0;

const server = createServer(({url = ''}, response) => routes[decodeURI(url).split('?', 1)[0] ?? '']?.(response));
let origin = '';

beforeAll(async () => {
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => server.closeAllConnections());

test.each(['/silent', '/stalls', '/breaks off'])('a server that is %s fails the request', async route => {
    await expect(request(origin + route, {timeout: SILENCE})).rejects.toThrow();
});

test('an answer may take longer than the server may be silent', async () => {
    expect(await request(`${origin}/slow`, {timeout: SILENCE})).toMatchObject({ok: true, text: '………'});
});

test('a file comes whole or not at all', async () => {
    const received: number[] = [];
    const onReceived = (bytes: number) => received.push(bytes);
    expect((await download(`${origin}/slow`, {timeout: SILENCE, onReceived})).size).toBe(9);
    expect(received.at(-1)).toBe(9);
    await expect(download(`${origin}/refuses`, {})).rejects.toThrow('404');
    await expect(download(`${origin}/breaks off`, {})).rejects.toThrow();
    await expect(download(`${origin}/silent`, {signal: AbortSignal.timeout(50)})).rejects.toThrow();
});

test('an answer that was asked for early serves one request', async () => {
    requestEarly(`${origin}/counts`, {});
    const texts = [await request(`${origin}/counts?time=1`), await request(`${origin}/counts?time=2`)];
    expect(texts.map(({text}) => text)).toEqual(['1', '2']);
});

test('an early failure serves none', async () => {
    requestEarly(`${origin}/counts`, {fetch: () => Promise.reject(new TypeError('Offline.'))});
    await new Promise(setImmediate);
    expect((await request(`${origin}/counts`)).ok).toBe(true);
});

test.each([
    [{}, {silence: 10_000, offline: 0}],
    [
        {timeout: '0', useVPN: 'false', timeoutVPN: '5'},
        {silence: 10_000, offline: 0},
    ],
    [
        {timeout: 'soon', useVPN: 'true'},
        {silence: 10_000, offline: 30_000},
    ],
    [
        {timeout: '2500', useVPN: 'true', timeoutVPN: '5'},
        {silence: 2500, offline: 5000},
    ],
])('a device managed with %j has limits %j', (config, limits) => {
    expect(requestLimits(config)).toEqual(limits);
});
