import {createServer, type IncomingMessage} from 'node:http';
import type {AddressInfo, Socket} from 'node:net';
import type {Duplex} from 'node:stream';
import {getRequestListener, type HttpBindings} from '@hono/node-server';
import {Hono} from 'hono';
import {compress} from 'hono/compress';
import {createMiddleware} from 'hono/factory';
import {urlOf} from './addresses';
import {type AppSource, builtApp} from './app_source';
import {isOwnPage} from './own_page';
import {remoteChat} from './remote_chat';
import {handBackToApp} from './sign_on_callback';

/** What answers for the chat server: the bundled one in this process, or one elsewhere. */
export interface ChatBackend {
    fetch: (request: Request) => Response | Promise<Response>;
    upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => void;
    close: () => unknown;
}

export interface HostOptions {
    /** The chat server, or its address. */
    server: ChatBackend | string;
    /** Any free port when it is left out. */
    port?: number;
    hostname?: string;
    app?: AppSource;
}

export interface Host {
    url: string;
    close: () => Promise<void>;
}

/** The rest belongs to the app. The last three are pages of single sign-on. */
const CHAT_SERVER_PATHS = ['api', 'plugins', 'oauth', 'login', 'signup'];

function isForServer(url = ''): boolean {
    const {pathname} = URL.canParse(url, 'http://host') ? new URL(url, 'http://host') : {pathname: ''};
    return CHAT_SERVER_PATHS.includes(pathname.split('/')[1] ?? '');
}

/**
 * Refuses changes that a page of another site sends in the user's name. Programs other than browsers send neither header;
 * browsers send "Sec-Fetch-Site" over https only.
 */
const refuseForeignPages = createMiddleware(async (c, next) => {
    const {origin, 'sec-fetch-site': site, ...headers} = c.req.header();
    const isForeign = site ? site !== 'same-origin' : origin !== undefined && !isOwnPage({...headers, origin});
    if (isForeign && !['GET', 'HEAD', 'OPTIONS'].includes(c.req.method)) {
        return c.json({id: 'host.foreign_page', message: 'Another site sent this request.', status_code: 403}, 403);
    }
    await next();
});

/**
 * The chat server's part of the origin. Nothing of a user may stay in the browser's cache. The app's own requests see to
 * that themselves: to them, "Cache-Control" marks an answer that may be old.
 */
function chatRoutes(backend: ChatBackend) {
    const routes = new Hono();
    routes.use(compress(), async (c, next) => {
        await next();
        c.header('X-Content-Type-Options', 'nosniff');
        if (!c.req.header('X-Requested-With')) {
            c.header('Cache-Control', 'no-store');
        }
    });
    routes.all('*', async c => handBackToApp(await backend.fetch(c.req.raw), c.req.url));
    return routes;
}

/** One origin for the app and its chat server, since pictures and cookies know no other. */
export async function startHost({
    server,
    port = 0,
    hostname = 'localhost',
    app = builtApp(),
}: HostOptions): Promise<Host> {
    const backend = typeof server === 'string' ? remoteChat(server) : server;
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
    const chat = chatRoutes(backend);
    const appRoutes = app(host);
    /* Identity providers send their forms to the other paths. */
    site.use('/api/*', refuseForeignPages);
    site.use('/plugins/*', refuseForeignPages);
    for (const name of CHAT_SERVER_PATHS) {
        site.all(`/${name}/*`, c => chat.fetch(c.req.raw));
    }
    site.all('*', async c => (await appRoutes).fetch(c.req.raw, c.env));
    // With the platform's own classes, an answer that can't be passed on fails where it is made.
    const options = {overrideGlobalObjects: false};
    host.on('request', getRequestListener(site.fetch as Parameters<typeof getRequestListener>[0], options));
    host.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
        // A connection that breaks off has nobody left to be told.
        socket.on('error', () => socket.destroy());
        if (!isForServer(request.url)) {
            // In development, the page's reload listens too.
            if (host.listenerCount('upgrade') === 1) {
                socket.destroy();
            }
            return;
        }
        if (request.headers.origin && !isOwnPage(request.headers)) {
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
        url: urlOf(hostname, (host.address() as AddressInfo).port),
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
