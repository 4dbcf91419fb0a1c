import {crashReporter} from '@platform/crash_reporter';
import {appVersion, buildNumber} from '@platform/device';
import {ServerRequestError} from '@/model/server_error';
import type {Services} from '@/services';
import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';
import {type Action, type BatchedAction, DEFAULT_BATCH_NAME, isBatch} from './actions';
import {cleanUpState, tryCleanUpState} from './cleanup/clean_up_state';
import {BREADCRUMB_STORE_ACTION, captureMessage, LOGGER_SCRIPT_WARNING} from './crash_reporting';
import type {PersistedState} from './persistence/persisted_state';
import {getCurrentUrl} from './selectors/config';
import {getCurrentUserId} from './selectors/current';
import type {GlobalState} from './state';
import type {AppDispatch, AppStore, Thunk} from './store';

type PlainAction = Action | BatchedAction;
type StoreAccess = Pick<AppStore, 'dispatch' | 'getState'>;
export type Next = (action: PlainAction) => unknown;
export type Middleware = (store: StoreAccess) => (next: Next) => Next;

/** Returns a function that gives the number of the current session. The number changes when the user signs out. */
function createSessionCounter({getState}: StoreAccess): () => number {
    let session = 0;
    let hadUser = false;
    return () => {
        const hasUser = getCurrentUserId(getState()) !== '';
        if (hadUser && !hasUser) {
            session++;
        }
        hadUser = hasUser;
        return session;
    };
}

/**
 * Runs thunks. If a promise from a thunk rejects with an error from the server, the error is reported, and the promise
 * resolves to `{error}`. After the user who started it has signed out, a thunk can't dispatch any more, and every error
 * resolves to `{error}`.
 */
export const asyncActionMiddleware = (services: Services) => (store: StoreAccess) => {
    const getSession = createSessionCounter(store);
    return (next: Next) =>
        (action: PlainAction | Thunk<unknown>): unknown => {
            const session = getSession();
            if (typeof action !== 'function') {
                return next(action);
            }
            const dispatch = (inner: PlainAction | Thunk<unknown>): unknown => {
                if (getSession() === session) {
                    return store.dispatch(inner as PlainAction);
                }
                return typeof inner === 'function' ? Promise.resolve({error: new Error('The user has left.')}) : inner;
            };
            const result = action(dispatch as AppDispatch, store.getState, services);
            // After the user has signed out, a thunk may fail because its requests are refused.
            const onError = (error: unknown) => (getSession() === session ? returnServerError(error, store) : {error});
            return result instanceof Promise ? result.catch(onError) : result;
        };
};

/** Logs and returns an error from the server. Throws all other errors. */
function returnServerError(error: unknown, store: StoreAccess): {error: ServerRequestError} {
    if (!(error instanceof ServerRequestError)) {
        throw error;
    }
    const url = cleanUrlForLogging(getCurrentUrl(store.getState()), error.url);
    captureMessage(`Caught Client4 error "${error.message}" from "${url}"`, LOGGER_SCRIPT_WARNING, store);
    return {error};
}

const getTypeName = ({type}: {type?: string}) => type ?? 'undefined action';

const getBatchTypes = ({payload}: BatchedAction): Record<string, string> =>
    Object.fromEntries(payload.map((member, position) => [position, getTypeName(member)]));

/** Adds each action's type to the breadcrumbs of the next crash report. */
export const breadcrumbMiddleware: Middleware = () => next => action => {
    crashReporter.addBreadcrumb({
        category: BREADCRUMB_STORE_ACTION,
        message: getTypeName(action),
        data: isBatch(action) && action.type === DEFAULT_BATCH_NAME ? getBatchTypes(action) : undefined,
    });
    return next(action);
};

const isComplete = (state: PersistedState): state is GlobalState => Boolean(state.entities && state.views);

/** Adds the running version to the stored state, and cleans the state up unless it is incomplete. */
function prepareStoredState(
    stored: PersistedState = {_persist: {rehydrated: true}},
    store: StoreAccess,
): PersistedState {
    const app = {build: buildNumber, version: appVersion, previousVersion: stored.app?.version};
    const state = {...stored, app};
    return isComplete(state) ? tryCleanUpState(state, store) : state;
}

/**
 * Cleans up the state in a `persist/RESTORE` or `DATA_CLEANUP` action before the reducers get it. Adds the version of
 * the running app to the restored state.
 */
export const rehydrateCleanupMiddleware: Middleware = store => next => action => {
    if (isBatch(action)) {
        return next(action);
    }
    switch (action.type) {
        case 'persist/RESTORE':
            return next({...action, payload: prepareStoredState(action.payload, store)});
        case 'DATA_CLEANUP':
            return next({...action, payload: cleanUpState(action.payload, true)});
        default:
            return next(action);
    }
};

/** Delays all actions until the stored state is restored, because restoring it would undo them. */
const actionBufferMiddleware: Middleware = () => next => {
    let delayed: PlainAction[] | undefined = [];
    return action => {
        if (!delayed) {
            return next(action);
        }
        if (isBatch(action) || action.type !== 'persist/RESTORE') {
            delayed.push(action);
            return action;
        }
        const restore: PlainAction = {...action, delayedActions: delayed};
        delayed = undefined;
        return next(restore);
    };
};

export interface MiddlewareOptions {
    /** Delays all actions until the stored state is restored. */
    enableBuffer: boolean;
    /** Lets the store run thunks. */
    enableAsyncActions: boolean;
    services: Services;
}

export const createMiddlewares = ({enableBuffer, enableAsyncActions, services}: MiddlewareOptions): Middleware[] => [
    ...(enableAsyncActions ? [asyncActionMiddleware(services)] : []),
    breadcrumbMiddleware,
    rehydrateCleanupMiddleware,
    ...(enableBuffer ? [actionBufferMiddleware] : []),
];
