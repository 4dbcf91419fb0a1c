import {type RefObject, useLayoutEffect, useRef} from 'react';

/**
 * Keeps the rows in place when the top of their list moves, because something above it appears or changes its height, such
 * as the names of the chosen people. Otherwise, the next tap would choose another row. A new search shows its first rows.
 */
export function useMovingTop(list: RefObject<HTMLElement | null>, searchTerm: string): void {
    const last = useRef<{top: number; searchTerm: string}>(undefined);
    // The height above the list can change with each render of the screen around both.
    useLayoutEffect(() => {
        const element = list.current;
        if (element) {
            const top = element.offsetTop;
            const distance = top - (last.current?.top ?? top);
            if (distance && last.current?.searchTerm === searchTerm) {
                element.scrollTop += distance;
            }
            last.current = {top, searchTerm};
        }
    });
}
