import type {IncomingMessage} from 'node:http';
import type {Duplex} from 'node:stream';
import {proxy} from 'hono/proxy';
import {WebSocket, WebSocketServer} from 'ws';
import {MAX_MESSAGE_BYTES, MAX_UNSENT_BYTES} from './chat/limits';
import {fetchPacked} from './fetch_packed';
import type {ChatBackend} from './host';
import {keepAlive} from './keep_alive';
import {createLimitedLog} from './log';
import {isSameOrigin} from './public_origin';
import {refuseUpgrade} from './refuse_upgrade';

/** The code with which websockets close when the host ends. */
const SERVICE_RESTART = 1012;

/** Phones that sleep don't answer when their websocket is closed. They must not delay the end of the host. */
const SOCKET_LIMITS = {maxPayload: MAX_MESSAGE_BYTES, closeTimeout: 1000};

/** For chat servers that accept connections, but don't answer. The host doesn't notice when a client leaves then. */
const HANDSHAKE_TIMEOUT_MS = 30_000;

/** The headers of a websocket request that are passed on to the chat server. */
const FORWARDED_HEADERS = ['authorization', 'cookie', 'user-agent', 'accept-language'];

const isHeader = (entry: [string, unknown]): entry is [string, string] => typeof entry[1] === 'string';

const getForwardedHeaders = ({headers, socket}: IncomingMessage) => ({
    ...Object.fromEntries(FORWARDED_HEADERS.map((name): [string, unknown] => [name, headers[name]]).filter(isHeader)),
    'x-forwarded-for': [headers['x-forwarded-for'], socket.remoteAddress].filter(Boolean).join(', '),
});

const reportFailure = createLimitedLog();

const answerUnreachable = () => {
    const message = 'The chat server cannot be reached.';
    return Response.json({id: 'host.server_unreachable', message, status_code: 502}, {status: 502});
};

/** Rewrites a cookie of the chat server to this origin. Over http, browsers refuse "Secure" cookies. */
function rewriteCookie(cookie: string, isSecure: boolean): string {
    const [pair, ...attributes] = cookie.split(/;\s*/);
    const kept = attributes.filter(attribute => !/^(?:domain=|path=|secure$)/i.test(attribute));
    const own = isSecure
        ? [...kept, 'Secure']
        : kept.map(attribute => attribute.replace(/^samesite=none$/i, 'SameSite=Lax'));
    return [pair, 'Path=/', ...own].join('; ');
}

/**
 * Passes messages on between two open sockets. When one closes, the other is closed, too. So are both when one doesn't
 * read its messages: the app connects again and loads what it missed.
 */
function connectSockets(one: WebSocket, other: WebSocket): void {
    for (const [from, to] of [
        [one, other],
        [other, one],
    ] as const) {
        keepAlive(from);
        from.on('message', (data, binary) => {
            if (to.bufferedAmount > MAX_UNSENT_BYTES) {
                to.terminate();
            } else {
                to.send(data, {binary});
            }
        });
        from.on('error', () => from.terminate());
        from.on('close', () => to.close());
    }
}

/**
 * Creates a proxy for another chat server. Redirects and cookies in its answers are rewritten to the app's own origin.
 * Requests get the status 502 while that server can't be reached.
 */
export function createChatProxy(address: string): ChatBackend {
    const {origin, pathname} = new URL(address);
    const base = origin + pathname.replace(/\/+$/, '');
    const sockets = new WebSocketServer({noServer: true, clientTracking: false, ...SOCKET_LIMITS});
    const connected = new Set<WebSocket>();

    const rewriteLocation = (location: string) => {
        const {href} = URL.canParse(location, `${base}/`) ? new URL(location, `${base}/`) : {href: ''};
        // With two slashes, the path would be the address of another site.
        return href.startsWith(`${base}/`) ? href.slice(base.length).replace(/^\/+/, '/') : location;
    };

    return {
        async fetch(request, peer) {
            const {pathname: path, search, protocol} = new URL(request.url);
            const requestHeaders = Object.fromEntries(request.headers);
            let received = new Headers();
            const customFetch = async (forwarded: Request) => {
                for (const name of ['expect', 'host']) {
                    forwarded.headers.delete(name);
                }
                if (peer) {
                    forwarded.headers.append('x-forwarded-for', peer);
                }
                // Chat servers refuse requests from pages of other origins, so the app's pages count as their own.
                if (requestHeaders.origin && isSameOrigin(requestHeaders.origin, request.url)) {
                    forwarded.headers.set('origin', origin);
                }
                if (requestHeaders['accept-encoding']) {
                    forwarded.headers.set('accept-encoding', requestHeaders['accept-encoding']);
                }
                const packed = await fetchPacked(forwarded);
                received = packed.headers;
                return packed;
            };
            const answer = await proxy(base + path + search, {raw: request, redirect: 'manual', customFetch}).catch(
                error => {
                    if (!request.signal.aborted) {
                        reportFailure(`A request to the chat server failed: ${error.message}`);
                    }
                    return answerUnreachable();
                },
            );
            const {headers} = answer;
            // `proxy` removes them, because `fetch` would have unpacked the body.
            for (const name of ['content-encoding', 'content-length']) {
                const value = received.get(name);
                if (value) {
                    headers.set(name, value);
                }
            }
            const location = headers.get('Location');
            if (location) {
                headers.set('Location', rewriteLocation(location));
            }
            const cookies = headers.getSetCookie();
            headers.delete('Set-Cookie');
            for (const cookie of cookies) {
                headers.append('Set-Cookie', rewriteCookie(cookie, protocol === 'https:'));
            }
            return answer;
        },

        upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
            const {pathname: path, search} = new URL(request.url ?? '', base);
            const protocols = request.headers['sec-websocket-protocol']?.split(/\s*,\s*/) ?? [];
            const upstream = new WebSocket(base + path + search, protocols, {
                headers: getForwardedHeaders(request),
                ...(request.headers.origin && {origin}),
                handshakeTimeout: HANDSHAKE_TIMEOUT_MS,
            });
            let isOpen = false;
            upstream.on('error', () => (isOpen ? socket.destroy() : refuseUpgrade(socket, '502 Bad Gateway')));
            socket.on('close', () => upstream.terminate());
            upstream.on('open', () => {
                isOpen = true;
                sockets.handleUpgrade(request, socket, head, opened => {
                    connectSockets(opened, upstream);
                    for (const each of [opened, upstream]) {
                        connected.add(each);
                        each.once('close', () => connected.delete(each));
                    }
                });
            });
        },

        close() {
            for (const socket of connected) {
                socket.close(SERVICE_RESTART);
            }
        },
    };
}
