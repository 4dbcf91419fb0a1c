import {expect, it} from 'vitest';
import {initialState} from '@/store/initial_state';
import {getContentWidth, hasPermanentSidebar} from './device';

it.each([
    ['a wide window', {}, true, 584],
    ['a narrow window', {dimension: {deviceWidth: 600, deviceHeight: 1112}}, false, 600],
    ['a user who prefers the drawer', {permanentSidebar: false}, false, 834],
    ['a phone', {isTablet: false}, false, 834],
])('tells whether the sidebar is beside the channel for %s', (_name, change, isBeside, width) => {
    const tablet = {isTablet: true, permanentSidebar: true, dimension: {deviceWidth: 834, deviceHeight: 1112}};
    const state = {...initialState, device: {...initialState.device, ...tablet, ...change}};
    expect([hasPermanentSidebar(state), getContentWidth(state)]).toEqual([isBeside, width]);
});
