import {useState} from 'react';
import type {Load} from '@/actions/loads';
import {useLoad} from './use_load';

/**
 * Returns the state of `load`, which requests the next page of a list, and `loadMore`, which starts it. Each page needs
 * another call, and its status is `ready` until then. Pass no load if the list is complete.
 */
export function useNextPage<T>(load?: Load<T>) {
    const [reached, setReached] = useState<string>();
    return {...useLoad(load?.key === reached ? load : undefined), loadMore: () => setReached(load?.key)};
}
