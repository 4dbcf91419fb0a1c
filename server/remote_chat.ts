import type {IncomingMessage} from 'node:http';
import type {Duplex} from 'node:stream';
import {proxy} from 'hono/proxy';
import {WebSocket, WebSocketServer} from 'ws';
import type {ChatBackend} from './host';
import {isOwnPage} from './own_page';

/** What a connection tells the chat server of the browser. */
const TOLD = ['authorization', 'cookie', 'user-agent', 'accept-language'];

/**
 * Plugins know the app by these. The app itself can't send them: it shows plugins' pages in frames, for which browsers
 * choose the headers.
 */
const FRAME_HEADERS = {
    'x-mobile-app': 'halvane',
    'user-agent':
        'Mozilla/5.0 (Linux; Android 10; Android SDK built for x86 Build/LMY48X) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/81.0.4044.117 Mobile Safari/608.2.11',
};

const isHeader = (entry: [string, unknown]): entry is [string, string] => typeof entry[1] === 'string';

const told = ({headers}: IncomingMessage) =>
    Object.fromEntries(TOLD.map((name): [string, unknown] => [name, headers[name]]).filter(isHeader));

const unreachable = () => {
    const message = 'The chat server cannot be reached.';
    return Response.json({id: 'host.server_unreachable', message, status_code: 502}, {status: 502});
};

/** The cookie as if this origin had set it, which browsers refuse as "Secure" over plain http. */
function ownCookie(cookie: string, isSecure: boolean): string {
    const [pair, ...attributes] = cookie.split(/;\s*/);
    const kept = attributes.filter(attribute => !/^(domain|path)=/i.test(attribute));
    const plain = kept
        .filter(attribute => !/^secure$/i.test(attribute))
        .map(attribute => attribute.replace(/^samesite=none$/i, 'SameSite=Lax'));
    return [pair, 'Path=/', ...(isSecure ? kept : plain)].join('; ');
}

/** Whatever comes on one comes out of the other, and both end together. */
function join(one: WebSocket, other: WebSocket): void {
    for (const [from, to] of [
        [one, other],
        [other, one],
    ] as const) {
        from.on('message', (data, binary) => to.send(data, {binary}));
        from.on('error', () => from.terminate());
        from.on('close', () => to.close());
    }
}

/** A chat server elsewhere, whose answers look as if they came from the app's own origin. */
export function remoteChat(address: string): ChatBackend {
    const {origin, pathname} = new URL(address);
    const base = origin + pathname.replace(/\/+$/, '');
    const sockets = new WebSocketServer({noServer: true});

    const ownLocation = (location: string) => {
        const {href} = URL.canParse(location, `${base}/`) ? new URL(location, `${base}/`) : {href: ''};
        return href.startsWith(`${base}/`) ? href.slice(base.length) : location;
    };

    /** A chat server takes requests only from its own pages. The app's pages pass for those, other sites' do not. */
    const ownOrigin = (headers: Parameters<typeof isOwnPage>[0]) => (isOwnPage(headers) ? origin : headers.origin);

    return {
        async fetch(request) {
            const {pathname: path, search} = new URL(request.url);
            const asked = Object.fromEntries(request.headers);
            const customFetch = (forwarded: Request) => {
                for (const name of ['expect', 'host']) {
                    forwarded.headers.delete(name);
                }
                if (asked.origin) {
                    forwarded.headers.set('origin', ownOrigin(asked) ?? '');
                }
                if (asked['sec-fetch-dest'] === 'iframe') {
                    for (const [name, value] of Object.entries(FRAME_HEADERS)) {
                        forwarded.headers.set(name, value);
                    }
                }
                return fetch(forwarded);
            };
            const answer = await proxy(base + path + search, {raw: request, redirect: 'manual', customFetch}).catch(
                unreachable,
            );
            const {headers} = answer;
            const location = headers.get('Location');
            if (location) {
                headers.set('Location', ownLocation(location));
            }
            const cookies = headers.getSetCookie();
            headers.delete('Set-Cookie');
            for (const cookie of cookies) {
                headers.append('Set-Cookie', ownCookie(cookie, asked['x-forwarded-proto'] === 'https'));
            }
            return answer;
        },

        upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
            const {pathname: path, search} = new URL(request.url ?? '', base);
            const protocols = request.headers['sec-websocket-protocol']?.split(/\s*,\s*/) ?? [];
            const upstream = new WebSocket(base + path + search, protocols, {
                headers: told(request),
                ...(request.headers.origin && {origin}),
            });
            upstream.on('error', () => socket.destroy());
            socket.on('close', () => upstream.terminate());
            upstream.on('open', () => sockets.handleUpgrade(request, socket, head, opened => join(opened, upstream)));
        },

        close() {
            for (const socket of sockets.clients) {
                socket.terminate();
            }
        },
    };
}
