/*
 * Checks the width of a table, and whether it fills its space, for an upright phone and a tablet
 * in landscape.
 */
import {expect, it} from 'vitest';
import {fillsWidth, tableWidth} from './table_layout';

const phone = {width: 360, isLandscape: false, isTablet: false};
const tablet = {width: 1000, isLandscape: true, isTablet: true};

// The pairs hold the width and `fillsWidth`. The phone has room for 3 columns, so 4 and 8 columns
// both give 3 * 96 = 288 in a preview and 3 * 192 = 576 in the full view.
it.each([
    [1, phone, [192, false], [192, false]],
    [2, phone, [192, true], [384, false]],
    [4, phone, [288, false], [576, true]],
    [8, phone, [288, false], [576, false]],
    [3, tablet, [288, false], [576, false]],
    [4, tablet, [384, true], [768, false]],
])('lays out a table of %s columns', (columns, window, preview, full) => {
    const layout = (isFullView: boolean) => [
        tableWidth(columns, isFullView, window),
        fillsWidth(columns, isFullView, window),
    ];
    expect([layout(false), layout(true)]).toEqual([preview, full]);
});
