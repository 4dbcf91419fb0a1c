import {type CSSProperties, type RefCallback, useCallback, useState} from 'react';
import type {StretchWatcher} from './stretch_watcher';

/** Leaves a stretch of the list out while it is far from the view. What stands for it stays as high as it was. */
export function useStretch(watcher: StretchWatcher, key: number, firstHeight: () => number) {
    /** 0 while it is drawn. */
    const [height, setHeight] = useState(firstHeight);
    const ref: RefCallback<HTMLElement> = useCallback(
        (element: HTMLElement) =>
            watcher.watch(element, key, (isNear, now = 0) => setHeight(kept => (isNear ? 0 : kept || now))),
        [watcher, key],
    );
    // An empty box is no place to hold: once it is drawn, the browser would go on holding its upper end.
    const style: CSSProperties = height ? {height, overflowAnchor: 'none'} : {};
    return {isDrawn: height === 0, box: {ref, style}};
}
