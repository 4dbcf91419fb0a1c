import {readFile} from 'node:fs/promises';
import type {Server} from 'node:http';
import {join} from 'node:path';
import type {HttpBindings} from '@hono/node-server';
import {serveStatic} from '@hono/node-server/serve-static';
import {RESPONSE_ALREADY_SENT} from '@hono/node-server/utils/response';
import {Hono} from 'hono';
import {compress} from 'hono/compress';
import {etag} from 'hono/etag';
import {pagePolicy} from './page_policy';

type App = Hono<{Bindings: HttpBindings}>;

/** Makes what answers with the app's files. It may use the host's server for sockets of its own. */
export type AppSource = (host: Server) => Promise<App>;

/** Files whose names change with their content are kept for good, all others are asked for each time. */
export const builtApp =
    (root = 'build'): AppSource =>
    async () => {
        const policy = pagePolicy(await readFile(join(root, 'index.html'), 'utf8').catch(() => undefined));
        const app: App = new Hono();
        app.use(async (c, next) => {
            await next();
            const isPage = c.res.headers.get('Content-Type')?.startsWith('text/html');
            const isHashed = c.res.ok && !isPage && c.req.path.startsWith('/assets/');
            c.header('Cache-Control', isHashed ? 'public, max-age=31536000, immutable' : 'no-cache');
            c.header('X-Content-Type-Options', 'nosniff');
            if (isPage) {
                c.header('Content-Security-Policy', policy);
            }
        });
        // Shares of other apps only get here if the service worker is missing. The share page then shows an error.
        app.post('/share.html', c => c.redirect('/share.html', 303));
        app.get('/assets/*', serveStatic({root, precompressed: true}));
        app.use(compress(), etag());
        const page = serveStatic({root, path: 'index.html'});
        app.get('*', serveStatic({root}));
        app.get('*', (c, next) => (c.req.header('Accept')?.includes('text/html') ? page(c, next) : next()));
        return app;
    };

export const newlyBuiltApp: AppSource = async host => {
    const {isBuilt} = await import('../vite/inputs');
    if (!isBuilt()) {
        console.info('Building the app. This takes a few seconds, and again only after changes.');
        const {build} = await import('vite');
        await build({logLevel: 'warn'});
    }
    return builtApp()(host);
};

/** The app from its sources, reloaded as they change. */
export const appInDevelopment: AppSource = async host => {
    const {createServer} = await import('vite');
    const vite = await createServer({server: {middlewareMode: {server: host}, hmr: {server: host}}});
    host.on('close', () => vite.close());
    const app: App = new Hono();
    app.all('*', ({env}) => {
        vite.middlewares(env.incoming, env.outgoing);
        return RESPONSE_ALREADY_SENT;
    });
    return app;
};
