import {expect, it} from 'vitest';
import {glyphs} from '@/components/icons/icon_glyphs';
import {getImageSource} from './image_source';

it('returns an image of an icon with its size and colour', async () => {
    const svg = await (await fetch(await getImageSource('close', 32, '#fff'))).text();
    expect(svg).toContain('width="32" height="32" fill="#fff"');
    expect(svg).toContain(`d="${glyphs.close}"`);
});
