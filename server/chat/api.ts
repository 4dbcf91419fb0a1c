import {type Context, Hono} from 'hono';
import {matchedRoutes} from 'hono/route';
import {authenticate} from './authenticate';
import type {Chat} from './chat';
import {getVersionId} from './config';
import type {TestSupport} from './controls';
import {ApiError, toApiError} from './errors';
import type {Api, Env, Routes} from './http';
import {pages, pluginRoutes, publicRoutes, routes} from './routes';

const CLUSTER_ID = 'halvane-1';
const METHODS = ['GET', 'POST', 'PUT', 'DELETE'];

/** Middleware is registered for all methods, a handler for one. */
const isHandler = (route: {method: string}) => route.method !== 'ALL';

/**
 * Creates the HTTP API of a chat server: common headers and errors, authentication, and the routes of `routes.ts`. With
 * `testing`, tests can make its calls fail.
 */
export function createApi(chat: Chat, testing?: TestSupport): Api {
    const app = new Hono<Env>();

    const createRouteError = (c: Context) => {
        const isKnownPath = METHODS.some(method =>
            app.router.match(method, c.req.path)[0].some(([[, route]]) => isHandler(route)),
        );
        return isKnownPath
            ? new ApiError(405, 'api.context.405.app_error', 'This address does not take the method.')
            : new ApiError(404, 'api.context.404.app_error', 'Sorry, we could not find the page.');
    };

    app.onError((error, c) => {
        const apiError = toApiError(error);
        return c.json(apiError, apiError.status);
    });

    app.use(async (c, next) => {
        c.header('X-Version-Id', getVersionId(chat.db.config));
        c.header('X-Cluster-Id', CLUSTER_ID);
        if (!matchedRoutes(c).some(isHandler)) {
            throw createRouteError(c);
        }
        await next();
        // Node.js adds a time that can be old while the server is busy. Clients compare it with the times of records.
        c.header('Date', new Date().toUTCString());
    });

    if (testing) {
        app.use(testing.faults.middleware);
        testing.routes(app, chat);
    }

    const api = app.basePath('/api/v4');
    const plugins = app.basePath('/plugins');
    const addRoutes = (target: Api, modules: Routes[]) => {
        for (const add of modules) {
            add(target, chat);
        }
    };
    addRoutes(app, pages);
    addRoutes(api, publicRoutes);
    api.use(authenticate(chat));
    plugins.use(authenticate(chat));
    addRoutes(api, routes);
    addRoutes(plugins, pluginRoutes);
    return app;
}
