import {useMemo, useState} from 'react';
import type {AsyncAction} from '@/actions/server_call';
import {generateId} from '@/utils/generate_id';
import {useLoad} from './use_load';
import {useSettled} from './use_settled';

interface PagedSource<T> {
    /** Pages are counted from 0. The first empty one is the last. */
    getPage: (page: number) => AsyncAction<readonly T[]>;
    search?: (term: string) => AsyncAction<readonly T[]>;
}

/** The list of a picker: its pages, one after the other as they are needed, or everything that a search term finds. */
export function usePagedSearch<T>({getPage, search}: PagedSource<T>, isShown = true) {
    const [id] = useState(generateId);
    const [pages, setPages] = useState<ReadonlyArray<readonly T[]>>([]);
    const [neededPages, setNeededPages] = useState(1);
    const [refreshing, setRefreshing] = useState(false);
    const [term, setTerm] = useState('');
    const [results, setResults] = useState<readonly T[]>();
    const settledTerm = useSettled(term);
    const isSearching = term.trim() !== '';
    const isComplete = pages.at(-1)?.length === 0;

    const lacksPage = isShown && !isSearching && !isComplete && pages.length < neededPages;
    const page = useLoad(lacksPage ? {key: `page ${pages.length} of ${id}`, run: getPage(pages.length)} : undefined);
    if (page.data) {
        setPages([...pages, page.data]);
        setRefreshing(false);
    }
    const isSettled = term === settledTerm;
    const found = useLoad(
        isSearching && isSettled && search ? {key: `"${term}" in ${id}`, run: search(term)} : undefined,
    );
    // Those of an earlier term are shown until the new ones are there.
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
        status: isSearching && !isSettled ? 'loading' : status,
        error,
        retry,
        setTerm,
        /** Lists call it again and again near their end. */
        loadMore: () => setNeededPages(pages.length + 1),
        refreshing: refreshing && status === 'loading',
        refresh() {
            setRefreshing(true);
            setPages([]);
        },
    } as const;
}
