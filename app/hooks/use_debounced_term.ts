import {useEffect, useState} from 'react';

/** The time without typing after which a search starts. */
export const SEARCH_DEBOUNCE_MS = 100;

/** Returns the search term once the user has stopped typing, and the previous term until then. */
export function useDebouncedTerm(term: string): string {
    const [debounced, setDebounced] = useState(term);
    useEffect(() => {
        const timer = setTimeout(() => setDebounced(term), SEARCH_DEBOUNCE_MS);
        return () => clearTimeout(timer);
    }, [term]);
    return debounced;
}
