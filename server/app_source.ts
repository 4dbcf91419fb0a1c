import type {RequestListener, Server} from 'node:http';
import {getRequestListener} from '@hono/node-server';
import {serveStatic} from '@hono/node-server/serve-static';
import {Hono} from 'hono';
import {compress} from 'hono/compress';
import {etag} from 'hono/etag';

/** Makes what answers with the app's files. It may use the host's server for sockets of its own. */
export type AppSource = (host: Server) => Promise<RequestListener>;

/** Files whose names change with their content are kept for good, all others are asked for each time. */
export const builtApp =
    (root = 'build'): AppSource =>
    async () => {
        const files = new Hono();
        files.use(compress(), etag());
        files.use(async (c, next) => {
            await next();
            const isHashed = c.res.ok && c.req.path.startsWith('/assets/');
            c.header('Cache-Control', isHashed ? 'public, max-age=31536000, immutable' : 'no-cache');
        });
        const page = serveStatic({root, path: 'index.html'});
        files.get('*', serveStatic({root}));
        files.get('*', (c, next) => (c.req.header('Accept')?.includes('text/html') ? page(c, next) : next()));
        return getRequestListener(files.fetch);
    };

export const newlyBuiltApp: AppSource = async host => {
    const {build} = await import('vite');
    await build({logLevel: 'warn'});
    return builtApp()(host);
};

/** The app from its sources, reloaded as they change. */
export const appInDevelopment: AppSource = async host => {
    const {createServer} = await import('vite');
    const vite = await createServer({server: {middlewareMode: {server: host}, hmr: {server: host}}});
    host.on('close', () => vite.close());
    return vite.middlewares;
};
