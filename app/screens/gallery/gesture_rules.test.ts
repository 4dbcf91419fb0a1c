/*
 * Checks the gesture rules as pure functions with fixed numbers, so no element or pointer event is
 * needed. The picture cases share one pair of sizes, and the page cases use a width of 400 pixels.
 */
import {expect, it} from 'vitest';
import {
    addInertia,
    combineFingers,
    followTouch,
    getDragAxis,
    getTargetPage,
    IDENTITY,
    isLongEnoughToClose,
    limitTransform,
    slowDownAtEdge,
    type Transform,
    toggleZoom,
} from './gesture_rules';

/**
 * At zoom 3 the picture measures 1200 × 900, so it may move 400 pixels sideways and 50 up or down.
 */
const sizes = {picture: {width: 400, height: 300}, gallery: {width: 400, height: 800}};
const at = (x: number, y: number, scale = 1): Transform => ({x, y, scale});

it('keeps the point between two fingers in place while they zoom', () => {
    // The centre is at 100 and the spread grows from 20 to 40, so x becomes 100 - 100 * 2 = -100.
    const from = combineFingers([at(80, 0), at(120, 0)]);
    expect(followTouch(IDENTITY, from, combineFingers([at(60, 10), at(140, 10)]))).toEqual(at(-100, 10, 2));
    expect(followTouch(at(5, 5, 2), combineFingers([at(0, 0)]), combineFingers([at(30, -10)]))).toEqual(at(35, -5, 2));
});

// In the last case the picture is 600 pixels high, less than 800, so y returns to 0 while x may
// reach 200.
it.each([
    ['zoomed in too far', at(0, 0, 4.5), at(0, 0, 3)],
    ['zoomed out too far', at(40, 10, 0.6), IDENTITY],
    ['moved without a zoom', at(40, 10), IDENTITY],
    ['within its bounds', at(100, -40, 3), at(100, -40, 3)],
    ['beyond its bounds', at(900, -900, 3), at(400, -50, 3)],
    ['less high than the gallery', at(100, 100, 2), at(100, 0, 2)],
])('limits the transform of a picture that is %s', (_how, left, rest) => {
    expect(limitTransform(left, sizes)).toEqual(rest);
});

it('a released picture continues and stops at its edge', () => {
    // Inertia lasts 142 ms: x moves 0.5 * 142 = 71, while y would move 426 and is cut to 50.
    expect(limitTransform(addInertia(at(0, 0, 3), at(0.5, 3)), sizes)).toEqual(at(71, 50, 3));
});

it.each([
    [IDENTITY, at(50, 0), at(-100, 0, 3)],
    [at(60, 20, 1.4), at(50, 0), IDENTITY],
])('a double tap toggles the zoom of a picture at %j', (transform, point, result) => {
    expect(toggleZoom(transform, sizes, point)).toEqual(result);
});

// In the last case the finger is only about 5 pixels from its start, within the slop of 10, so the
// axis is chosen anew.
it.each([
    [at(12, 5), undefined, 'x'],
    [at(12, 50), undefined, 'y'],
    [at(12, 50), 'x', 'x'],
    [at(2, 5), 'x', 'y'],
] as const)('a drag by %j with the last axis %s has the axis %s', (way, axis, next) => {
    expect(getDragAxis(way, axis)).toBe(next);
});

// The speed adds 300 ms of travel: -30 - 1.5 * 300 = -480 pixels, or -1.2 pages, which rounds to
// one page ahead.
it.each([
    ['less than half a page', 1, -190, 0, 1],
    ['more than half a page', 1, -210, 0, 2],
    ['there and back', 1, -210, 1, 1],
    ['a short fling', 1, -30, -1.5, 2],
    ['a hard fling', 2, 100, 9, 1],
    ['before the first page', 0, 300, 2, 0],
    ['after the last page', 4, -300, -2, 4],
])('%s: page %i, dragged by %i at speed %f, changes to page %i', (_how, page, x, speed, next) => {
    expect(getTargetPage({page, pageCount: 5, width: 400}, x, speed)).toBe(next);
});

it('slows down a drag beyond the first page, and closes after a vertical drag of 50 pixels', () => {
    expect([
        slowDownAtEdge(90, {page: 0, pageCount: 2, width: 400}),
        slowDownAtEdge(-90, {page: 0, pageCount: 2, width: 400}),
    ]).toEqual([30, -90]);
    expect([49, 50, -50].map(isLongEnoughToClose)).toEqual([false, true, true]);
});
