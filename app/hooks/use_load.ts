import {useCallback, useEffect, useSyncExternalStore} from 'react';
import {getLoads, keepLoaded, LOADING, type Load, type LoadState, startLoad} from '@/actions/loads';
import {useStore} from '@/store/react';

/** For content that a component can be drawn without. Unlike `useLoad`, it doesn't draw the component again. */
export function useBackgroundLoad(load?: Load): void {
    const {dispatch} = useStore();
    // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells loads apart
    useEffect(() => load && dispatch(keepLoaded(load)), [dispatch, load?.key]);
}

const NOT_NEEDED: LoadState = {status: 'ready'};

/**
 * Loads what a component needs from the server, as long as it is mounted. Stored content is shown whatever the status. The
 * status is shown in place of missing content.
 */
export function useLoad<T>(load?: Load<T>): LoadState<T> & {retry: () => Promise<void>} {
    useBackgroundLoad(load);
    const {dispatch} = useStore();
    const {entries, changed} = dispatch(getLoads());
    const key = load?.key;
    const getLoadState = () => (key === undefined ? NOT_NEEDED : (entries.get(key)?.state ?? LOADING));
    const state = useSyncExternalStore(changed.listen, getLoadState) as LoadState<T>;
    // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells loads apart
    const retry = useCallback(async () => load && dispatch(startLoad(load)), [dispatch, key]);
    return {...state, retry};
}
