import {useEffect, useRef} from 'react';

const LIST_HEIGHTS_AHEAD = 6;

interface Scroll {
    offset: number;
    contentHeight: number;
    listHeight: number;
}

/** Whether a list should load more rows, because the user scrolls down and is near the end. */
export const isNearEnd = ({offset, contentHeight, listHeight}: Scroll, previousOffset: number): boolean =>
    offset > 0 && offset > previousOffset && contentHeight - offset < LIST_HEIGHTS_AHEAD * listHeight;

/**
 * Calls `onLoadMore` when the user scrolls near the end of a list, and while its end is in view, as a short list can't
 * scroll. The list has to call `handleScroll`, and needs an element with the ref `end` below its last row.
 */
export function useLoadMore(onLoadMore?: () => void) {
    const end = useRef<HTMLDivElement>(null);
    const previousOffset = useRef(0);
    // Runs after each render: an observer only reports changes, and a loaded page may have no visible row.
    useEffect(() => {
        if (!end.current || !onLoadMore) {
            return undefined;
        }
        const observer = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && onLoadMore());
        observer.observe(end.current);
        return () => observer.disconnect();
    });
    const handleScroll = (scroll: Scroll) => {
        if (isNearEnd(scroll, previousOffset.current)) {
            onLoadMore?.();
        }
        previousOffset.current = scroll.offset;
    };
    return {end, handleScroll};
}
