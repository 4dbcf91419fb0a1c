import {expect, it} from 'vitest';
import {
    chooseAxis,
    choosePage,
    closesGallery,
    follow,
    gripOf,
    holdBack,
    type Placement,
    REST,
    runOn,
    settle,
    toggleZoom,
} from './gesture_rules';

const scene = {picture: {width: 400, height: 300}, window: {width: 400, height: 800}};
const at = (x: number, y: number, scale = 1): Placement => ({x, y, scale});

it('keeps what lies between two fingers between them', () => {
    const from = gripOf([at(80, 0), at(120, 0)]);
    expect(follow(REST, from, gripOf([at(60, 10), at(140, 10)]))).toEqual(at(-100, 10, 2));
    expect(follow(at(5, 5, 2), gripOf([at(0, 0)]), gripOf([at(30, -10)]))).toEqual(at(35, -5, 2));
});

it.each([
    ['too large', at(0, 0, 4.5), at(0, 0, 3)],
    ['too small', at(40, 10, 0.6), REST],
    ['moved at its own size', at(40, 10), REST],
    ['within its bounds', at(100, -40, 3), at(100, -40, 3)],
    ['beyond its bounds', at(900, -900, 3), at(400, -50, 3)],
    ['lower than the window', at(100, 100, 2), at(100, 0, 2)],
])('a picture that is %s comes to rest', (_how, left, rest) => {
    expect(settle(left, scene)).toEqual(rest);
});

it('a picture runs on and stops at its edge', () => {
    expect(settle(runOn(at(0, 0, 3), at(0.5, 3)), scene)).toEqual(at(71, 50, 3));
});

it.each([
    [REST, at(50, 0), at(-100, 0, 3)],
    [at(60, 20, 1.4), at(50, 0), REST],
])('two taps on a picture at %j', (placement, point, result) => {
    expect(toggleZoom(placement, scene, point)).toEqual(result);
});

it.each([
    [at(12, 5), undefined, 'x'],
    [at(12, 50), undefined, 'y'],
    [at(12, 50), 'x', 'x'],
    [at(2, 5), 'x', 'y'],
] as const)('a drag by %j that went along %s goes along %s', (way, axis, next) => {
    expect(chooseAxis(way, axis)).toBe(next);
});

it.each([
    ['less than half a page', 1, -190, 0, 1],
    ['more than half a page', 1, -210, 0, 2],
    ['there and back', 1, -210, 1, 1],
    ['a short fling', 1, -30, -1.5, 2],
    ['a hard fling', 2, 100, 9, 1],
    ['before the first page', 0, 300, 2, 0],
    ['behind the last page', 4, -300, -2, 4],
])('%s: page %i moved by %i at %f comes to page %i', (_how, page, x, speed, next) => {
    expect(choosePage({page, pages: 5, width: 400}, x, speed)).toBe(next);
});

it('holds back where there is no page, and closes from 50 pixels on', () => {
    expect([holdBack(90, {page: 0, pages: 2, width: 400}), holdBack(-90, {page: 0, pages: 2, width: 400})]).toEqual([
        30, -90,
    ]);
    expect([49, 50, -50].map(closesGallery)).toEqual([false, true, true]);
});
