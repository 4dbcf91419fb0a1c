import {TOKEN_IN_COOKIE} from '@platform/credentials';
import type {Client} from '@/client/client';
import {isUnauthorized, type ServerRequestError, serverErrorId} from '@/model/server_error';
import type {UserRecord} from '@/model/users/types';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {logout} from './logout';

const SESSION_EXPIRED = 'api.context.session_expired.app_error';

/** Checks the path only: a server may have the host name "login.example.org". */
const isLoginRoute = (url: string) => url.replace(/^[a-z]+:\/\/[^/]*/i, '').includes('/login');

/**
 * Whether the server has rejected the session. A 401 from a login route means a wrong password. Parallel requests may
 * all fail; only the first one finds the client with a token, as `logout` removes it.
 */
export const isSessionExpired = (error: unknown, client: Client): error is ServerRequestError =>
    isUnauthorized(error) && !isLoginRoute(error.url) && client.getToken() !== '';

/**
 * Whether the server has answered for another user than the stored one. If so, the app starts again as that user. This
 * can happen because all tabs share the session cookie.
 */
export const isOtherUser =
    ({id}: UserRecord): Thunk<boolean> =>
    (_dispatch, getState, {events}) => {
        const storedId = getCurrentUserId(getState());
        const isOther = storedId !== '' && storedId !== id;
        if (isOther) {
            events.emit('USER_CHANGED', id);
        }
        return isOther;
    };

/**
 * Whether the session cookie is still valid. The server refuses writes after somebody has signed in in another tab,
 * until this one uses the CSRF token of the new session.
 */
const hasValidCookie =
    (): Thunk<Promise<boolean>> =>
    async (dispatch, _getState, {client}) => {
        await client.setCSRFFromCookie(client.getUrl());
        try {
            dispatch(isOtherUser(await client.getMe()));
            return true;
        } catch (error) {
            return !isSessionExpired(error, client);
        }
    };

/**
 * Signs the user out when a failed request shows that the session has expired. `isLoadingUser` stands for the requests
 * that load the user: there may be no current user yet, and the server is not told.
 */
export const forceLogoutIfNecessary =
    (error: unknown, isLoadingUser = false): Thunk<Promise<void>> =>
    async (dispatch, getState, {client}) => {
        if (
            (isLoadingUser || getCurrentUserId(getState())) &&
            isSessionExpired(error, client) &&
            !(client.getToken() === TOKEN_IN_COOKIE && (await dispatch(hasValidCookie())))
        ) {
            dispatch(logout(isLoadingUser, error.message));
        }
    };

/** Whether the error says no more than that the session has expired. The error log leaves it out. */
export const isSessionExpiredError = (error: unknown): boolean => serverErrorId(error) === SESSION_EXPIRED;
