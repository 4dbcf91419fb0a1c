import type {Client} from '@/client/client';
import {ServerRequestError, serverErrorId} from '@/model/server_error';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {logout} from './logout';

const UNAUTHORIZED = 401;
const SESSION_EXPIRED = 'api.context.session_expired.app_error';

/** Checks the path only: a server may have the host name "login.example.org". */
const isLoginRoute = (url: string) => url.replace(/^[a-z]+:\/\/[^/]*/i, '').includes('/login');

/**
 * Whether the server has rejected the session. A 401 from a login route means a wrong password. Parallel requests may all
 * fail; only the first one finds the client with a token, as `logout` removes it.
 */
export const isSessionExpired = (error: unknown, client: Client): error is ServerRequestError =>
    error instanceof ServerRequestError &&
    error.status_code === UNAUTHORIZED &&
    !isLoginRoute(error.url) &&
    client.getToken() !== '';

/**
 * Signs the user out when a failed request shows that the session has expired. `isLoadingUser` stands for the requests that
 * load the user: there may be no current user yet, and the server is not told.
 */
export const forceLogoutIfNecessary =
    (error: unknown, isLoadingUser = false): Thunk =>
    (dispatch, getState, {client}) => {
        if ((isLoadingUser || getCurrentUserId(getState())) && isSessionExpired(error, client)) {
            dispatch(logout(isLoadingUser, error.message));
        }
    };

/** Whether the error says no more than that the session has expired. The error log leaves it out. */
export const isSessionExpiredError = (error: unknown): boolean => serverErrorId(error) === SESSION_EXPIRED;
