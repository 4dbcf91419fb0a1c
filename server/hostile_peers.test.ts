import {createServer as createHttpServer} from 'node:http';
import {type AddressInfo, connect, createServer, type Server} from 'node:net';
import {text} from 'node:stream/consumers';
import {afterAll, beforeAll, expect, test, vi} from 'vitest';
import {WebSocket} from 'ws';
import {serveBuild} from './app_source';
import {createChatService} from './chat/server';
import {type Host, startHost} from './host';

const closing: Array<() => unknown> = [];
afterAll(() => Promise.all(closing.map(close => close())));

async function listen(server: Server): Promise<string> {
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    closing.push(() => server.close());
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** The requests that reached the proxied chat server. */
const received: string[] = [];
const hosts: Record<string, Host> = {};

beforeAll(async () => {
    const other = createHttpServer((request, response) => {
        received.push(`${request.method} ${request.url}`);
        request.resume().on('end', () => response.end('{}'));
    });
    other.on('upgrade', (request, socket) => {
        received.push(`upgrade ${request.url}`);
        socket.destroy();
    });
    const app = serveBuild('dist/assets');
    const start = (server: Parameters<typeof startHost>[0]['server']) =>
        startHost({server, hostname: '127.0.0.1', app});
    hosts.bundled = await start(await createChatService({siteUrl: 'http://chat.example'}));
    hosts.proxied = await start(`${await listen(other)}/chat`);
    closing.push(hosts.bundled.close, hosts.proxied.close);
});

/** Sends raw bytes, and returns everything that the server answers. */
async function sendRaw(url: string, bytes: string): Promise<string> {
    const {hostname, port} = new URL(url);
    const socket = connect(Number(port), hostname).on('error', () => undefined);
    socket.write(bytes.replace('HOST', `${hostname}:${port}`));
    socket.setTimeout(300, () => socket.destroy());
    return text(socket).catch(() => '');
}

const lines = (...parts: string[]) => parts.join('\r\n');
const SMUGGLED = 'DELETE /api/v4/teams/1 HTTP/1.1\r\nHost: x\r\n\r\n';
const chunked = (method: string) =>
    lines(
        `${method} /api/v4/system/ping HTTP/1.1`,
        'Host: HOST',
        'Transfer-Encoding: chunked',
        'Connection: close',
        '',
        SMUGGLED.length.toString(16),
        SMUGGLED,
        '0\r\n\r\n',
    );
const upgrade = (path: string, ...headers: string[]) =>
    lines(
        `GET ${path} HTTP/1.1`,
        'Host: HOST',
        'Connection: Upgrade',
        'Upgrade: websocket',
        'Sec-WebSocket-Version: 13',
        'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==',
        ...headers,
        '\r\n',
    );
const get = (path: string) => lines(`GET ${path} HTTP/1.1`, 'Host: HOST', 'Connection: close', '\r\n');

const PING = '/chat/api/v4/system/ping';

test.each([
    ['a chunked GET', chunked('GET'), [`GET ${PING}`]],
    ['a chunked HEAD', chunked('HEAD'), [`HEAD ${PING}`]],
    ['a chunked DELETE', chunked('DELETE'), [`DELETE ${PING}`]],
    ['a chunked OPTIONS', chunked('OPTIONS'), [`OPTIONS ${PING}`]],
    ['a path with ".."', get('/api/../../x'), []],
    ['a path with an encoded ".."', get('/api/%2e%2e/%2e%2e/x'), []],
    ['an upgrade with a trailer', upgrade('/api/v4/websocket', 'Trailer: x'), ['upgrade /chat/api/v4/websocket']],
    ['an upgrade of a path with ".."', upgrade('/api/../../x'), []],
    ['an upgrade from another site', upgrade('/api/v4/websocket', 'Origin: https://evil.example'), []],
    [
        'an upgrade to another protocol',
        upgrade('/api/v4/websocket').replace('Upgrade: websocket', 'Upgrade: x'),
        undefined,
    ],
    ['an upgrade with invalid subprotocols', upgrade('/api/v4/websocket', 'Sec-WebSocket-Protocol: a b, a b'), []],
    ['an upgrade of a path of the app', upgrade('/'), []],
    [
        'an incomplete request',
        'POST /api/v4/users/login HTTP/1.1\r\nHost: HOST\r\nContent-Length: 99\r\n\r\n{',
        undefined,
    ],
    ['bytes that are not HTTP', '\0\r\n\r\n', []],
    ['an invalid path', get('//['), []],
    ['an invalid Host header', 'GET /api/v4/system/ping HTTP/1.1\r\nHost: a b\r\nConnection: close\r\n\r\n', []],
])('survives %s, and logs no error', async (_, bytes, expected) => {
    const report = vi.spyOn(console, 'error').mockClear();
    received.length = 0;
    for (const {url} of Object.values(hosts)) {
        await sendRaw(url, bytes);
        expect((await fetch(`${url}/manifest.webmanifest`)).status).toBe(200);
    }
    expect(received).toEqual(expected ?? received);
    expect(report).not.toHaveBeenCalled();
});

test('answers a websocket frame with a field of the wrong type with an error', async () => {
    const url = hosts.bundled?.url ?? '';
    const socket = new WebSocket(`${url.replace('http', 'ws')}/api/v4/websocket`);
    await new Promise(resolve => socket.once('open', resolve));
    socket.send('{"action": "authentication_challenge", "seq": 1, "data": {"token": {"toString": 1}}}');
    const [answer] = await new Promise<unknown[]>(resolve => socket.once('message', (...data) => resolve(data)));
    expect(JSON.parse(String(answer))).toMatchObject({status: 'FAIL', error: {status_code: 500}});
});

test('survives connections that are reset', async () => {
    for (const {url} of Object.values(hosts)) {
        for (const path of ['/', '/api/v4/websocket', '/plugins/x']) {
            const {hostname, port} = new URL(url);
            const socket = connect(Number(port), hostname);
            await new Promise<void>(resolve => socket.write(upgrade(path).replace('HOST', 'x'), () => resolve()));
            socket.resetAndDestroy();
        }
        expect((await fetch(`${url}/manifest.webmanifest`)).status).toBe(200);
    }
});

test.each([
    ['a status below 100', 'HTTP/1.1 099 Odd\r\nContent-Length: 0\r\n\r\n'],
    ['status 999', 'HTTP/1.1 999 Odd\r\nContent-Length: 0\r\n\r\n'],
    ['a control character in the reason', 'HTTP/1.1 200 O\x07K\r\nContent-Length: 0\r\n\r\n'],
    [
        'a control character in the redirect',
        'HTTP/1.1 302 Found\r\nLocation: http://[\x07\r\nContent-Length: 0\r\n\r\n',
    ],
    ['a control character in a header', 'HTTP/1.1 200 OK\r\nX-Odd: \x07\r\nContent-Length: 0\r\n\r\n'],
    [
        'an unrequested switch of protocols',
        'HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: x\r\n\r\n',
    ],
    ['a broken chunk', 'HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nab'],
    ['bytes that are not HTTP', '\0'],
])('survives a chat server that answers with %s', async (_, answer) => {
    const server = await listen(createServer(socket => socket.on('error', () => undefined).end(answer, 'latin1')));
    const host = await startHost({server, hostname: '127.0.0.1', app: serveBuild('dist/assets')});
    closing.push(host.close);
    await sendRaw(host.url, get('/api/v4/system/ping'));
    await sendRaw(host.url, upgrade('/api/v4/websocket'));
    expect((await fetch(`${host.url}/manifest.webmanifest`)).status).toBe(200);
});
