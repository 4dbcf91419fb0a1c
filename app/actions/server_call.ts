/*
 * Domain actions: what the app does, mostly with a call to the server.
 *
 * A domain action is a function that returns an `AsyncAction`. Dispatching it never throws: it resolves to `{data}` or
 * to `{error}`. Most actions call the server once and store the response:
 *
 *     export const getTeam = (teamId: string) =>
 *         bindClientFunc<TeamRecord>({
 *             clientFunc: client => client.getTeam(teamId),
 *             onSuccess: 'RECEIVED_TEAM',
 *         });
 *
 * An action that does more is written out:
 *
 *     export const removeMember =
 *         (teamId: string, userId: string): AsyncAction =>
 *         async dispatch => {
 *             const {error} = await dispatch(callServer(client => client.removeFromTeam(teamId, userId)));
 *             if (error) {
 *                 return {error};
 *             }
 *             dispatch({type: 'REMOVE_MEMBER_FROM_TEAM', data: {team_id: teamId, user_id: userId}});
 *             return {data: true};
 *         };
 *
 * Which function fits:
 *
 * | to                                                 | use                                             |
 * |----------------------------------------------------|-------------------------------------------------|
 * | call the server once                               | `callServer(client => client.getTeam(id))`      |
 * | … and dispatch actions with the response           | `bindClientFunc({clientFunc, onSuccess})`       |
 * | repeat a failed request, at most three times       | `withRetry(request)`                            |
 * | … but only after network errors                    | `withRetry(request, IF_LOST)`                   |
 * | … until the server accepts or refuses it           | `withRetry(request, untilAnswered())`           |
 * | load what a websocket event refers to              | `loadForEvent(request)`                         |
 * | load what a screen shows                           | `useLoad(load)`, `startLoad(load)` in actions   |
 * | change the store at once, and undo it on failure   | `updateOptimistically(change, request, undo)`   |
 * | send a request only after earlier ones have ended  | `runInQueue(queue, request)`                    |
 * | show an alert if an action fails                   | `tellFailure(action)`                           |
 *
 * Actions named `get…`, `fetch…` or `load…` all request data from the server. Selectors can have the same names: they
 * read the store, and their first argument is the state.
 */
import {logError} from '@/actions/server/errors';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import type {Client} from '@/client/client';
import type {MessageId} from '@/i18n/messages';
import {isNetworkError, isPermanentError} from '@/model/server_error';
import {type Action, type ActionPayloads, type ActionType, batchActions} from '@/store/actions';
import type {Thunk} from '@/store/store';
import {type RetryPolicy, retry} from '@/utils/retry';

export type ActionResult<T = true> = {data: T; error?: undefined} | {data?: undefined; error: unknown};

export type AsyncAction<T = true> = Thunk<Promise<ActionResult<T>>>;

/** The action types that accept the payload. */
type Accepting<Payload> = {[A in ActionType]: Payload extends ActionPayloads[A] ? A : never}[ActionType];
type StepType = Accepting<{data: null}>;
type FailureType = Accepting<{error: unknown}>;

/** Creates an action without data, such as `MY_TEAMS_REQUEST` or `MY_TEAMS_SUCCESS`. Sends no request. */
export const requestData = (type: StepType) => ({type, data: null}) as Action;

/** Creates the action that stores the response of a request. */
export const requestSuccess = <T>(type: Accepting<{data: T}>, data: T) => ({type, data}) as Action;

/** Creates the action that stores the error of a failed request. */
export const requestFailure = (type: FailureType, error: unknown) => ({type, error}) as Action;

interface FailureOptions {
    /** The action type that stores the error, such as `MY_TEAMS_FAILURE`. */
    onFailure?: FailureType;
    /** False keeps an expired session from signing the user out. */
    signsOut?: boolean;
}

interface CallOptions extends FailureOptions {
    /** False leaves a failure to the caller: it is not logged, and does not sign the user out. */
    report?: boolean;
}

/** Logs the error of a failed call, and signs the user out if the session has expired. */
export const reportFailure =
    (error: unknown, {onFailure, signsOut = true}: FailureOptions = {}): Thunk<{error: unknown}> =>
    dispatch => {
        if (signsOut) {
            dispatch(forceLogoutIfNecessary(error));
        }
        if (onFailure) {
            dispatch(requestFailure(onFailure, error));
        }
        dispatch(logError(error));
        return {error};
    };

/** Calls the server. A failure is logged and returned, and signs the user out if the session has expired. */
export const callServer =
    <T>(call: (client: Client) => Promise<T>, {report = true, ...options}: CallOptions = {}): AsyncAction<T> =>
    async (dispatch, _getState, {client}) => {
        try {
            return {data: await call(client)};
        } catch (error) {
            return report ? dispatch(reportFailure(error, options)) : {error};
        }
    };

/**
 * Repeats a request after network errors, overload and faults of the server: by default up to three times, without a
 * pause. The server may have received it, so it must be safe to repeat. A request that the server refuses isn't repeated.
 */
export const withRetry =
    <T>(request: AsyncAction<T>, {pause, ...policy}: RetryPolicy = {}): AsyncAction<T> =>
    dispatch => {
        const attempt = async () => {
            const {data, error} = await dispatch(request);
            if (!data) {
                throw error;
            }
            return data;
        };
        const pauseUnlessRefused = (failures: number, error: unknown) => {
            if (isPermanentError(error)) {
                throw error;
            }
            return pause?.(failures, error);
        };
        return dispatch(callServer(() => retry(attempt, {...policy, pause: pauseUnlessRefused}), {report: false}));
    };

/** The policy for `withRetry` that repeats a request only after network errors, which leave open whether it arrived. */
export const IF_LOST: RetryPolicy = {
    pause(_failures, error) {
        if (!isNetworkError(error)) {
            throw error;
        }
    },
};

/** Runs an action that the user has started, and shows an alert if it fails. Its `title` names the action. */
export const tellFailure =
    <T>(action: AsyncAction<T>, title?: MessageId): AsyncAction<T> =>
    async (dispatch, _getState, {tell}) => {
        const result = await dispatch(action);
        if (result.error) {
            tell({title, text: 'mobile.failed_network_action.title', error: result.error});
        }
        return result;
    };

interface BoundCall<T> extends FailureOptions {
    clientFunc: (client: Client) => Promise<T>;
    /** Dispatched before the call. */
    onRequest?: StepType;
    /** Dispatched with the response as `data`. Types with "SUCCESS" in their names get no data. */
    onSuccess?: Accepting<{data: T}> | StepType | Array<Accepting<{data: T}> | StepType>;
}

/** Calls the server, and dispatches the given actions before the call and with its response. */
export const bindClientFunc =
    <T>({clientFunc, onRequest, onSuccess = [], ...options}: BoundCall<T>): AsyncAction<T> =>
    async dispatch => {
        if (onRequest) {
            dispatch(requestData(onRequest));
        }
        const result = await dispatch(callServer(clientFunc, options));
        if (!result.error && onSuccess.length) {
            const records = [onSuccess]
                .flat()
                .map(type =>
                    type.includes('SUCCESS')
                        ? requestData(type as StepType)
                        : requestSuccess(type as Accepting<{data: T}>, result.data as T),
                );
            dispatch(batchActions(records));
        }
        return result;
    };
