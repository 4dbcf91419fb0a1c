import {createServer as createHttpServer} from 'node:http';
import {type AddressInfo, connect, createServer, type Server} from 'node:net';
import {text} from 'node:stream/consumers';
import {afterAll, beforeAll, expect, test, vi} from 'vitest';
import {WebSocket, WebSocketServer} from 'ws';
import {serveBuild} from './app_source';
import {byName} from './chat/by_name';
import type {Chat} from './chat/chat';
import {addFile} from './chat/rules/files';
import {createSession} from './chat/rules/users/sessions';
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
/** The bundled chat server. */
let chat: Chat;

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
    const service = await createChatService({siteUrl: 'http://chat.example'});
    chat = service.chat;
    hosts.bundled = await start(service);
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
const chunked = (method: string, path = '/api/v4/system/ping') =>
    lines(
        `${method} ${path} HTTP/1.1`,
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
    ['a chunked login', chunked('POST', '/api/v4/users/login'), ['POST /chat/api/v4/users/login']],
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

test.each([
    ['by the app', '/', 404],
    ['by the chat server', '/api/v4/websocket', 502],
])('answers a websocket that is refused %s, so that a proxy in front sees no failure', async (_, path, status) => {
    expect(await sendRaw(hosts.proxied?.url ?? '', upgrade(path))).toContain(`HTTP/1.1 ${status}`);
});

/** Sends a request to the bundled chat server. Returns the status of the answer. */
async function call(username: string, method: string, path: string, body?: unknown, boundary = 'b'): Promise<number> {
    const {token} = createSession(chat, byName(chat).user(username));
    const isForm = body instanceof Uint8Array;
    const answer = await fetch(`${hosts.bundled?.url}/api/v4${path}`, {
        method,
        headers: {
            Authorization: `Bearer ${token}`,
            ...(isForm && {'Content-Type': `multipart/form-data; boundary=${boundary}`}),
        },
        body: isForm || typeof body === 'string' ? (body as BodyInit) : JSON.stringify(body),
    });
    await answer.arrayBuffer();
    return answer.status;
}

test('writes little to the log for clients, and no control characters', async () => {
    const log = vi.spyOn(console, 'info').mockReturnValue();
    for (const text of 'abcde') {
        await call('gil', 'POST', '/logs', {level: 'ERROR', message: `\x9b${text.repeat(19_000)}`});
    }
    const written = log.mock.calls.join('');
    log.mockRestore();
    expect(written).toContain('[client ERROR]  aaa');
    expect(written.length).toBeLessThan(10_000);
});

/** Sends a websocket frame to the bundled chat server. Returns the status of the error that answers it. */
async function sendFrame(frame: string | Buffer, username?: string): Promise<number> {
    const headers = username && {Authorization: `Bearer ${createSession(chat, byName(chat).user(username)).token}`};
    const socket = new WebSocket(`${hosts.bundled?.url.replace('http', 'ws')}/api/v4/websocket`, {
        headers: headers || {},
    });
    socket.once('open', () => socket.send(frame));
    const status = await new Promise<number>(resolve => {
        socket.on('close', resolve).on('message', data => {
            const {error} = JSON.parse(String(data));
            if (error) {
                resolve(error.status_code);
            }
        });
    });
    socket.terminate();
    return status;
}

/** Sends requests one after the other, and returns the last status. */
async function repeat(count: number, send: (index: number) => Promise<number>): Promise<number> {
    let status = 0;
    for (let index = 0; index < count; index++) {
        status = await send(index);
    }
    return status;
}

const createPosts = async (message: string, props: unknown = {}, count = 1) => {
    const {id} = byName(chat).channel('planning');
    // Nested lists are sent as text, because `JSON.stringify` can't write them.
    const body = `{"channel_id": "${id}", "message": "${message}", "props": ${typeof props === 'string' ? props : JSON.stringify(props)}}`;
    return repeat(count, () => call('gil', 'POST', '/posts', body));
};

const addReactions = async (count: number) => {
    const {id: user_id} = byName(chat).user('gil');
    const [post] = chat.db.channelPosts.get(byName(chat).channel('planning').id) ?? [];
    return repeat(count, index =>
        call('gil', 'POST', '/reactions', {user_id, post_id: post?.id, emoji_name: `emoji${index}`}),
    );
};

/** The processor time of this process in milliseconds. Tests in other processes don't slow it down. */
function getCpuTime(): number {
    const {user, system} = process.cpuUsage();
    return (user + system) / 1000;
}

/** Runs a task, and returns its result with the longest time for which it blocked this process. */
async function measureBlocking<T>(task: () => Promise<T>): Promise<[result: T, milliseconds: number]> {
    let longest = 0;
    let last = getCpuTime();
    const check = () => {
        const now = getCpuTime();
        longest = Math.max(longest, now - last);
        last = now;
    };
    const timer = setInterval(check);
    const result = await task();
    clearInterval(timer);
    check();
    return [result, longest];
}

/** For one attack, which can't be measured twice. The longest block takes 35 ms on a fast machine. */
const MAX_BLOCKING_MS = 300;

/** MessagePack lists within each other, each of which announces 33 million items. */
const ANNOUNCED_LISTS = Buffer.from('dd01f78a40'.repeat(40), 'hex');
const BOUNDARIES = Buffer.alloc(2_000_000, '--b\r\n');
const LONG_BOUNDARY = `b${'a'.repeat(15_000)}`;
/** Begins like boundaries, which makes the search for them compare all characters at each position. */
const ALMOST_BOUNDARIES = Buffer.from(`\r\n--${LONG_BOUNDARY.slice(0, -1)}c`.repeat(8) + 'a'.repeat(800_000));
const MESSAGE_LENGTH = 16_380;

test.each<[string, () => Promise<number>, number]>([
    ['announced lists before the login', () => sendFrame(ANNOUNCED_LISTS), 401],
    ['announced lists after the login', () => sendFrame(ANNOUNCED_LISTS, 'gil'), 400],
    ['a login of 200 kB', () => sendFrame(`{"seq": 1, "action": "${'x'.repeat(200_000)}"}`), 401],
    [
        'a login with an object as its token',
        () => sendFrame('{"action": "authentication_challenge", "seq": 1, "data": {"token": {"a": 1}}}'),
        401,
    ],
    ['deeply nested props', () => createPosts('x', `{"a": ${'['.repeat(4500)}${']'.repeat(4500)}}`), 400],
    ['props of 900 kB', () => createPosts('x', {a: 'x'.repeat(900_000)}), 400],
    ['a name of 500 kB', () => call('gil', 'PUT', '/users/me/patch', {first_name: 'x'.repeat(500_000)}), 400],
    [
        '200,000 mention keywords',
        () => call('gil', 'PUT', '/users/me/patch', {notify_props: {mention_keys: 'key,'.repeat(200_000)}}),
        400,
    ],
    [
        'a control character in a name',
        async () => {
            await call('gil', 'PUT', '/users/me/patch', {first_name: '\u0001'});
            return call('ben', 'GET', `/users/${byName(chat).user('gil').id}/image`);
        },
        200,
    ],
    ['a search with 20,000 filters', () => call('gil', 'POST', '/posts/search', {terms: 'in:a '.repeat(20_000)}), 400],
    ['an upload of boundaries', () => call('gil', 'POST', '/files', BOUNDARIES), 400],
    ['a long boundary', () => call('gil', 'POST', '/files', ALMOST_BOUNDARIES, LONG_BOUNDARY), 400],
    ['a picture of boundaries', () => call('gil', 'POST', '/users/me/image', BOUNDARIES), 400],
    ['100 different reactions to one post', () => addReactions(100), 400],
    ['messages with thousands of pieces of code', () => createPosts('`a'.repeat(MESSAGE_LENGTH / 2), {}, 15), 201],
    ...['`', '![', '![](', '![](a ', '!'].map((text): [string, () => Promise<number>, number] => [
        `messages that repeat "${text}"`,
        () => createPosts(`a${text.repeat(MESSAGE_LENGTH / text.length)}a`, {}, 5),
        201,
    ]),
])('answers others within 100 ms after %s', async (_, attack, expected) => {
    const [status, blocked] = await measureBlocking(attack);
    expect(status).toBe(expected);
    expect(blocked).toBeLessThan(MAX_BLOCKING_MS);
    const {id} = byName(chat).channel('planning');
    const measureOthers = async () => {
        const start = getCpuTime();
        expect(await call('ben', 'GET', `/channels/${id}/posts`)).toBe(200);
        expect(await call('ben', 'POST', '/posts/search', {terms: 'a -hello'})).toBe(200);
        return getCpuTime() - start;
    };
    await expect.poll(measureOthers, {timeout: 4000}).toBeLessThan(100);
});

test('keeps no copies of a file for clients that never read it', async () => {
    const {user, channel} = byName(chat);
    const film = {name: 'film.mp4', content: new Uint8Array(20_000_000)};
    const {id} = addFile(chat, user('gil'), channel('planning'), film);
    const {token} = createSession(chat, user('gil'));
    const {hostname, port} = new URL(hosts.bundled?.url ?? '');
    const request = lines(`GET /api/v4/files/${id} HTTP/1.1`, 'Host: x', `Authorization: Bearer ${token}`, '\r\n');
    const before = process.memoryUsage().arrayBuffers;
    const sockets = Array.from({length: 10}, () => connect(Number(port), hostname));
    await Promise.all(
        sockets.map(socket => {
            socket.write(request);
            return new Promise(resolve => socket.once('readable', resolve));
        }),
    );
    expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(film.content.length);
    for (const socket of sockets) {
        socket.destroy();
    }
});

/** The beginning of a websocket message of 100 MB. */
const ANNOUNCED_MESSAGE = Buffer.from('82ff0000000005f5e10000000000', 'hex');

test.each([
    ['announces a message of 100 MB', ANNOUNCED_MESSAGE, 0],
    ['does not read its events', Buffer.alloc(0), 1_000_000],
])('ends a connection to a chat server elsewhere that %s', async (_, sent, eventLength) => {
    const server = createHttpServer((_, response) => response.end());
    const ended = new Promise(resolve =>
        new WebSocketServer({server}).on('connection', socket => {
            const timer = setInterval(() => socket.send('x'.repeat(eventLength)), 5);
            socket.on('close', () => resolve(clearInterval(timer)));
        }),
    );
    const host = await startHost({server: await listen(server), hostname: '127.0.0.1', app: serveBuild('dist/assets')});
    closing.push(() => host.close());
    const client = connect(Number(new URL(host.url).port), '127.0.0.1');
    client.on('error', () => undefined).write(upgrade('/api/v4/websocket').replace('HOST', 'x'));
    client.write(sent);
    await ended;
    const measureOthers = async () => {
        const start = getCpuTime();
        expect((await fetch(`${host.url}/api/v4/system/ping`)).status).toBe(200);
        return getCpuTime() - start;
    };
    await expect.poll(measureOthers, {timeout: 4000}).toBeLessThan(100);
});

test.each(['Content-Length: 100000000', 'Transfer-Encoding: chunked'])(
    'refuses more unfinished uploads with "%s" than a user has space for, until they end',
    async header => {
        const {token} = createSession(chat, byName(chat).user('gil'));
        const {hostname, port} = new URL(hosts.bundled?.url ?? '');
        const request = lines(
            'POST /api/v4/files HTTP/1.1',
            'Host: x',
            `Authorization: Bearer ${token}`,
            'Content-Type: multipart/form-data; boundary=b',
            header,
            'Connection: close',
            '\r\n',
        );
        const sockets = Array.from({length: 11}, () => connect(Number(port), hostname).on('error', () => undefined));
        const answer = Promise.race(sockets.map(socket => new Promise(resolve => socket.once('data', resolve))));
        for (const socket of sockets) {
            socket.write(request);
        }
        expect(String(await answer)).toMatch('Too many bytes in uploads');
        for (const socket of sockets) {
            socket.destroy();
        }
        // The server waits for the rest of an accepted upload.
        await expect.poll(() => sendRaw(hosts.bundled?.url ?? '', request)).toBe('');
    },
);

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
