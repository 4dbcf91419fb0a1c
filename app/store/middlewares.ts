import {crashReporter} from '@platform/crash_reporter';
import {appVersion, buildNumber} from '@platform/device';
import {ServerRequestError} from '@/model/server_error';
import type {Services} from '@/services';
import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';
import {type Action, type BatchedAction, DEFAULT_BATCH, isBatch} from './actions';
import {cleanUpState, tryCleanUp} from './cleanup';
import {BREADCRUMB_STORE_ACTION, captureMessage, LOGGER_SCRIPT_WARNING} from './crash_reporting';
import type {PersistedTree} from './persistence/document';
import {getCurrentUrl} from './selectors/config';
import {getCurrentUserId} from './selectors/current';
import type {GlobalState} from './state';
import type {AppDispatch, AppStore, Thunk} from './store';

type PlainAction = Action | BatchedAction;
type StoreAccess = Pick<AppStore, 'dispatch' | 'getState'>;
export type Next = (action: PlainAction) => unknown;
export type Middleware = (store: StoreAccess) => (next: Next) => Next;

/** Returns the number of the current session, which ends when its user signs out. */
function trackSession({getState}: StoreAccess): () => number {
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
 * Runs asynchronous actions. When the server refuses a request, its error is returned instead of thrown. An action can
 * dispatch only until the user who was signed in at its start signs out.
 */
export const asyncActionMiddleware = (services: Services) => (store: StoreAccess) => {
    const getSession = trackSession(store);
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
            // After signing out, an action may fail because it can no longer load anything.
            const onError = (error: unknown) => (getSession() === session ? toResult(error, store) : {error});
            return result instanceof Promise ? result.catch(onError) : result;
        };
};

function toResult(error: unknown, store: StoreAccess): {error: ServerRequestError} {
    if (!(error instanceof ServerRequestError)) {
        throw error;
    }
    const url = cleanUrlForLogging(getCurrentUrl(store.getState()), error.url);
    captureMessage(`Caught Client4 error "${error.message}" from "${url}"`, LOGGER_SCRIPT_WARNING, store);
    return {error};
}

const typeOf = ({type}: {type?: string}) => type ?? 'undefined action';

const membersOf = ({payload}: BatchedAction): Record<string, string> =>
    Object.fromEntries(payload.map((member, position) => [position, typeOf(member)]));

export const breadcrumbMiddleware: Middleware = () => next => action => {
    crashReporter.addBreadcrumb({
        category: BREADCRUMB_STORE_ACTION,
        message: typeOf(action),
        data: isBatch(action) && action.type === DEFAULT_BATCH ? membersOf(action) : undefined,
    });
    return next(action);
};

const isComplete = (tree: PersistedTree): tree is GlobalState => Boolean(tree.entities && tree.views);

/** Adds the running version to the stored tree, and cleans the tree up unless it is incomplete. */
function prepareTree(stored: PersistedTree = {_persist: {rehydrated: true}}, store: StoreAccess): PersistedTree {
    const app = {build: buildNumber, version: appVersion, previousVersion: stored.app?.version};
    const tree = {...stored, app};
    return isComplete(tree) ? tryCleanUp(tree, store) : tree;
}

/** Changes trees before the reducers get them. */
export const rehydrateCleanupMiddleware: Middleware = store => next => action => {
    if (isBatch(action)) {
        return next(action);
    }
    switch (action.type) {
        case 'persist/RESTORE':
            return next({...action, payload: prepareTree(action.payload, store)});
        case 'DATA_CLEANUP':
            return next({...action, payload: cleanUpState(action.payload, true)});
        default:
            return next(action);
    }
};

/** Delays all actions until the stored tree is restored, because restoring it would undo them. */
const actionBuffer: Middleware = () => next => {
    let held: PlainAction[] | undefined = [];
    return action => {
        if (!held) {
            return next(action);
        }
        if (isBatch(action) || action.type !== 'persist/RESTORE') {
            held.push(action);
            return action;
        }
        const restore = {...action, held};
        held = undefined;
        return next(restore);
    };
};

export interface MiddlewareOptions {
    enableBuffer: boolean;
    enableAsyncActions: boolean;
    services: Services;
}

export const createMiddlewares = ({enableBuffer, enableAsyncActions, services}: MiddlewareOptions): Middleware[] => [
    ...(enableAsyncActions ? [asyncActionMiddleware(services)] : []),
    breadcrumbMiddleware,
    rehydrateCleanupMiddleware,
    ...(enableBuffer ? [actionBuffer] : []),
];
