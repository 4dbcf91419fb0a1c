/*
 * The host: one HTTP server for the app and its chat server, because cookies and pictures work only within one origin.
 * `startHost` is the place to start reading. `main.ts` parses the options of `npm start` and calls it.
 */

import {createServer, type IncomingMessage} from 'node:http';
import type {AddressInfo, Socket} from 'node:net';
import type {Duplex} from 'node:stream';
import {getRequestListener, type HttpBindings} from '@hono/node-server';
import {Hono} from 'hono';
import {compress} from 'hono/compress';
import {createMiddleware} from 'hono/factory';
import {localUrl} from './addresses';
import {type AppSource, serveBuild} from './app_source';
import {createChatProxy} from './chat_proxy';
import {isSameOrigin} from './same_origin';
import {replaceCallbackRedirect} from './sign_on_callback';

/** Handles the requests for the chat server: the bundled server in this process, or a proxy for another one. */
export interface ChatBackend {
    fetch: (request: Request) => Response | Promise<Response>;
    upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => void;
    close: () => unknown;
}

export interface HostOptions {
    /** The bundled chat server, or the URL of another one. */
    server: ChatBackend | string;
    /** Any free port by default. */
    port?: number;
    /** The address to listen on. By default, only this machine can connect. */
    hostname?: string;
    /** The files of the last build by default. */
    app?: AppSource;
}

export interface Host {
    url: string;
    /** Also closes the chat server. */
    close: () => Promise<void>;
}

/** All other paths belong to the app. The last three are pages of single sign-on. */
const CHAT_SERVER_PATHS = ['api', 'plugins', 'oauth', 'login', 'signup'];

function isForChatServer(url = ''): boolean {
    const {pathname} = URL.canParse(url, 'http://host') ? new URL(url, 'http://host') : {pathname: ''};
    return CHAT_SERVER_PATHS.includes(pathname.split('/')[1] ?? '');
}

/**
 * Refuses writes that come from a page of another site, because the browser adds the user's cookies to them. Programs
 * other than browsers send neither header. Browsers send "Sec-Fetch-Site" only over https.
 */
const refuseCrossSiteWrites = createMiddleware(async (c, next) => {
    const {origin, 'sec-fetch-site': site, ...headers} = c.req.header();
    const isCrossSite = site ? site !== 'same-origin' : origin !== undefined && !isSameOrigin({...headers, origin});
    if (isCrossSite && !['GET', 'HEAD', 'OPTIONS'].includes(c.req.method)) {
        return c.json({id: 'host.foreign_page', message: 'Another site sent this request.', status_code: 403}, 403);
    }
    await next();
});

/**
 * Creates the routes of the chat server. Answers with the user's data must not stay in the browser's cache. The app's
 * own requests bypass the cache by themselves, and read "Cache-Control" as the sign of an outdated answer.
 */
function createChatRoutes(backend: ChatBackend) {
    const routes = new Hono();
    routes.use(compress(), async (c, next) => {
        await next();
        c.header('X-Content-Type-Options', 'nosniff');
        if (!c.req.header('X-Requested-With')) {
            c.header('Cache-Control', 'no-store');
        }
    });
    routes.all('*', async c => replaceCallbackRedirect(await backend.fetch(c.req.raw), c.req.url));
    return routes;
}

/**
 * Starts the HTTP server that serves the app and passes requests on to the chat server. Throws if the port is taken.
 */
export async function startHost({
    server,
    port = 0,
    hostname = 'localhost',
    app = serveBuild(),
}: HostOptions): Promise<Host> {
    const backend = typeof server === 'string' ? createChatProxy(server) : server;
    const host = createServer();
    const connections = new Set<Socket>();
    host.on('connection', socket => {
        connections.add(socket);
        socket.once('close', () => connections.delete(socket));
    });
    await new Promise<void>((resolve, reject) => {
        host.once('error', reject);
        host.listen(port, hostname, resolve);
    });

    const site = new Hono<{Bindings: HttpBindings}>();
    const chat = createChatRoutes(backend);
    const appRoutes = app(host);
    // Not for the other paths, because identity providers send forms there.
    site.use('/api/*', refuseCrossSiteWrites);
    site.use('/plugins/*', refuseCrossSiteWrites);
    for (const name of CHAT_SERVER_PATHS) {
        site.all(`/${name}/*`, c => chat.fetch(c.req.raw));
    }
    site.all('*', async c => (await appRoutes).fetch(c.req.raw, c.env));
    // Keeps Node's own `Response`, which throws when an invalid answer is created, not when it is sent.
    const options = {overrideGlobalObjects: false};
    host.on('request', getRequestListener(site.fetch as Parameters<typeof getRequestListener>[0], options));
    host.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
        // Without a listener, a connection that breaks off would end the process.
        socket.on('error', () => socket.destroy());
        if (!isForChatServer(request.url)) {
            // In development, the second listener is the reload socket.
            if (host.listenerCount('upgrade') === 1) {
                socket.destroy();
            }
            return;
        }
        if (request.headers.origin && !isSameOrigin(request.headers)) {
            socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
            return;
        }
        try {
            backend.upgrade(request, socket, head);
        } catch {
            socket.destroy();
        }
    });
    await appRoutes;

    return {
        url: localUrl(hostname, (host.address() as AddressInfo).port),
        async close() {
            const closed = new Promise(resolve => host.close(resolve));
            await backend.close();
            for (const socket of connections) {
                socket.destroy();
            }
            await closed;
        },
    };
}
