import {legacy_createStore as createStore, type Store} from 'redux';
import type {Services} from '@/services';
import type {Action, BatchedAction} from './actions';
import {batchNotifications} from './batch_notifications';
import {initialState} from './initial_state';
import {createMiddlewares, type Middleware, type MiddlewareOptions, type Next} from './middlewares';
import {type PersistenceSettings, persistStore} from './persistence/persist_store';
import type {KeyValueStorageAdapter} from './persistence/storage_adapter';
import {rootReducer} from './reducers';
import type {GlobalState} from './state';
import {StoreHolder} from './store_holder';
import {onceState} from './wait_for_state';

/*
 * The store holds all data of the app. Start with state.ts, which has its types. The files in slices/ change the state,
 * those in selectors/ read it, and persistence/ stores it on the device.
 */

/**
 * A function that dispatches actions. Dispatching it runs it and returns its result. If that is a promise that rejects
 * with an error from the server, it resolves to `{error}` instead.
 */
export type Thunk<R = void> = (dispatch: AppDispatch, getState: () => GlobalState, services: Services) => R;

export interface AppDispatch {
    <R>(thunk: Thunk<R>): R;
    <A extends Action | BatchedAction>(action: A): A;
}

type BareStore = Store<GlobalState, Action | BatchedAction>;

export type AppStore = Omit<BareStore, 'dispatch'> & {dispatch: AppDispatch};

export interface Persistor {
    /** Writes pending changes immediately. */
    flush: () => Promise<void>;
}

function withMiddlewares(bare: BareStore, middlewares: Middleware[]): AppStore {
    const store = {...bare, dispatch: ((action: never) => enter(action)) as AppDispatch};
    const enter = middlewares.reduceRight<Next>((next, middleware) => middleware(store)(next), bare.dispatch);
    return store;
}

interface StoreOptions {
    initial?: Partial<GlobalState>;
    persistence?: Partial<PersistenceSettings>;
    middleware?: Partial<MiddlewareOptions>;
}

/**
 * Creates the app's only store, which `getStore` then returns. Starts to restore the stored state, for which
 * `waitForHydration` waits, and writes it to the device after each change, without old posts.
 */
export function configureStore(
    storage: KeyValueStorageAdapter,
    services: Services,
    {initial, persistence, middleware}: StoreOptions = {},
): {store: AppStore; persistor: Persistor} {
    const store = withMiddlewares(
        batchNotifications(createStore(rootReducer, {...initialState, ...initial})),
        createMiddlewares({enableBuffer: true, enableAsyncActions: true, services, ...middleware}),
    );
    const settings = {storage, key: 'root', throttleMs: 100, timeoutMs: 60_000, ...persistence};
    const persistor = persistStore(store, settings, services);
    Object.assign(StoreHolder, {store, persistor});
    return {store, persistor};
}

/** Calls the callback once, as soon as the stored state is restored. */
export const waitForHydration = (store: Pick<AppStore, 'getState' | 'subscribe'>, callback: () => void): void =>
    onceState(store, ({views}) => views.root.hydrationComplete, callback);
