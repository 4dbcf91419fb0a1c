import {isOnline, onNetworkChange} from '@platform/network';
import {useEffect, useState, useSyncExternalStore} from 'react';
import {signal} from '@/utils/emitter';
import {retry} from '@/utils/retry';

/** A module that is loaded by its first `useLazyModule`, or earlier by `preload`. */
export interface LazyModule<T> {
    /** Rejects if the module could not be loaded after all retries. The next call tries again. */
    preload: () => Promise<void>;
    subscribe: (onLoaded: () => void) => () => void;
    /** Returns the module if it is loaded. Doesn't load it. */
    get: () => T | undefined;
}

const RETRY_DELAY_MS = 1000;
/** Enough for a connection that is lost for some seconds. After the last retry, the app offers a restart. */
const RETRIES = 10;

const untilOnline = () =>
    new Promise<void>(resolve => {
        const stop = onNetworkChange(() => {
            stop();
            resolve();
        });
    });

const pause = () => (isOnline() ? new Promise(resolve => setTimeout(resolve, RETRY_DELAY_MS)) : untilOnline());

const failures = new WeakSet<Error>();

/** Whether a module could not be loaded. The server may have a newer build by then, which only a new page can use. */
export const isMissingModule = (error: Error): boolean => failures.has(error);

export function lazyModule<T>(load: () => Promise<T>): LazyModule<T> {
    const loaded = signal();
    let value: T | undefined;
    let loading: Promise<void> | undefined;
    const loadWithRetry = async () => {
        try {
            value = await retry(load, {retries: RETRIES, pause});
            loaded.notify();
        } catch (error) {
            loading = undefined;
            if (error instanceof Error) {
                failures.add(error);
            }
            throw error;
        }
    };
    return {
        subscribe: loaded.listen,
        get: () => value,
        preload() {
            loading ??= loadWithRetry();
            return loading;
        },
    };
}

/** Loads the module, and returns it once it is there. Throws in the component if loading fails. */
export function useLazyModule<T>({preload, subscribe, get}: LazyModule<T>): T | undefined {
    const value = useSyncExternalStore(subscribe, get);
    const [failure, setFailure] = useState<unknown>();
    useEffect(() => {
        preload().catch(setFailure);
    }, [preload]);
    if (failure) {
        throw failure;
    }
    return value;
}
