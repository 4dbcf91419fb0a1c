import {once} from 'node:events';
import {mkdir, mkdtemp, rm, writeFile} from 'node:fs/promises';
import {createServer, type IncomingMessage, type RequestListener, request, type ServerResponse} from 'node:http';
import type {AddressInfo} from 'node:net';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {buffer} from 'node:stream/consumers';
import {gzipSync} from 'node:zlib';
import {afterEach, expect, test, vi} from 'vitest';
import {WebSocket, WebSocketServer} from 'ws';
import {serveBuild} from './app_source';
import {startChatServer} from './chat/server';
import {connectToServer} from './connect_to_server';
import {findServer, UnreachableError} from './find_server';
import {type Host, startHost} from './host';
import {PASSWORD} from './sample/small';

const LONG_TEXT = 'text'.repeat(1000);
/** Differs from what the host's own compression gives. */
const LONG_TEXT_PACKED = gzipSync(LONG_TEXT, {level: 0});

const closing: Array<() => unknown> = [];

afterEach(async () => {
    await Promise.all(closing.splice(0).map(close => close()));
});

async function startFullHost(server: string): Promise<Host> {
    const host = await startHost({server, hostname: '127.0.0.1', app: serveBuild(await writeBuild())});
    closing.push(() => host.close());
    return host;
}

const startHostFor = async (server: string, path = '') => (await startFullHost(server + path)).url;

async function writeBuild(): Promise<string> {
    const root = await mkdtemp(join(tmpdir(), 'build-'));
    closing.push(() => rm(root, {recursive: true}));
    await mkdir(join(root, 'assets'));
    await writeFile(join(root, 'index.html'), '<title>page</title>');
    await writeFile(join(root, 'assets/index-5b1f6e.js'), 'run()');
    return root;
}

