import {useEffect, useRef, useState, useSyncExternalStore} from 'react';
import {PagedSearch, type PagedSearchState, type PagedSource} from '@/utils/paged_search';

type Steps<T> = Pick<PagedSearch<T>, 'loadMore' | 'refresh' | 'retry' | 'setTerm'>;

/** The list of a picker: its first page is asked for when it is first shown, more with `loadMore`. */
export function usePagedSearch<T>(source: PagedSource<T>, isShown = true): PagedSearchState<T> & Steps<T> {
    const latestSource = useRef(source);
    useEffect(() => {
        latestSource.current = source;
    });
    const [list] = useState(() => new PagedSearch(() => latestSource.current));
    const state = useSyncExternalStore(list.subscribe, list.getState);
    useEffect(() => {
        if (isShown) {
            list.loadMore();
        }
    }, [list, isShown]);
    const {loadMore, refresh, retry, setTerm} = list;
    return {...state, loadMore, refresh, retry, setTerm};
}
