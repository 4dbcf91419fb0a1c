import {isOnline, onNetworkChange} from '@platform/network';
import {useSyncExternalStore} from 'react';
import {signal} from './signal';

/** Something whose module is fetched when it is first wanted, or before with `prepare`. */
export interface Late<T> {
    prepare: () => Promise<void>;
    listen: (onArrival: () => void) => () => void;
    read: () => {value?: T; failure?: unknown};
}

/** Fetches a module; without a network, as soon as there is one. */
async function fetchModule<T>(load: () => Promise<T>): Promise<T> {
    try {
        return await load();
    } catch (error) {
        if (isOnline()) {
            throw error;
        }
        await new Promise<void>(resolve => {
            const stop = onNetworkChange(() => {
                stop();
                resolve();
            });
        });
        return fetchModule(load);
    }
}

export function late<T>(load: () => Promise<T>): Late<T> {
    const arrived = signal();
    let arrival: {value?: T; failure?: unknown} = {};
    let loading: Promise<void> | undefined;
    return {
        listen: arrived.listen,
        read: () => arrival,
        prepare() {
            loading ??= fetchModule(load)
                .then(
                    value => {
                        arrival = {value};
                    },
                    failure => {
                        arrival = {failure};
                    },
                )
                .then(() => arrived.tell());
            return loading;
        },
    };
}

/**
 * Gives a component or whatever else it is as soon as it is there. React's own way, suspense, would keep it hidden for up
 * to another 300 ms.
 */
export function useLate<T>({prepare, listen, read}: Late<T>): T | undefined {
    prepare();
    const {value, failure} = useSyncExternalStore(listen, read);
    if (failure) {
        throw failure;
    }
    return value;
}
