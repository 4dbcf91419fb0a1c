import {type Context, Hono} from 'hono';
import {matchedRoutes} from 'hono/route';
import {authenticate} from './authenticate';
import type {Chat} from './chat';
import {versionId} from './config';
import type {Testing} from './controls';
import {ApiError, refusal} from './errors';
import type {Api, Env, Routes} from './http';
import {openRoutes, pages, pluginRoutes, routes} from './routes';

const CLUSTER_ID = 'halvane-1';
const METHODS = ['GET', 'POST', 'PUT', 'DELETE'];

const isHandler = (route: {method: string}) => route.method !== 'ALL';

/** The HTTP interface as a whole: what every answer has in common, and the resources' routes. */
export function createApi(chat: Chat, testing?: Testing): Api {
    const app = new Hono<Env>();

    const noSuchRoute = (c: Context) => {
        const isKnownPath = METHODS.some(method =>
            app.router.match(method, c.req.path)[0].some(([[, route]]) => isHandler(route)),
        );
        return isKnownPath
            ? new ApiError(405, 'api.context.405.app_error', 'This address does not take the method.')
            : new ApiError(404, 'api.context.404.app_error', 'Sorry, we could not find the page.');
    };

    app.onError((error, c) => {
        const refused = refusal(error);
        return c.json(refused, refused.status);
    });

    app.use(async (c, next) => {
        c.header('X-Version-Id', versionId(chat.db.config));
        c.header('X-Cluster-Id', CLUSTER_ID);
        if (!matchedRoutes(c).some(isHandler)) {
            throw noSuchRoute(c);
        }
        await next();
    });

    if (testing) {
        app.use(testing.disturbances.middleware);
        testing.routes(app, chat);
    }

    const api = app.basePath('/api/v4');
    const plugins = app.basePath('/plugins');
    const lay = (target: Api, list: Routes[]) => {
        for (const routesOf of list) {
            routesOf(target, chat);
        }
    };
    lay(app, pages);
    lay(api, openRoutes);
    api.use(authenticate(chat));
    plugins.use(authenticate(chat));
    lay(api, routes);
    lay(plugins, pluginRoutes);
    return app;
}
