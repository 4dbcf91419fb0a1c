import {expect, it} from 'vitest';
import {blendColors, isLight} from './colors';

it('blends colours', () => {
    expect(blendColors('#ffffff', '#000000', 0.5)).toBe('rgba(127,127,127,1)');
    expect(blendColors('#192a4d', '#000000', 0.9, true)).toBe('#020407');
});

it('takes green for lighter than blue', () => {
    expect(['#00ff00', '#0000ff', '#808080', '#7f7f7f'].filter(isLight)).toEqual(['#00ff00', '#808080']);
});
