import {isOnline, onNetworkChange} from '@platform/network';
import {useEffect, useState, useSyncExternalStore} from 'react';
import {signal} from './signal';

/** Something whose module is fetched when it is first wanted, or before with `prepare`. */
export interface Late<T> {
    /** Fails when the module can't be had; the next call asks for it anew. */
    prepare: () => Promise<void>;
    listen: (onArrival: () => void) => () => void;
    read: () => T | undefined;
}

const TRIES = 3;
const PAUSE = 1000;

const networkReturns = () =>
    new Promise<void>(resolve => {
        const stop = onNetworkChange(() => {
            stop();
            resolve();
        });
    });

/** Fetches a module over a network that loses a request now and then, or is not there yet. */
async function fetchModule<T>(load: () => Promise<T>, tries = TRIES): Promise<T> {
    try {
        return await load();
    } catch (error) {
        if (!isOnline()) {
            await networkReturns();
            return fetchModule(load, tries);
        }
        if (tries === 1) {
            throw error;
        }
        await new Promise(resolve => setTimeout(resolve, PAUSE));
        return fetchModule(load, tries - 1);
    }
}

export function late<T>(load: () => Promise<T>): Late<T> {
    const arrived = signal();
    let value: T | undefined;
    let loading: Promise<void> | undefined;
    const fetchValue = async () => {
        try {
            value = await fetchModule(load);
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

/**
 * Gives a component or whatever else it is as soon as it is there. React's own way, suspense, would keep it hidden for up
 * to another 300 ms.
 */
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
