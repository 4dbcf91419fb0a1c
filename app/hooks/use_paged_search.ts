import {useMemo, useState} from 'react';
import type {AsyncAction} from '@/actions/server_call';
import {generateId} from '@/utils/generate_id';
import {useDebouncedTerm} from './use_debounced_term';
import {useLoad} from './use_load';

interface PagedSource<T> {
    /** Pages are numbered from 0. An empty page ends the list. */
    getPage: (page: number) => AsyncAction<readonly T[]>;
    search?: (term: string) => AsyncAction<readonly T[]>;
}

/**
 * The data of a list with a search field: `items` of pages that are loaded on demand or, with a search term, `results`.
 * No pages are loaded while `isShown` is false.
 */
export function usePagedSearch<T>({getPage, search}: PagedSource<T>, isShown = true) {
    const [id] = useState(generateId);
    const [pages, setPages] = useState<ReadonlyArray<readonly T[]>>([]);
    const [requestedPages, setRequestedPages] = useState(1);
    const [refreshing, setRefreshing] = useState(false);
    const [term, setTerm] = useState('');
    const [results, setResults] = useState<readonly T[]>();
    const debouncedTerm = useDebouncedTerm(term);
    const isSearching = term !== '';
    const isComplete = pages.at(-1)?.length === 0;

    const needsPage = isShown && !isSearching && !isComplete && pages.length < requestedPages;
    const page = useLoad(needsPage ? {key: `page ${pages.length} of ${id}`, run: getPage(pages.length)} : undefined);
    if (page.data) {
        setPages([...pages, page.data]);
        setRefreshing(false);
    }
    const isDebounced = term === debouncedTerm;
    const found = useLoad(
        isSearching && isDebounced && search ? {key: `"${term}" in ${id}`, run: search(term.trim())} : undefined,
    );
    // The previous results stay visible until the new ones arrive.
    const latestResults = isSearching ? (found.data ?? results) : undefined;
    if (latestResults !== results) {
        setResults(latestResults);
    }

    const {status, error, retry} = isSearching ? found : page;
    return {
        items: useMemo(() => pages.flat(), [pages]),
        isComplete,
        term,
        results: latestResults,
        status: isSearching && !isDebounced ? 'loading' : status,
        error,
        retry,
        setTerm,
        /** Can be called several times. Only one page is requested at a time. */
        loadMore: () => setRequestedPages(pages.length + 1),
        refreshing: refreshing && status === 'loading',
        /** Removes the loaded pages and loads them again. */
        refresh() {
            setRefreshing(true);
            setPages([]);
        },
    } as const;
}
