/*
 * Checks the sidebar and content width selectors together, on a state and a stubbed screen that
 * are built anew for each row. Rows override the defaults of a tablet whose window fills its
 * screen of 834 by 1112.
 */
import {expect, it, vi} from 'vitest';
import {initialState} from '@/store/initial_state';
import {getContentWidth, hasPermanentSidebar} from './device';

/** Safari has the same width for both orientations. */
const SMALL_TABLET = {width: 600, height: 960};
const ON_ITS_SIDE = {...SMALL_TABLET, orientation: {type: 'landscape-primary'}};

// The small tablet keeps its sidebar because 600 is not below min(700, 600), which leaves 600 −
// 250 = 350. The folded device counts as split only because `MIN_TABLET_SIDE_PX` replaces its
// screen width of 390.
it.each([
    ['a wide window', {}, {}, true, 584],
    ['a narrow part of the screen', {dimension: {deviceWidth: 600, deviceHeight: 1112}}, {}, false, 600],
    ['a small tablet', {dimension: {deviceWidth: 600, deviceHeight: 960}}, SMALL_TABLET, true, 350],
    ['a part of it on its side', {dimension: {deviceWidth: 600, deviceHeight: 600}}, ON_ITS_SIDE, false, 600],
    ['a folded device', {dimension: {deviceWidth: 390, deviceHeight: 844}}, {width: 390, height: 844}, false, 390],
    ['a user who prefers the drawer', {permanentSidebar: false}, {}, false, 834],
    ['a phone', {isTablet: false}, {}, false, 834],
])('tells whether the sidebar is beside the channel for %s', (_name, change, screen, isBeside, width) => {
    // Must come before the selectors run, as the split view check reads the screen as well as the
    // state.
    vi.stubGlobal('screen', {width: 834, height: 1112, orientation: {type: 'portrait-primary'}, ...screen});
    const tablet = {isTablet: true, permanentSidebar: true, dimension: {deviceWidth: 834, deviceHeight: 1112}};
    const state = {...initialState, device: {...initialState.device, ...tablet, ...change}};
    expect([hasPermanentSidebar(state), getContentWidth(state)]).toEqual([isBeside, width]);
});
