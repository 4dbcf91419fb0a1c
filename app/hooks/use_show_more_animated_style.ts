import type {CSSProperties} from 'react';

/** The style that collapses long content to `maxHeight`, or expands it to its measured height with an animation. */
export const useShowMoreAnimatedStyle = (
    height: number | undefined,
    maxHeight: number,
    open: boolean,
): CSSProperties =>
    height
        ? {maxHeight: open ? height : maxHeight, transition: 'max-height 300ms'}
        : {maxHeight: open ? 'none' : maxHeight};
