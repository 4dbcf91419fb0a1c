/**
 * The positions at which the sheet can rest: distances of its upper edge from the top of the container in pixels. The
 * sheet opens at `middle`.
 */
export interface SnapPoints {
    top: number;
    middle: number;
    closed: number;
}

interface Area {
    containerHeight: number;
    headerHeight: number;
    marginFromTop: number;
    /** The initial visible height: a share of the free height up to 1, or else pixels. */
    initialPosition: number;
}

/** The height of the system's bars at the bottom, which are not part of the page on this platform. */
export const BOTTOM_MARGIN = 0;
/** The maximum initial height of a menu, as a share of the device's height. */
export const MAX_INITIAL_POSITION_MULTIPLIER = 0.75;

/** The sheet returns to its position after a shorter drag. */
const MIN_DRAG_PX = 50;

export function getSnapPoints({containerHeight, headerHeight, marginFromTop, initialPosition}: Area): SnapPoints {
    const free = containerHeight - (headerHeight + BOTTOM_MARGIN);
    const position = Math.abs(initialPosition);
    return {top: marginFromTop, middle: free - (position > 1 ? position : free * position), closed: containerHeight};
}

interface Release {
    /** The distance of the drag; positive for a drag down. */
    distance: number;
    /** The snap point before the drag. */
    from: number;
    /** If false, any drag down closes the sheet and any drag up opens it fully. */
    allowStayMiddle: boolean;
}

/** Returns the snap point to which the sheet moves after a drag. */
export function getReleaseTarget(
    {top, middle, closed}: SnapPoints,
    {distance, from, allowStayMiddle}: Release,
): number {
    if (allowStayMiddle && Math.abs(distance) < MIN_DRAG_PX) {
        return from;
    }
    if (distance <= 0) {
        return top;
    }
    return allowStayMiddle ? ([top, middle, closed].find(point => point >= from + distance) ?? closed) : closed;
}

/** Returns the initial visible height of a menu. A long menu ends with half a row to show that it scrolls. */
export function getInitialPosition(contentHeight: number, rowCenters: number[], deviceHeight: number): number {
    const maxHeight = deviceHeight * MAX_INITIAL_POSITION_MULTIPLIER;
    return contentHeight > maxHeight
        ? (rowCenters.findLast(middle => middle <= maxHeight) ?? maxHeight)
        : contentHeight;
}
