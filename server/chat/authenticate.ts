import {getCookie} from 'hono/cookie';
import {createMiddleware} from 'hono/factory';
import type {Chat} from './chat';
import {ApiError} from './errors';
import type {Ctx, Env} from './http';
import {findSession} from './rules/users/sessions';

/** The cookie with the session's token, for requests without headers of our own: pictures, videos and downloads. */
export const SESSION_COOKIE = 'HVAUTHTOKEN';
export const CSRF_COOKIE = 'HVCSRF';

const createExpiredError = () =>
    new ApiError(401, 'api.context.session_expired.app_error', 'Invalid or expired session, please login again.');

export const parseBearerToken = (authorization: string | undefined): string | undefined =>
    authorization?.match(/^bearer (.+)$/i)?.[1];

const getBearerToken = (c: Ctx) => parseBearerToken(c.req.header('Authorization'));

/** Reads the token from the "Authorization" header, or else from the cookie. */
export const getSessionToken = (c: Ctx): string | undefined => getBearerToken(c) ?? getCookie(c, SESSION_COOKIE);

/**
 * Refuses requests without a valid session. Gives the routes its `session` and `user`, and updates its
 * `last_activity_at`. Browsers also add cookies to requests from other sites, so a write with only a cookie needs the
 * CSRF token, too, which only our own pages can read.
 */
export const authenticate = (chat: Chat) =>
    createMiddleware<Env>(async (c, next) => {
        const session = findSession(chat, getSessionToken(c));
        const user = session && chat.db.users.get(session.user_id);
        if (!user || user.delete_at) {
            throw createExpiredError();
        }
        const isRead = c.req.method === 'GET' || c.req.method === 'HEAD';
        if (!getBearerToken(c) && !isRead && c.req.header('X-CSRF-Token') !== session.csrf) {
            throw createExpiredError();
        }
        c.set('session', session);
        c.set('user', user);
        session.last_activity_at = chat.clock();
        await next();
    });
