import {createServer as createHttpServer} from 'node:http';
import {type AddressInfo, connect, createServer, type Server} from 'node:net';
import {text} from 'node:stream/consumers';
import {afterAll, beforeAll, expect, test, vi} from 'vitest';
import {WebSocket} from 'ws';
import {builtApp} from './app_source';
import {openChat} from './chat/server';
import {type Host, startHost} from './host';

const closing: Array<() => unknown> = [];
afterAll(() => Promise.all(closing.map(close => close())));

async function listen(server: Server): Promise<string> {
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    closing.push(() => server.close());
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** What reached a chat server elsewhere. */
const seen: string[] = [];
const hosts: Record<string, Host> = {};

beforeAll(async () => {
    const other = createHttpServer((request, response) => {
        seen.push(`${request.method} ${request.url}`);
        request.resume().on('end', () => response.end('{}'));
    });
    other.on('upgrade', (request, socket) => {
        seen.push(`upgrade ${request.url}`);
        socket.destroy();
    });
    const app = builtApp('dist/assets');
    const start = (server: Parameters<typeof startHost>[0]['server']) =>
        startHost({server, hostname: '127.0.0.1', app});
    hosts.bundled = await start(await openChat({siteUrl: 'http://chat.example'}));
    hosts.elsewhere = await start(`${await listen(other)}/chat`);
    closing.push(hosts.bundled.close, hosts.elsewhere.close);
});

/** Writes bytes as they are, and reads until the other side has nothing more to say. */
async function send(url: string, bytes: string): Promise<string> {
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
    ['a path that climbs', get('/api/../../x'), []],
    ['a path that climbs in disguise', get('/api/%2e%2e/%2e%2e/x'), []],
    ['an upgrade with a trailer', upgrade('/api/v4/websocket', 'Trailer: x'), ['upgrade /chat/api/v4/websocket']],
    ['an upgrade of a path that climbs', upgrade('/api/../../x'), []],
    ['an upgrade from another site', upgrade('/api/v4/websocket', 'Origin: https://evil.example'), []],
    ['an upgrade to no websocket', upgrade('/api/v4/websocket').replace('Upgrade: websocket', 'Upgrade: x'), undefined],
    ['an upgrade to odd protocols', upgrade('/api/v4/websocket', 'Sec-WebSocket-Protocol: a b, a b'), []],
    ['an upgrade of the app', upgrade('/'), []],
    ['half a request', 'POST /api/v4/users/login HTTP/1.1\r\nHost: HOST\r\nContent-Length: 99\r\n\r\n{', undefined],
    ['no HTTP at all', '\0\r\n\r\n', []],
    ['an address that is none', get('//['), []],
    ['a host that is none', 'GET /api/v4/system/ping HTTP/1.1\r\nHost: a b\r\nConnection: close\r\n\r\n', []],
])('%s does no harm, and is no fault to report', async (_, bytes, expected) => {
    const report = vi.spyOn(console, 'error').mockClear();
    seen.length = 0;
    for (const {url} of Object.values(hosts)) {
        await send(url, bytes);
        expect((await fetch(`${url}/manifest.webmanifest`)).status).toBe(200);
    }
    expect(seen).toEqual(expected ?? seen);
    expect(report).not.toHaveBeenCalled();
});

test('a frame that holds no text where one belongs does no harm', async () => {
    const url = hosts.bundled?.url ?? '';
    const socket = new WebSocket(`${url.replace('http', 'ws')}/api/v4/websocket`);
    await new Promise(resolve => socket.once('open', resolve));
    socket.send('{"action": "authentication_challenge", "seq": 1, "data": {"token": {"toString": 1}}}');
    const [answer] = await new Promise<unknown[]>(resolve => socket.once('message', (...data) => resolve(data)));
    expect(JSON.parse(String(answer))).toMatchObject({status: 'FAIL', error: {status_code: 500}});
});

test('connections that are reset do no harm', async () => {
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
    ['a status that is none', 'HTTP/1.1 099 Odd\r\nContent-Length: 0\r\n\r\n'],
    ['a status beyond all', 'HTTP/1.1 999 Odd\r\nContent-Length: 0\r\n\r\n'],
    ['a reason with a bell', 'HTTP/1.1 200 O\x07K\r\nContent-Length: 0\r\n\r\n'],
    ['an address with a bell', 'HTTP/1.1 302 Found\r\nLocation: http://[\x07\r\nContent-Length: 0\r\n\r\n'],
    ['a header with a bell', 'HTTP/1.1 200 OK\r\nX-Odd: \x07\r\nContent-Length: 0\r\n\r\n'],
    ['a switch that nobody asked for', 'HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: x\r\n\r\n'],
    ['a broken chunk', 'HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nab'],
    ['no HTTP at all', '\0'],
])('a chat server that answers with %s does no harm', async (_, answer) => {
    const server = await listen(createServer(socket => socket.on('error', () => undefined).end(answer, 'latin1')));
    const host = await startHost({server, hostname: '127.0.0.1', app: builtApp('dist/assets')});
    closing.push(host.close);
    await send(host.url, get('/api/v4/system/ping'));
    await send(host.url, upgrade('/api/v4/websocket'));
    expect((await fetch(`${host.url}/manifest.webmanifest`)).status).toBe(200);
});
