const LIST_HEIGHTS_AHEAD = 6;

interface Scroll {
    offset: number;
    previousOffset: number;
    contentHeight: number;
    listHeight: number;
}

/** Whether a list should load more rows, because the user scrolls down and is near the end. */
export const isNearEnd = ({offset, previousOffset, contentHeight, listHeight}: Scroll): boolean =>
    offset > 0 && offset > previousOffset && contentHeight - offset < LIST_HEIGHTS_AHEAD * listHeight;
