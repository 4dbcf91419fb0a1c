/*
 * The host: one HTTP server for the app and its chat server, because cookies and pictures work only within one origin.
 * `startHost` is the place to start reading. `main.ts` parses the options of `npm start` and calls it.
 */

import {createServer, type IncomingMessage, type ServerResponse} from 'node:http';
import type {AddressInfo, Socket} from 'node:net';
import type {Duplex} from 'node:stream';
import {getRequestListener, type HttpBindings} from '@hono/node-server';
import {Hono} from 'hono';
import {compress} from 'hono/compress';
import {createMiddleware} from 'hono/factory';
import {localUrl} from './addresses';
import {type AppSource, serveBuild} from './app_source';
import {createChatProxy} from './chat_proxy';
import {createLimitedLog} from './log';
import {addPluginPageHeaders} from './plugin_page_headers';
import {getPublicOrigin, isSameOrigin} from './public_origin';
import {refuseUpgrade} from './refuse_upgrade';
import {CALLBACK, replaceCallbackRedirect, sendCallbackPage} from './sign_on_callback';

/** Handles the requests for the chat server: the bundled server in this process, or a proxy for another one. */
export interface ChatBackend {
    /** The request's URL begins with the public address. `peer` is the IP address that has sent the request. */
    fetch: (request: Request, peer?: string) => Response | Promise<Response>;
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
    /** The origin at which users open the app. By default, each request's headers tell it. */
    publicUrl?: string;
    /** The files of the last build by default. */
    app?: AppSource;
}

export interface Host {
    url: string;
    /** Resolves once the app can be served. Rejects if it can't be built. Requests for the app wait until then. */
    ready: Promise<unknown>;
    /**
     * Accepts no more connections, closes the chat server and its websockets, and resolves when everything has ended.
     * Breaks off requests that take longer than `maxWaitMs`, which is 0 by default.
     */
    close: (maxWaitMs?: number) => Promise<void>;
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
    const {origin, 'sec-fetch-site': site} = c.req.header();
    const isCrossSite = site ? site !== 'same-origin' : origin !== undefined && !isSameOrigin(origin, c.req.url);
    if (isCrossSite && !['GET', 'HEAD', 'OPTIONS'].includes(c.req.method)) {
        return c.json({id: 'host.foreign_page', message: 'Another site sent this request.', status_code: 403}, 403);
    }
    await next();
});

const logRefusal = createLimitedLog();

/** Explains why a page can't connect. */
function reportRefusal(origin: string, publicOrigin: string): void {
    const advice = `If users open the app there, start with "--url ${origin}".`;
    logRefusal(`Refused a connection from ${origin}, because the app is at ${publicOrigin}. ${advice}`);
}

/**
 * Creates the routes of the chat server. Answers with the user's data must not stay in the browser's cache. The app's
 * own requests bypass the cache by themselves, and read "Cache-Control" as the sign of an outdated answer.
 */
function createChatRoutes(backend: ChatBackend) {
    const routes = new Hono<{Bindings: HttpBindings}>();
    routes.use(compress(), async (c, next) => {
        await next();
        c.header('X-Content-Type-Options', 'nosniff');
        if (!c.req.header('X-Requested-With')) {
            c.header('Cache-Control', 'no-store');
        }
    });
    routes.all('*', async c => {
        const answer = await backend.fetch(c.req.raw, c.env.incoming.socket.remoteAddress);
        return replaceCallbackRedirect(answer, c.req.url);
    });
    return routes;
}

/**
 * Starts the HTTP server that serves the app and passes requests on to the chat server. Throws if the port is taken.
 */
export async function startHost({
    server,
    port = 0,
    hostname = 'localhost',
    publicUrl,
    app = serveBuild(),
}: HostOptions): Promise<Host> {
    const backend = typeof server === 'string' ? createChatProxy(server) : server;
    const host = createServer();
    // Node's own limit of five minutes would cut off videos on slow lines. An hour is enough for 100 MB at 250 kbit/s.
    host.requestTimeout = 3_600_000;
    const connections = new Set<Socket>();
    host.on('connection', socket => {
        connections.add(socket);
        socket.once('close', () => connections.delete(socket));
    });
    await new Promise<void>((resolve, reject) => {
        host.once('error', reject);
        // When a chat server restarts, all apps connect again at once. Node's own limit of 511 would refuse many of them.
        host.listen({port, host: hostname, backlog: 4096}, resolve);
    });

    const site = new Hono<{Bindings: HttpBindings}>();
    const chat = createChatRoutes(backend);
    const appRoutes = app(host);
    // Not for the other paths, because identity providers send forms there.
    site.use('/api/*', refuseCrossSiteWrites);
    site.use('/plugins/*', refuseCrossSiteWrites, addPluginPageHeaders);
    for (const name of CHAT_SERVER_PATHS) {
        site.all(`/${name}/*`, c => chat.fetch(c.req.raw, c.env));
    }
    // The service worker serves opened files. But browsers save them by loading them again, without the service worker.
    site.get('/assets/opened/:id{\\w+}/:name', c => c.redirect(`/api/v4/files/${c.req.param('id')}?download=1`));
    site.get(CALLBACK, c => sendCallbackPage(c.req.url));
    site.all('*', async c => (await appRoutes).fetch(c.req.raw, c.env));
    // Keeps Node's own `Response`, which throws when an invalid answer is created, not when it is sent.
    const options = {overrideGlobalObjects: false};
    const handleRequest = getRequestListener(site.fetch as Parameters<typeof getRequestListener>[0], options);
    const getOrigin = ({headers}: IncomingMessage) => publicUrl ?? getPublicOrigin(headers);
    host.on('request', (request: IncomingMessage, response: ServerResponse) => {
        // The chat server's links, redirects and cookies follow the URL of the request.
        if (request.url?.startsWith('/') && isForChatServer(request.url)) {
            request.url = getOrigin(request) + request.url;
        }
        // Node's own function encodes headers once more, which garbles file names such as "Grüße.pdf".
        response.flushHeaders = () => response.write(new Uint8Array());
        return handleRequest(request, response);
    });
    host.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
        // Without a listener, a connection that breaks off would end the process.
        socket.on('error', () => socket.destroy());
        if (!isForChatServer(request.url)) {
            // In development, the second listener is the reload socket.
            if (host.listenerCount('upgrade') === 1) {
                refuseUpgrade(socket, '404 Not Found');
            }
            return;
        }
        const {origin} = request.headers;
        if (origin && !isSameOrigin(origin, getOrigin(request))) {
            reportRefusal(origin, getOrigin(request));
            refuseUpgrade(socket, '403 Forbidden');
            return;
        }
        try {
            backend.upgrade(request, socket, head);
        } catch {
            refuseUpgrade(socket, '400 Bad Request');
        }
    });

    return {
        url: localUrl(hostname, (host.address() as AddressInfo).port),
        ready: appRoutes,
        async close(maxWaitMs = 0) {
            const closed = new Promise(resolve => host.close(resolve));
            await backend.close();
            // Connections stay open after a request, for the next one.
            const closingIdle = setInterval(() => host.closeIdleConnections(), 100);
            const breakingOff = setTimeout(() => {
                for (const socket of connections) {
                    socket.destroy();
                }
            }, maxWaitMs);
            await closed;
            clearInterval(closingIdle);
            clearTimeout(breakingOff);
        },
    };
}
