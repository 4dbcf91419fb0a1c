/*
 * Checks the fallbacks used when the metadata of a link is incomplete or has values of the wrong
 * type.
 */
import {expect, it} from 'vitest';
import {pickPreviewImage, readLinkPreview} from './link_preview';

it('shows the title of a page, or its address', () => {
    const titles = [{title: 'T', url: 'U'}, {url: 'U'}, {title: {}}].map(data => readLinkPreview(data, 'L').title);
    expect(titles).toEqual(['T', 'U', 'L']);
});

const wanted = {width: 300, height: 150};
const small = {url: 'small', width: 20, height: 20};
const wide = {url: 'wide', secure_url: 'safe', width: 320, height: 140};

// `wide` misses the wanted size by about 22, `small` by about 309. A measured size replaces the
// picture's own, and one under another address helps only if the picture has none.
it.each([
    [[small, wide], {}, {uri: 'safe', width: 320, height: 140}],
    [[small, wide], {safe: {width: 640, height: 280}}, {uri: 'safe', width: 640, height: 280}],
    [[{url: 'bare'}], {other: {width: 5, height: 4}}, {uri: 'bare', width: 5, height: 4}],
    [[{url: 'bare'}, null], {}, {uri: 'bare', width: undefined, height: undefined}],
    [[{}], {}, undefined],
    ['none', {}, undefined],
])('picks a picture of %j with the sizes %j', (pictures, sizes, expected) => {
    expect(pickPreviewImage(pictures, wanted, sizes)).toEqual(expected);
});
