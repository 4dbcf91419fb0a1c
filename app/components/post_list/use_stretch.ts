import {type CSSProperties, type RefCallback, useCallback, useState} from 'react';
import type {StretchWatcher} from './stretch_watcher';

/** Replaces a stretch of the list by an empty box of the same height while it is far from the view. */
export function useStretch(watcher: StretchWatcher, key: number, getInitialHeight: () => number) {
    /** The height of the empty box, or 0 while the stretch is rendered. */
    const [height, setHeight] = useState(getInitialHeight);
    const ref: RefCallback<HTMLElement> = useCallback(
        (element: HTMLElement) =>
            watcher.watch(element, key, (isNear, lastHeight = 0) =>
                setHeight(current => (isNear ? 0 : current || lastHeight)),
            ),
        [watcher, key],
    );
    // An empty box must not be the scroll anchor: the browser would keep its upper edge in place when it is rendered.
    const style: CSSProperties = height ? {height, overflowAnchor: 'none'} : {};
    return {isDrawn: height === 0, box: {ref, style}};
}
