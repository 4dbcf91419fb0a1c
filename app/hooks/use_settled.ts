import {useEffect, useState} from 'react';

/** How long the user has to stop typing before the server is asked. */
export const SEARCH_PAUSE = 100;

/** A search term as it was when the user last stopped typing. */
export function useSettled(term: string): string {
    const [settled, settle] = useState(term);
    useEffect(() => {
        const timer = setTimeout(() => settle(term), SEARCH_PAUSE);
        return () => clearTimeout(timer);
    }, [term]);
    return settled;
}
