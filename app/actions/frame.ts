import {logError} from '@/actions/server/errors';
import {logout} from '@/actions/session/logout';
import type {Client} from '@/client/client';
import {ServerRequestError} from '@/model/server_error';
import {type Action, type ActionPayloads, type ActionType, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {type Patience, retry} from '@/utils/retry';

/** What every domain action resolves to. It never throws: callers look for `error`. */
export type ActionResult<T = true> = {data: T; error?: undefined} | {data?: undefined; error: unknown};

export type AsyncAction<T = true> = Thunk<Promise<ActionResult<T>>>;

const UNAUTHORIZED = 401;

/** Only the path tells: a server may well be called "login.example.org". */
const isLoginRoute = (url: string) => url.replace(/^[a-z]+:\/\/[^/]*/i, '').includes('/login');

/**
 * Whether the server no longer accepts the session, as opposed to a sign-in. Requests that run side by side are all
 * refused, but only the first answer finds the session's token still in use.
 */
export const isSessionExpired = (error: unknown, client: Client): error is ServerRequestError =>
    error instanceof ServerRequestError &&
    error.status_code === UNAUTHORIZED &&
    !isLoginRoute(error.url) &&
    client.getToken() !== '';

export const forceLogoutIfNecessary =
    (error: unknown): Thunk =>
    (dispatch, getState, {client}) => {
        if (getCurrentUserId(getState()) && isSessionExpired(error, client)) {
            dispatch(logout(false, error.message));
        }
    };

type Accepting<Payload> = {[A in ActionType]: Payload extends ActionPayloads[A] ? A : never}[ActionType];
type StepType = Accepting<{data: null}>;
type FailureType = Accepting<{error: unknown}>;

interface FailureReport {
    onFailure?: FailureType;
    /** False where a refused session fails the action and no more. */
    signsOut?: boolean;
}

/** What is due after a failed call, whatever the action goes on to do. */
export const reportFailure =
    (error: unknown, {onFailure, signsOut = true}: FailureReport = {}): Thunk<{error: unknown}> =>
    dispatch => {
        if (signsOut) {
            dispatch(forceLogoutIfNecessary(error));
        }
        if (onFailure) {
            dispatch({type: onFailure, error} as Action);
        }
        dispatch(logError(error));
        return {error};
    };

/** One call to the server, whose failure concerns the caller alone. */
export const quietCall =
    <T>(call: (client: Client) => Promise<T>): AsyncAction<T> =>
    async (_dispatch, _getState, {client}) => {
        try {
            return {data: await call(client)};
        } catch (error) {
            return {error};
        }
    };

/** Tries again after a failure: straight away and a few times, unless told otherwise. */
export const insist =
    <T>(action: AsyncAction<T>, patience?: Patience): AsyncAction<T> =>
    dispatch => {
        const attempt = async () => {
            const {data, error} = await dispatch(action);
            if (!data) {
                throw error;
            }
            return data;
        };
        return dispatch(quietCall(() => retry(attempt, patience)));
    };

/** One call to the server, its failure reported. */
export const serverCall =
    <T>(call: (client: Client) => Promise<T>, report?: FailureReport): AsyncAction<T> =>
    async dispatch => {
        const result = await dispatch(quietCall(call));
        return result.error ? dispatch(reportFailure(result.error, report)) : result;
    };

interface BoundCall<T> extends FailureReport {
    clientFunc: (client: Client) => Promise<T>;
    onRequest?: StepType;
    /** A name with "SUCCESS" in it ends the request, any other stores the answer. */
    onSuccess?: Accepting<{data: T}> | StepType | Array<Accepting<{data: T}> | StepType>;
}

/** The action that most of the server's operations need: call, store the answer. */
export const bindClientFunc =
    <T>({clientFunc, onRequest, onSuccess = [], ...report}: BoundCall<T>): AsyncAction<T> =>
    async dispatch => {
        if (onRequest) {
            dispatch({type: onRequest, data: null} as Action);
        }
        const result = await dispatch(serverCall(clientFunc, report));
        if (!result.error && onSuccess.length) {
            const records = [onSuccess]
                .flat()
                .map(type => ({type, data: type.includes('SUCCESS') ? null : result.data}));
            dispatch(batchActions(records as Action[]));
        }
        return result;
    };
