/*
 * Checks `isNearEnd` for scrolls down, up and during a bounce at the top.
 */
import {expect, it} from 'vitest';
import {isNearEnd} from './use_load_more';

// With a `listHeight` of 700 the limit is 6 * 700 = 4200: 4000 - 100 = 3900 is below it, 5000 -
// 100 = 4900 is not.
it.each([
    ['down, less than six list heights before the end', {offset: 100, contentHeight: 4000}, 0, true],
    ['down, far from the end', {offset: 100, contentHeight: 5000}, 0, false],
    ['up', {offset: 3000, contentHeight: 4000}, 3100, false],
    ['that bounces at the top', {offset: -10, contentHeight: 700}, -20, false],
])('detects whether to load more rows for a scroll %s', (_name, scroll, previousOffset, isNear) => {
    expect(isNearEnd({...scroll, listHeight: 700}, previousOffset)).toBe(isNear);
});
