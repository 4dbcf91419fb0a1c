/*
 * Checks that fractions are dropped, as 65.9 gives 01:05, and that the hour width shows only past
 * 59:59.
 */
import {expect, it} from 'vitest';
import {formatPlayingTime} from './playing_time';

it.each([
    [0, '00:00', '00:00'],
    [65.9, '01:05', '01:05'],
    [3599, '59:59', '59:59'],
    [3725, '01:02:05', '1:02:05'],
])('formats %f seconds as %s, or with one hour digit as %s', (seconds, text, short) => {
    expect([formatPlayingTime(seconds), formatPlayingTime(seconds, 1)]).toEqual([text, short]);
});
