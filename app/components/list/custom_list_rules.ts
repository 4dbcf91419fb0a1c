const LIST_HEIGHTS_AHEAD = 6;

interface Scroll {
    offset: number;
    previousOffset: number;
    contentHeight: number;
    listHeight: number;
}

/** Whether a list that is being scrolled should ask for more rows: on the way to its end, and in good time. */
export const isNearEnd = ({offset, previousOffset, contentHeight, listHeight}: Scroll): boolean =>
    offset > 0 && offset > previousOffset && contentHeight - offset < LIST_HEIGHTS_AHEAD * listHeight;
