import type {CSSProperties} from 'react';

/** Folds content to a height, and unfolds it to its full one once that is measured. */
export const useShowMoreAnimatedStyle = (
    height: number | undefined,
    maxHeight: number,
    open: boolean,
): CSSProperties =>
    height
        ? {maxHeight: open ? height : maxHeight, transition: 'max-height 300ms'}
        : {maxHeight: open ? 'none' : maxHeight};
