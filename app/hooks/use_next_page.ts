import {useState} from 'react';
import type {Load} from '@/actions/loads';
import {useLoad} from './use_load';

/**
 * Runs `load`, which requests the next page of a list, only after `loadMore` was called. Pass no load if the list is
 * complete.
 */
export function useNextPage<T>(load?: Load<T>) {
    const [reached, setReached] = useState<string>();
    return {...useLoad(load?.key === reached ? load : undefined), loadMore: () => setReached(load?.key)};
}
