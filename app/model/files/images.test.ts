/*
 * Checks the calculations that size images in posts, and the memory limit for GIFs.
 */
import {expect, it} from 'vitest';
import {calculateDimensions, getMarkdownImageSize, getViewPortWidth, isGifTooLarge} from './images';

// Heights come before widths here. 1000 × 400 first shrinks to 750 × 300, which is still above
// 350, so it ends as 350 × 140. 10 × 600 stays only 5 high, because a height of 16 would need a
// width of 960.
it.each([
    [
        [0, 100, 300],
        [0, 300],
    ],
    [
        [100, 200, 300],
        [100, 200],
    ],
    [
        [1000, 400, 300],
        [350, 140],
    ],
    [
        [1000, 400, 300, 600],
        [600, 240],
    ],
    [
        [1000, 400, 300, 200],
        [200, 80],
    ],
    [
        [10, 600, 300],
        [5, 300],
    ],
    [
        [8, 10, 300],
        [16, 20],
    ],
] as Array<[[number, number, number, number?], [number, number]]>)('fits %j into %j', (image, [height, width]) => {
    expect(calculateDimensions(...image)).toEqual({height, width});
});

// Widths come first here. If both sides are specified, the actual proportions are ignored.
it.each([
    [{width: 200}, {width: 400, height: 100}, [200, 50]],
    [{height: 50}, {width: 400, height: 100}, [200, 50]],
    [{width: 200}, undefined, [200, 200]],
    [{width: 7, height: 9}, {width: 400, height: 100}, [7, 9]],
    [{}, {width: 400, height: 100}, [400, 100]],
    [{}, undefined, [320, 320]],
])('completes the specified size %j', (specified, actual, [width, height]) => {
    expect(getMarkdownImageSize(specified, actual, 320)).toEqual({width, height});
});

it('limits the width of images by the shorter side of the window', () => {
    const phone = {width: 390, height: 844};
    // 390 - 70 = 320, and a reply loses another 11.
    expect([false, true].map(isReply => getViewPortWidth(isReply, false, phone))).toEqual([320, 309]);
    expect(getViewPortWidth(false, true, {width: 1024, height: 768})).toBe(448);
});

it('detects GIFs that need too much memory', () => {
    const gif = {format: 'gif', width: 4000, height: 3000};
    // Each frame has 12 million pixels: eight make 96 million, below the limit of 104,857,600, and
    // nine make 108 million. A frame count of 0 is taken as 1.
    expect([8, 9, 0].map(frame_count => isGifTooLarge({...gif, frame_count}))).toEqual([false, true, false]);
    expect(isGifTooLarge({...gif, format: 'png', frame_count: 9})).toBe(false);
});
