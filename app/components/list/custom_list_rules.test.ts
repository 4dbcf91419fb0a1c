import {expect, it} from 'vitest';
import {isNearEnd} from './custom_list_rules';

it.each([
    ['towards the end, within six heights of it', {offset: 100, previousOffset: 0, contentHeight: 4000}, true],
    ['towards the end, far from it', {offset: 100, previousOffset: 0, contentHeight: 5000}, false],
    ['back up', {offset: 3000, previousOffset: 3100, contentHeight: 4000}, false],
    ['beyond the top', {offset: -10, previousOffset: -20, contentHeight: 700}, false],
])('a scroll %s', (_name, scroll, isNear) => {
    expect(isNearEnd({...scroll, listHeight: 700})).toBe(isNear);
});
