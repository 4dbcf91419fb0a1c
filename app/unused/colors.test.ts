import {expect, it} from 'vitest';
import {changeOpacity} from './colors';

it.each([
    ['#fff', 0.5, 'rgba(255,255,255,0.5)'],
    ['#3D3c40', 0.64, 'rgba(61,60,64,0.64)'],
    ['rgb(10,20,30)', 1, 'rgba(10,20,30,1)'],
    ['rgba(0, 0, 0, 0.5)', 0.5, 'rgba(0,0,0,0.25)'],
])('%s at %s is %s', (color, factor, result) => {
    expect(changeOpacity(color, factor)).toBe(result);
});
