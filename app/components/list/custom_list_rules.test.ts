/*
 * Checks `isNearEnd` for a list 700 high, where the limit is 6 * 700 = 4200.
 */
import {expect, it} from 'vitest';
import {isNearEnd} from './custom_list_rules';

// 4000 - 100 = 3900 is below 4200, but 4900 isn't. Only `offset > 0` rules out the bounce, which
// moves down.
it.each([
    ['down, less than six list heights before the end', {offset: 100, previousOffset: 0, contentHeight: 4000}, true],
    ['down, far from the end', {offset: 100, previousOffset: 0, contentHeight: 5000}, false],
    ['up', {offset: 3000, previousOffset: 3100, contentHeight: 4000}, false],
    ['that bounces at the top', {offset: -10, previousOffset: -20, contentHeight: 700}, false],
])('detects whether to load more rows for a scroll %s', (_name, scroll, isNear) => {
    expect(isNearEnd({...scroll, listHeight: 700})).toBe(isNear);
});
