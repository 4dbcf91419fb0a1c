import {useState} from 'react';
import {groupPages, type ListPage, type PageGroup, splitIntoPages} from './pages';

interface Pages {
    items: readonly string[];
    pages: ListPage[];
    groups: PageGroup[];
}

function split(items: readonly string[], previous?: Pages): Pages {
    const pages = splitIntoPages(items, previous?.pages);
    return {items, pages, groups: groupPages(pages, previous?.groups)};
}

/**
 * Splits the items of a list, the oldest first, into pages and groups of pages. Those that don't change stay the same
 * objects.
 */
export function usePages(items: readonly string[]): Pages {
    const [current, setCurrent] = useState(() => split(items));
    if (current.items === items) {
        return current;
    }
    const next = split(items, current);
    setCurrent(next);
    return next;
}
