import {type CSSProperties, type RefCallback, useCallback, useState} from 'react';
import type {ChunkRenderer} from './chunk_renderer';

/**
 * Replaces a chunk of the list by an empty box of the same height while it is far from the view. The element of the
 * chunk gets the props `box`, and its content is rendered only if `isRendered` is true. That is so from the start if
 * `getInitialHeight` returns 0.
 */
export function useChunk(renderer: ChunkRenderer, key: number, getInitialHeight: () => number) {
    /** The height of the empty box, or 0 while the chunk is rendered. */
    const [height, setHeight] = useState(getInitialHeight);
    const ref: RefCallback<HTMLElement> = useCallback(
        (element: HTMLElement) =>
            renderer.observe(element, key, (isNear, lastHeight = 0) =>
                setHeight(current => (isNear ? 0 : current || lastHeight)),
            ),
        [renderer, key],
    );
    // An empty box must not be the scroll anchor: the browser would keep its upper edge in place when it is rendered.
    const style: CSSProperties = height ? {height, overflowAnchor: 'none'} : {};
    return {isRendered: height === 0, box: {ref, style}};
}
