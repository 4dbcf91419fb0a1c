import {useCallback, useEffect, useSyncExternalStore} from 'react';
import {getLoads, keepLoaded, LOADING, type Load, type LoadState, startLoad} from '@/actions/loads';
import {useStore} from '@/store/react';

/**
 * Loads optional content while the component is mounted, and repeats the load after network and server errors. Unlike
 * `useLoad`, it doesn't return the status, so it causes no re-render.
 */
export function useBackgroundLoad(load?: Load): void {
    const {dispatch} = useStore();
    // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells loads apart
    useEffect(() => load && dispatch(keepLoaded(load)), [dispatch, load?.key]);
}

const NOT_NEEDED: LoadState = {status: 'ready'};

/** Returns the state of a load that another component starts with `useLoad`. Without a load, the state is `ready`. */
export function useLoadState<T>(load?: Load<T>): LoadState<T> {
    const {dispatch} = useStore();
    const {entries, changed} = dispatch(getLoads());
    const getLoadState = () => (load ? (entries.get(load.key)?.state ?? LOADING) : NOT_NEEDED);
    return useSyncExternalStore(changed.listen, getLoadState) as LoadState<T>;
}

/**
 * Loads data that the component needs from the server into the store, and repeats the load after network and server
 * errors. Show `status` only in place of missing content: stored content stays visible while it is loaded again.
 * Without a load, the status is `ready`.
 */
export function useLoad<T>(load?: Load<T>): LoadState<T> & {retry: () => Promise<void>} {
    useBackgroundLoad(load);
    const {dispatch} = useStore();
    const state = useLoadState(load);
    // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells loads apart
    const retry = useCallback(async () => load && dispatch(startLoad(load)), [dispatch, load?.key]);
    return {...state, retry};
}
