import {type RefObject, useEffect, useRef} from 'react';

/**
 * Loads more rows while the end of a list is in view. This also covers lists that are too short to scroll. The returned
 * ref belongs on an element below the last row.
 */
export function useListEnd(onLoadMore?: () => void): RefObject<HTMLDivElement | null> {
    const end = useRef<HTMLDivElement>(null);
    // Runs after each render: an observer only reports changes, and a loaded page may have no visible row.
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
