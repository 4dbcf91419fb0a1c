import {isOnline, onNetworkChange} from '@platform/network';
import {useEffect, useState, useSyncExternalStore} from 'react';
import {signal} from '@/utils/emitter';
import {retry} from '@/utils/retry';

/** Something whose module is fetched when it is first wanted, or before with `prepare`. */
export interface Late<T> {
    /** Fails when the module can't be had; the next call asks for it anew. */
    prepare: () => Promise<void>;
    listen: (onArrival: () => void) => () => void;
    read: () => T | undefined;
}

const PAUSE = 1000;

const networkReturns = () =>
    new Promise<void>(resolve => {
        const stop = onNetworkChange(() => {
            stop();
            resolve();
        });
    });

/** The network may lose a request now and then, or not be there yet. */
const pause = () => (isOnline() ? new Promise(resolve => setTimeout(resolve, PAUSE)) : networkReturns());

export function late<T>(load: () => Promise<T>): Late<T> {
    const arrived = signal();
    let value: T | undefined;
    let loading: Promise<void> | undefined;
    const fetchValue = async () => {
        try {
            value = await retry(load, {retries: 2, pause});
            arrived.tell();
        } catch (error) {
            loading = undefined;
            throw error;
        }
    };
    return {
        listen: arrived.listen,
        read: () => value,
        prepare() {
            loading ??= fetchValue();
            return loading;
        },
    };
}

/** Gives a component or whatever else it is as soon as it is there. */
export function useLate<T>({prepare, listen, read}: Late<T>): T | undefined {
    const value = useSyncExternalStore(listen, read);
    const [failure, setFailure] = useState<unknown>();
    useEffect(() => {
        prepare().catch(setFailure);
    }, [prepare]);
    if (failure) {
        throw failure;
    }
    return value;
}
