/*
 * Loads data from the server for the open screens. A screen describes its data with `useLoad`:
 *
 *     const {status, error, retry} = useLoad(threadPosts(rootId));
 *
 * After network and server errors, the load is repeated until it succeeds or the screen closes. The loaded content is
 * in the store.
 */
import {isOnline} from '@platform/network';
import {isPermanentError} from '@/model/server_error';
import {perServices} from '@/services';
import type {Thunk} from '@/store/store';
import {signal} from '@/utils/emitter';
import type {AsyncAction} from './server_call';
import {getRetryDelay, wait} from './until_answered';

export interface Load<T = unknown> {
    /** Loads with the same key share one request and its result. When a screen passes another key, that load starts. */
    key: string;
    run: AsyncAction<T>;
}

export interface LoadState<T = unknown> {
    /** Content that is loaded again stays `ready` meanwhile. */
    status: 'loading' | 'failed' | 'ready';
    /** The result of `run`, if it is ready. */
    data?: T;
    error?: unknown;
}

interface Entry {
    state: LoadState;
    /** The number of failures in a row since the user or a reconnect has started the load. */
    failures: number;
    /** Settles when the running request has ended. */
    running?: Promise<void>;
    /** The request that follows the running one. */
    next?: Promise<void>;
}

/** Kept outside the store, where it would cost two more updates for each opened channel. */
const loadsOf = perServices('loads', () => {
    /** The loads of the open screens. */
    const needed = new Set<Load>();
    return {
        needed,
        isNeeded: (key: string) => [...needed].some(load => load.key === key),
        entries: new Map<string, Entry>(),
        changed: signal(),
    };
});

/** Returns the states of all loads, and the signal for their changes. Components use `useLoadState`. */
export const getLoads = (): Thunk<ReturnType<typeof loadsOf>> => (_dispatch, _getState, services) => loadsOf(services);

export const LOADING: LoadState = {status: 'loading'};
const FIRST_DELAY_MS = 3000;

/** Repeats a failed load after a growing delay, unless it is no longer needed. */
const retryLoad =
    (load: Load, failed: Entry): Thunk<Promise<void>> =>
    async (dispatch, _getState, services) => {
        const wasOnline = isOnline();
        await wait(getRetryDelay(FIRST_DELAY_MS, failed.failures));
        if (loadsOf(services).entries.get(load.key) === failed) {
            // The message that there is no network ends when the device is online again.
            dispatch(startLoad(load, wasOnline || !isOnline()));
        }
    };

/**
 * Runs a load, for the first time or again. If it is running, it runs once more afterwards, as the response may lack
 * the latest changes. Actions that open a screen call this to load before the screen is drawn. With `isRetry`, the last
 * error stays visible until the load succeeds.
 */
export const startLoad =
    (load: Load, isRetry = false): Thunk<Promise<void>> =>
    (dispatch, _getState, services) => {
        const {isNeeded, entries, changed} = loadsOf(services);
        const {key, run} = load;
        const before = entries.get(key) ?? {state: LOADING, failures: 0};
        if (before.running) {
            before.next ??= before.running.then(() => dispatch(startLoad(load)));
            return before.next;
        }

        // An error that the user sees stays until a retry succeeds.
        const entry: Entry = {
            state: isRetry || before.state.status === 'ready' ? before.state : LOADING,
            failures: isRetry ? before.failures : 0,
        };
        const finish = async () => {
            const {data, error} = await dispatch(run);
            entry.running = undefined;
            if (entries.get(key) !== entry) {
                return;
            }
            if (!isNeeded(key)) {
                entries.delete(key);
                return;
            }
            entry.state = error ? {status: 'failed', error} : {status: 'ready', data};
            changed.notify();
            if (error && !isPermanentError(error)) {
                entry.failures += 1;
                dispatch(retryLoad(load, entry));
            }
        };
        entries.set(key, entry);
        entry.running = finish();
        changed.notify();
        return entry.running;
    };

/** Runs a load unless it is running or ready. Returns a promise that settles when it has ended, if it is running. */
export const ensureLoaded =
    (load: Load): Thunk<Promise<void> | undefined> =>
    (dispatch, _getState, services) => {
        const entry = loadsOf(services).entries.get(load.key);
        return !entry || (entry.state.status === 'failed' && !entry.running)
            ? dispatch(startLoad(load))
            : entry.running;
    };

/** Runs the failed loads of the open screens again. Call it when the connection is back. */
export const retryFailedLoads = (): Thunk => (dispatch, _getState, services) => {
    const {needed, entries} = loadsOf(services);
    for (const load of needed) {
        const entry = entries.get(load.key);
        if (entry) {
            // A running request may be lost with the old connection. Then a retry has to follow soon.
            entry.failures = 0;
        }
        dispatch(ensureLoaded(load));
    }
};

/** Runs all loads of the open screens again. Call it after their content was removed from the store. */
export const reloadScreens = (): Thunk => (dispatch, _getState, services) => {
    loadsOf(services).entries.clear();
    dispatch(retryFailedLoads());
};

/**
 * Runs a load for a screen, and repeats it after network and server errors. The returned function ends this; call it
 * when the screen closes.
 */
export const keepLoaded =
    (load: Load): Thunk<() => void> =>
    (dispatch, _getState, services) => {
        const {needed, isNeeded, entries} = loadsOf(services);
        // Two components may pass the same object.
        const need = {...load};
        needed.add(need);
        dispatch(ensureLoaded(load));
        return () => {
            needed.delete(need);
            if (!isNeeded(load.key)) {
                entries.delete(load.key);
            }
        };
    };
