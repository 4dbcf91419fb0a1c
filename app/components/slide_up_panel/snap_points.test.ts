import {expect, it} from 'vitest';
import {getInitialPosition, getReleaseTarget, getSnapPoints} from './snap_points';

it.each([
    [0.5, 400],
    [300, 500],
])('an initial position of %d puts the middle at %d', (initialPosition, middle) => {
    const area = {containerHeight: 800, headerHeight: 0, marginFromTop: 44, initialPosition};
    expect(getSnapPoints(area)).toEqual({top: 44, middle, closed: 800});
});

it.each([
    {from: 400, distance: 30, allowStayMiddle: true, target: 400},
    {from: 400, distance: -30, allowStayMiddle: true, target: 400},
    {from: 400, distance: 60, allowStayMiddle: true, target: 800},
    {from: 400, distance: -60, allowStayMiddle: true, target: 44},
    {from: 44, distance: 60, allowStayMiddle: true, target: 400},
    {from: 44, distance: 500, allowStayMiddle: true, target: 800},
    {from: 400, distance: 10, allowStayMiddle: false, target: 800},
    {from: 400, distance: -10, allowStayMiddle: false, target: 44},
])('$distance from $from goes to $target (stays in the middle: $allowStayMiddle)', ({target, ...release}) => {
    expect(getReleaseTarget({top: 44, middle: 400, closed: 800}, release)).toBe(target);
});

it.each([
    [600, 600],
    [601, 575],
])('a menu that is %d high first shows %d on a screen of 800', (own, shown) => {
    expect(getInitialPosition(own, [525, 575, 625], 800)).toBe(shown);
});
