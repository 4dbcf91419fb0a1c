import {type RefObject, useEffect, useRef} from 'react';

/**
 * Asks for more rows while the end of a list is in view, as a list that doesn't fill its view can't be scrolled. Put the
 * ref on an element below the last row.
 */
export function useListEnd(onLoadMore?: () => void): RefObject<HTMLDivElement | null> {
    const end = useRef<HTMLDivElement>(null);
    // Without dependencies: an observer reports only changes, and a page may have brought no row that is shown.
    useEffect(() => {
        if (!end.current || !onLoadMore) {
            return undefined;
        }
        const observer = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && onLoadMore());
        observer.observe(end.current);
        return () => observer.disconnect();
    });
    return end;
}
