import {expect, it} from 'vitest';
import {blendColors, changeOpacity, hexToHue, isLight} from './colors';

it.each([
    ['#fff', 0.5, 'rgba(255,255,255,0.5)'],
    ['#3D3c40', 0.64, 'rgba(61,60,64,0.64)'],
    ['rgb(10,20,30)', 1, 'rgba(10,20,30,1)'],
    ['rgba(0, 0, 0, 0.5)', 0.5, 'rgba(0,0,0,0.25)'],
])('%s at %s is %s', (color, factor, result) => {
    expect(changeOpacity(color, factor)).toBe(result);
});

it('blends colours', () => {
    expect(blendColors('#ffffff', '#000000', 0.5)).toBe('rgba(127,127,127,1)');
    expect(blendColors('#192a4d', '#000000', 0.9, true)).toBe('#020407');
});

it.each([
    ['#808080', 0],
    ['#00ff00', 120],
    ['#0000ff', 240],
    ['#ff00ff', 300],
])('the hue of %s is %i', (color, hue) => {
    expect(hexToHue(color)).toBe(hue);
});

it('treats green as lighter than blue', () => {
    expect(['#00ff00', '#0000ff', '#808080', '#7f7f7f'].filter(isLight)).toEqual(['#00ff00', '#808080']);
});
