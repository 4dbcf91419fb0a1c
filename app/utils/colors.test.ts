/*
 * Checks mixing, hue and lightness of colours, mostly at values where rounding or a limit matters.
 */
import {expect, it} from 'vitest';
import {blendColors, hexToHue, isLight} from './colors';

it('blends colours', () => {
    expect(blendColors('#ffffff', '#000000', 0.5)).toBe('rgba(127,127,127,1)');
    // Parts are rounded down: a tenth of 25, 42 and 77 gives 2, 4 and 7.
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
    // The two greys lie on either side of the limit: 128 * 1000 just reaches 128,000, and 127 *
    // 1000 does not.
    expect(['#00ff00', '#0000ff', '#808080', '#7f7f7f'].filter(isLight)).toEqual(['#00ff00', '#808080']);
});
