import {constants, existsSync} from 'node:fs';
import {access, readFile} from 'node:fs/promises';
import type {Server} from 'node:http';
import {join, resolve} from 'node:path';
import type {HttpBindings} from '@hono/node-server';
import {serveStatic} from '@hono/node-server/serve-static';
import {RESPONSE_ALREADY_SENT} from '@hono/node-server/utils/response';
import {Hono} from 'hono';
import {compress} from 'hono/compress';
import {etag} from 'hono/etag';
import {getContentSecurityPolicy} from './content_security_policy';
import {UserError} from './options';

type App = Hono<{Bindings: HttpBindings}>;

/** Creates the routes that serve the app's files. In development, the HTTP server also carries the reload socket. */
export type AppSource = (host: Server) => Promise<App>;

/**
 * Serves the files of a build. Browsers cache files with a hash in their name for good, and ask for all others each
 * time. Pages at unknown paths get the app, which opens links by itself.
 */
export const serveBuild =
    (root = 'build'): AppSource =>
    async () => {
        const policy = getContentSecurityPolicy(
            await readFile(join(root, 'index.html'), 'utf8').catch(() => undefined),
        );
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
        // Source maps are only for those who read crash reports.
        app.get('/:path{.+\\.map}', c => c.notFound());
        app.get('/assets/*', serveStatic({root, precompressed: true}));
        app.use(compress(), etag());
        const page = serveStatic({root, path: 'index.html'});
        app.get('*', serveStatic({root}));
        app.get('*', (c, next) => (c.req.header('Accept')?.includes('text/html') ? page(c, next) : next()));
        return app;
    };

/** Builds the app if its sources have changed since the last build, and serves the build. */
export const buildAndServe: AppSource = async host => {
    const {isBuildCurrent} = await import('../vite/input_hash');
    if (!isBuildCurrent()) {
        await access(existsSync('build') ? 'build' : '.', constants.W_OK).catch(() => {
            throw new UserError(
                `The app has to be built, but you may not write into ${resolve('build')}. Run "npm run build" as a user who may.`,
            );
        });
        console.info('Building the app. This takes a few seconds, and again only after changes.');
        const {build} = await import('vite');
        // Vite's own loader writes into `node_modules`, where a service's user usually may not.
        await build({logLevel: 'warn', configLoader: 'native'});
    }
    return serveBuild()(host);
};

/** Serves the app from its sources, and reloads the page when they change. */
export const serveSources: AppSource = async host => {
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
