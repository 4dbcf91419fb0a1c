/*
 * Checks the arithmetic of the sheet's positions on a container 800 pixels high. Positions are
 * distances from the top, so a larger number means that less of the sheet is visible.
 */
import {expect, it} from 'vitest';
import {getInitialPosition, getReleaseTarget, getSnapPoints} from './snap_points';

// Up to 1 the value is a share: 800 - 0.5 * 800 = 400. A value of 300 counts as pixels: 800 - 300
// = 500.
it.each([
    [0.5, 400],
    [300, 500],
])('returns for an initial position of %d the middle snap point %d', (initialPosition, middle) => {
    const area = {containerHeight: 800, headerHeight: 0, marginFromTop: 44, initialPosition};
    expect(getSnapPoints(area)).toEqual({top: 44, middle, closed: 800});
});

// From 44, a drag of 60 reaches 104, and the next point down is 400; a drag of 500 reaches 544,
// past the middle, so the target is 800.
it.each([
    {from: 400, distance: 30, allowStayMiddle: true, target: 400},
    {from: 400, distance: -30, allowStayMiddle: true, target: 400},
    {from: 400, distance: 60, allowStayMiddle: true, target: 800},
    {from: 400, distance: -60, allowStayMiddle: true, target: 44},
    {from: 44, distance: 60, allowStayMiddle: true, target: 400},
    {from: 44, distance: 500, allowStayMiddle: true, target: 800},
    {from: 400, distance: 10, allowStayMiddle: false, target: 800},
    {from: 400, distance: -10, allowStayMiddle: false, target: 44},
])(
    'snaps to $target after a drag of $distance from $from (allowStayMiddle: $allowStayMiddle)',
    ({target, ...release}) => {
        expect(getReleaseTarget({top: 44, middle: 400, closed: 800}, release)).toBe(target);
    },
);

// The limit is 0.75 * 800 = 600, which still fits whole. At 601 the last row centre within the
// limit is taken: 575, because 625 lies beyond it.
it.each([
    [600, 600],
    [601, 575],
])('opens a menu with a height of %d to %d on a screen of 800', (contentHeight, visibleHeight) => {
    expect(getInitialPosition(contentHeight, [525, 575, 625], 800)).toBe(visibleHeight);
});
