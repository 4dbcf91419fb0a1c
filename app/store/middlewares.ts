import {crashReporter} from '@platform/crash_reporter';
import {appVersion, buildNumber} from '@platform/device';
import {ServerRequestError} from '@/model/server_error';
import type {Services} from '@/services';
import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';
import {type Action, type BatchedAction, DEFAULT_BATCH, isBatch} from './actions';
import {cleanUpState} from './cleanup';
import {BREADCRUMB_STORE_ACTION, captureMessage, LOGGER_SCRIPT_WARNING} from './crash_reporting';
import {tryCleanUp} from './persistence';
import type {PersistedTree} from './persistence/document';
import {getCurrentUrl} from './selectors/config';
import {getCurrentUserId} from './selectors/current';
import type {GlobalState} from './state';
import type {AppDispatch, AppStore, Thunk} from './store';

type PlainAction = Action | BatchedAction;
type StoreAccess = Pick<AppStore, 'dispatch' | 'getState'>;
export type Next = (action: PlainAction) => unknown;
export type Middleware = (store: StoreAccess) => (next: Next) => Next;

/** Numbers the sessions: one ends when the tree no longer has its user. */
function countSessions({getState}: StoreAccess): () => number {
    let session = 0;
    let hadUser = false;
    return () => {
        const hasUser = getCurrentUserId(getState()) !== '';
        session += hadUser && !hasUser ? 1 : 0;
        hadUser = hasUser;
        return session;
    };
}

/**
 * Runs functions in place of actions. A refusal of the server becomes their result. What they dispatch belongs to the
 * session in which they began: once its user has left, it neither changes nor starts anything.
 */
export const asyncActionMiddleware = (services: Services) => (store: StoreAccess) => {
    const getSession = countSessions(store);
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
            // What goes wrong in a session that is over, for want of what it can no longer get, concerns nobody.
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

const isWhole = (tree: PersistedTree): tree is GlobalState => Boolean(tree.entities && tree.views);

/** Stamps the stored tree with the version that now runs, and cuts it down before it enters the store. */
export const rehydrateCleanupMiddleware: Middleware = store => next => action => {
    if (isBatch(action)) {
        return next(action);
    }
    if (action.type === 'persist/RESTORE') {
        const {payload = {_persist: {rehydrated: true}}} = action;
        const app = {build: buildNumber, version: appVersion, previousVersion: payload.app?.version};
        const stamped = {...payload, app};
        return next({...action, payload: isWhole(stamped) ? tryCleanUp(cleanUpState, stamped, store) : stamped});
    }
    return next(action.type === 'DATA_CLEANUP' ? {...action, payload: cleanUpState(action.payload, true)} : action);
};

/** Holds back every action until the stored tree is there, which would undo what they did. */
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