async function startFakeServer(answer: RequestListener, connect?: (socket: WebSocket) => void): Promise<string> {
    const server = createServer(answer).listen(0, '127.0.0.1');
    new WebSocketServer({server}).on('connection', socket => connect?.(socket));
    await new Promise(resolve => server.once('listening', resolve));
    closing.push(() => server.close());
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Connects a browser's websocket through a host to a chat server. */
async function connectWebSocket(answer: RequestListener = () => undefined) {
    let connect: (socket: WebSocket) => void = () => undefined;
    const connected = new Promise<WebSocket>(resolve => {
        connect = resolve;
    });
    const host = await startFullHost(await startFakeServer(answer, connect));
    const browser = new WebSocket(`${host.url.replace('http', 'ws')}/api/v4/websocket`);
    const [chatServer] = await Promise.all([connected, once(browser, 'open')]);
    return {host, browser, chatServer};
}

test('streams request and response bodies', async () => {
    const server = await startFakeServer((incoming, response) => incoming.pipe(response));
    const sending = request(`${await startHostFor(server)}/api/v4/files`, {method: 'POST'});
    sending.write('first');
    const answer = await new Promise<IncomingMessage>(resolve => sending.once('response', resolve));
    const received = answer[Symbol.asyncIterator]();
    expect(String((await received.next()).value)).toBe('first');
    sending.end('last');
    expect(String((await received.next()).value)).toBe('last');
});

test('passes on a file name that is not ASCII before the file arrives', async () => {
    const name = 'filename="Grüße.pdf"';
    const server = await startFakeServer((_, response) => {
        response.setHeader('Content-Disposition', Buffer.from(name).toString('latin1')).write(new Uint8Array());
    });
    const {headers} = await fetch(`${await startHostFor(server)}/api/v4/files/1`);
    expect(Buffer.from(headers.get('Content-Disposition') ?? '', 'latin1').toString()).toBe(name);
});

test('serves the chat server, and can end, while the app is still being built', async () => {
    const server = await startFakeServer((_, response) => response.end());
    const host = await startHost({server, hostname: '127.0.0.1', app: () => new Promise(() => undefined)});
    expect((await fetch(`${host.url}/api/v4/system/ping`)).status).toBe(200);
    await host.close();
});

test.each([
    ['a compressed answer as it is', '/packed', 'gzip', LONG_TEXT_PACKED],
    ['a short answer as it is', '/short', undefined, Buffer.from('short')],
    ['a long answer compressed', '/long', 'gzip', gzipSync(LONG_TEXT)],
])('passes on %s', async (_, path, encoding, expected) => {
    const server = await startFakeServer(({url}, response) => {
        response.setHeader('Content-Type', 'text/plain');
        if (url?.endsWith('packed')) {
            response.setHeader('Content-Encoding', 'gzip').end(LONG_TEXT_PACKED);
        } else {
            response.end(url?.endsWith('short') ? 'short' : LONG_TEXT);
        }
    });
    const sending = request(`${await startHostFor(server)}/api${path}`, {headers: {'Accept-Encoding': 'gzip'}}).end();
    const [answer] = await once(sending, 'response');
    expect(answer.headers['content-encoding']).toBe(encoding);
    expect(await buffer(answer)).toEqual(expected);
});

test('repeats only a GET when the chat server closes its connection', async () => {
    const received: Array<string | undefined> = [];
    const server = await startFakeServer(({method, socket}, response) => {
        received.push(method);
        if (received.length === 2) {
            response.end();
        } else {
            socket.destroy();
        }
    });
    const url = `${await startHostFor(server)}/api/v4/posts`;
    expect([(await fetch(url)).status, (await fetch(url, {method: 'POST'})).status]).toEqual([200, 502]);
    expect(received).toEqual(['GET', 'GET', 'POST']);
});

test('rewrites redirects, cookies and the Origin header to the app’s own origin', async () => {
    let seen: IncomingMessage | undefined;
    const server = await startFakeServer((incoming, response) => {
        seen = incoming;
        response.writeHead(302, {
            // With both slashes, the path alone would lead to another site.
            Location: `${server}/chat//signup/gitlab/complete?a=1`,
            'Set-Cookie': [
                'HVAUTHTOKEN=t; Domain=chat.example.org; Path=/chat; HttpOnly; Secure; SameSite=None',
                'HVCSRF=c; Max-Age=60',
            ],
        });
        response.end();
    });
    const url = await startHostFor(server, '/chat');
    const ask = (headers: Record<string, string>) =>
        fetch(`${url}/oauth/gitlab/mobile_login?x=%2F`, {redirect: 'manual', headers: {Origin: url, ...headers}});

    const plain = await ask({});
    expect(seen).toMatchObject({url: '/chat/oauth/gitlab/mobile_login?x=%2F', headers: {origin: server}});
    expect(plain.status).toBe(302);
    expect(plain.headers.get('location')).toBe('/signup/gitlab/complete?a=1');
    expect(plain.headers.get('cache-control')).toBe('no-store');
    expect(plain.headers.getSetCookie()).toEqual([
        'HVAUTHTOKEN=t; Path=/; HttpOnly; SameSite=Lax',
        'HVCSRF=c; Path=/; Max-Age=60',
    ]);
    const secure = await ask({'X-Forwarded-Proto': 'https, http', 'X-Forwarded-For': '203.0.113.7'});
    expect(seen?.headers['x-forwarded-for']).toBe('203.0.113.7, 127.0.0.1');
    expect(secure.headers.getSetCookie()).toEqual([
        'HVAUTHTOKEN=t; Path=/; HttpOnly; SameSite=None; Secure',
        'HVCSRF=c; Path=/; Max-Age=60; Secure',
    ]);

    await ask({Origin: 'https://other.example'});
    expect(seen?.headers.origin).toBe('https://other.example');
});

test('requests the page of a plugin with the headers of the app', async () => {
    const seen: IncomingMessage[] = [];
    const server = await startFakeServer((incoming, response) => {
        seen.push(incoming);
        response.end();
    });
    const page = `${await startHostFor(server)}/plugins/polls/new`;
    await fetch(page, {headers: {'Sec-Fetch-Dest': 'iframe'}});
    await fetch(page, {headers: {Accept: 'text/html,*/*'}});
    await fetch(page, {headers: {Accept: 'text/html,*/*', 'Sec-Fetch-Dest': 'document'}});
    await fetch(page);
    expect(seen.map(({headers}) => headers['x-mobile-app'])).toEqual(['halvane', 'halvane', undefined, undefined]);
    expect(seen[0]?.headers['user-agent']).toContain('Android 10');
});

test('keeps the session out of the URL when single sign-on returns to the app', async () => {
    let url = '';
    const server = await startFakeServer((_, response) => {
        const query = 'id=1&HVAUTHTOKEN=t"><script>&HVCSRF=c';
        const headers = {'Set-Cookie': 'HVCSRF=c', 'Content-Encoding': 'gzip'};
        response.writeHead(302, {Location: `${url}/callback.html?${query}`, ...headers}).end(gzipSync('Found'));
    });
    url = await startHostFor(server);
    const answer = await fetch(`${url}/signup/gitlab/complete?code=1`, {redirect: 'manual'});
    expect([answer.status, answer.headers.get('location')]).toEqual([200, null]);
    expect(answer.headers.get('cache-control')).toBe('no-store');
    expect(answer.headers.get('content-security-policy')).toContain("frame-ancestors 'none'");
    expect(answer.headers.getSetCookie()).toEqual(['HVCSRF=c; Path=/']);
    expect(await answer.text()).toContain('data-query="?id=1&amp;HVAUTHTOKEN=t%22%3E%3Cscript%3E&amp;HVCSRF=c"');

    const redirectedElsewhere = await fetch(`${url}/callback.html?id=2`);
    expect(await redirectedElsewhere.text()).toContain('data-query="?id=2"');
});

test('answers with a JSON error when the chat server is unreachable, and logs the reason once', async () => {
    const log = vi.spyOn(console, 'info').mockReturnValue();
    closing.push(() => log.mockRestore());
    const url = `${await startHostFor('http://127.0.0.1:1')}/api/v4/system/ping`;
    const answers = [await fetch(url), await fetch(url)];
    expect(answers.map(({status}) => status)).toEqual([502, 502]);
    expect(await answers[0]?.json()).toMatchObject({status_code: 502});
    expect(log).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('failed: connect ECONNREFUSED'));
});

