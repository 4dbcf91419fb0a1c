/** Heights of the sheet's upper edge, from the top of the area that it moves in, in pixels. */
export interface SnapPoints {
    top: number;
    middle: number;
    closed: number;
}

interface Area {
    containerHeight: number;
    headerHeight: number;
    marginFromTop: number;
    /** Up to 1 it is the share of the free height that shows, above that the visible height in pixels. */
    initialPosition: number;
}

/** What the system's own bars take at the lower edge: none on this platform. */
export const BOTTOM_MARGIN = 0;
export const MAX_INITIAL_POSITION_MULTIPLIER = 0.75;

const TOO_SHORT = 50;

export function getSnapPoints({containerHeight, headerHeight, marginFromTop, initialPosition}: Area): SnapPoints {
    const free = containerHeight - (headerHeight + BOTTOM_MARGIN);
    const position = Math.abs(initialPosition);
    return {top: marginFromTop, middle: free - (position > 1 ? position : free * position), closed: containerHeight};
}

interface Release {
    /** How far the finger has gone, downwards. */
    distance: number;
    /** Where the sheet rested before. */
    from: number;
    /** Without it, any drag down closes the sheet and any drag up brings it to the top. */
    allowStayMiddle: boolean;
}

/** Where the sheet goes when the finger lets go of it. */
export function getReleaseTarget(
    {top, middle, closed}: SnapPoints,
    {distance, from, allowStayMiddle}: Release,
): number {
    if (allowStayMiddle && Math.abs(distance) < TOO_SHORT) {
        return from;
    }
    if (distance <= 0) {
        return top;
    }
    return allowStayMiddle ? ([top, middle, closed].find(point => point >= from + distance) ?? closed) : closed;
}

/** How high a menu stands at first. A long one ends in half a row, which says that there is more. */
export function getInitialPosition(own: number, middlesOfRows: number[], deviceHeight: number): number {
    const most = deviceHeight * MAX_INITIAL_POSITION_MULTIPLIER;
    return own > most ? (middlesOfRows.findLast(middle => middle <= most) ?? most) : own;
}
