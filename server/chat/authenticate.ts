import {getCookie} from 'hono/cookie';
import {createMiddleware} from 'hono/factory';
import type {Chat} from './chat';
import {ApiError} from './errors';
import type {Ctx, Env} from './http';
import {findSession} from './rules/users/sessions';

/** The cookie that carries the session where a page cannot set headers: pictures, videos, downloads. */
export const SESSION_COOKIE = 'HVAUTHTOKEN';
export const CSRF_COOKIE = 'HVCSRF';

const expired = () =>
    new ApiError(401, 'api.context.session_expired.app_error', 'Invalid or expired session, please login again.');

export const bearerToken = (authorization: string | undefined): string | undefined =>
    authorization?.match(/^bearer (.+)$/i)?.[1];

const bearerOf = (c: Ctx) => bearerToken(c.req.header('Authorization'));

export const tokenOf = (c: Ctx): string | undefined => bearerOf(c) ?? getCookie(c, SESSION_COOKIE);

/**
 * Lets only requests of signed-in users pass. A browser adds cookies to requests that other sites make, so a write
 * that has nothing but a cookie must also name the token that only our own pages can read.
 */
export const authenticate = (chat: Chat) =>
    createMiddleware<Env>(async (c, next) => {
        const session = findSession(chat, tokenOf(c));
        const user = session && chat.db.users.get(session.user_id);
        if (!user || user.delete_at) {
            throw expired();
        }
        const isRead = c.req.method === 'GET' || c.req.method === 'HEAD';
        if (!bearerOf(c) && !isRead && c.req.header('X-CSRF-Token') !== session.csrf) {
            throw expired();
        }
        c.set('session', session);
        c.set('user', user);
        session.last_activity_at = chat.clock();
        await next();
    });
