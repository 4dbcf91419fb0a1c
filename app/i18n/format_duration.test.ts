/*
 * Checks that a signed time difference and its absolute length are worded with the same rounded
 * unit: 90 minutes are 1.5 hours, which gives 2 in both.
 */
import {expect, it} from 'vitest';
import {formatDistance, formatDuration} from './format_duration';

const MINUTE = 60_000;

it.each([
    [-10_000, '10 seconds ago', '10 seconds'],
    [-MINUTE, '1 minute ago', '1 minute'],
    [90 * MINUTE, 'in 2 hours', '2 hours'],
    [-3 * 24 * 60 * MINUTE, '3 days ago', '3 days'],
])('formats %i ms as "%s" and "%s"', (milliseconds, distance, duration) => {
    expect([formatDistance(milliseconds, 'en'), formatDuration(Math.abs(milliseconds), 'en')]).toEqual([
        distance,
        duration,
    ]);
});