test('findServer rejects a web server that is no chat server', async () => {
    const page = await startFakeServer((_, response) => response.end('<title>page</title>'));
    await expect(findServer(page)).rejects.toThrow('There is no chat server');
});

test('findServer reports a chat server that takes too long to answer as unreachable', async () => {
    const timeout = AbortSignal.abort(new DOMException('Timeout', 'TimeoutError'));
    const timer = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(timeout);
    closing.push(() => timer.mockRestore());
    await expect(findServer('http://localhost')).rejects.toThrow(UnreachableError);
});

test('findServer reports a chat server whose answer breaks off as unreachable', async () => {
    const server = await startFakeServer((_, response) => response.write('{', () => response.destroy()));
    await expect(findServer(server)).rejects.toThrow(UnreachableError);
});

test('finds a chat server that starts later, and writes a line about it', async () => {
    vi.useFakeTimers({toFake: ['setInterval']});
    const log = vi.spyOn(console, 'info').mockReturnValue();
    closing.push(vi.useRealTimers, () => log.mockRestore());
    const {port, url, close} = await startChatServer();
    await close();
    const proxy = await connectToServer(url);
    closing.push(proxy.close);
    expect(log).toHaveBeenLastCalledWith(expect.stringContaining(`Cannot reach ${url}: connect ECONNREFUSED`));

    closing.push((await startChatServer({port})).close);
    vi.advanceTimersByTime(10_000);
    await expect.poll(() => log.mock.lastCall?.[0]).toContain('The chat server answers');
    expect((await proxy.fetch(new Request('http://localhost/api/v4/system/ping'))).status).toBe(200);
});

test('passes websockets on to the chat server, and closes while they are open', async () => {
    const server = await startChatServer();
    closing.push(server.close);
    const url = await startHostFor(server.url);
    const signedIn = await fetch(`${url}/api/v4/users/login`, {
        method: 'POST',
        body: JSON.stringify({login_id: 'ben', password: PASSWORD}),
    });
    const socket = new WebSocket(`${url.replace('http', 'ws')}/api/v4/websocket`, {
        headers: {Authorization: `Bearer ${signedIn.headers.get('token')}`},
    });
    const greeting = await new Promise(resolve => socket.once('message', resolve));
    expect(JSON.parse(String(greeting))).toMatchObject({event: 'hello', seq: 0});
    closing.push(() => new Promise(resolve => socket.once('close', resolve)));
});

test.each([
    ['/', '*/*', 200, 'text/html', 'no-cache'],
    ['/design/messages/@ada.k', 'text/html,*/*', 200, 'text/html', 'no-cache'],
    ['/assets/index-5b1f6e.js', '*/*', 200, 'text/javascript', 'public, max-age=31536000, immutable'],
    ['/assets/channels/town-square', 'text/html,*/*', 200, 'text/html', 'no-cache'],
    ['/assets/gone-5b1f6e.js', '*/*', 404, 'text/plain', 'no-cache'],
])('serves the app’s file for %s', async (path, accept, status, type, caching) => {
    const answer = await fetch((await startHostFor('http://127.0.0.1:1')) + path, {headers: {Accept: accept}});
    expect(answer.status).toBe(status);
    expect(answer.headers.get('content-type')).toContain(type);
    expect(answer.headers.get('cache-control')).toBe(caching);
});

test('finds an opened file on the chat server when the browser saves it', async () => {
    const server = await startFakeServer(({url}, response) => response.end(url));
    const answer = await fetch(`${await startHostFor(server)}/assets/opened/1a2b/plan%20%231.pdf`);
    expect(await answer.text()).toBe('/api/v4/files/1a2b?download=1');
});

test('refuses writes that come from pages of other sites', async () => {
    const server = await startFakeServer((_, response) => response.end());
    const url = await startHostFor(server);
    const post = async (path: string, headers: Record<string, string>) =>
        (await fetch(url + path, {method: 'POST', headers, body: 'a=1'})).status;
    const foreign = {Origin: 'https://other.example'};
    expect([
        await post('/api/v4/users/login', {}),
        await post('/api/v4/users/login', {Origin: url}),
        await post('/api/v4/users/login', foreign),
        await post('/api/v4/users/logout', {Origin: 'null'}),
        await post('/plugins/polls/vote', {'Sec-Fetch-Site': 'cross-site'}),
        await post('/login/sso/saml', foreign),
    ]).toEqual([200, 200, 403, 403, 403, 200]);
});

test('keeps silent websockets open with pings, to the browser and to the chat server', async () => {
    vi.useFakeTimers({toFake: ['setInterval']});
    closing.push(() => vi.useRealTimers());
    const {browser, chatServer} = await connectWebSocket();
    const pings = Promise.all([once(browser, 'ping'), once(chatServer, 'ping')]);
    vi.advanceTimersByTime(30_000);
    await pings;
});

test('finishes running requests before it ends, and asks websockets to connect again', async () => {
    const running: ServerResponse[] = [];
    const {host, browser, chatServer} = await connectWebSocket((_, response) => running.push(response));
    const answer = fetch(`${host.url}/api/v4/posts`, {method: 'POST'});
    await expect.poll(() => running).toHaveLength(1);
    const codes = Promise.all([once(browser, 'close'), once(chatServer, 'close')]);
    const closed = host.close(60_000);
    expect((await codes).map(([code]) => code)).toEqual([1012, 1012]);
    await expect(fetch(host.url)).rejects.toThrow();
    running[0]?.end('done');
    expect(await (await answer).text()).toBe('done');
    await closed;
});
