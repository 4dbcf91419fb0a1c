/*
 * Checks that the start of a day and the number of a day agree, on dates where the UTC offset
 * makes this hard.
 */
import {expect, it} from 'vitest';
import {getDayNumber, getDayStart} from './timezone';

it.each([
    ['Europe/Berlin', '2026-03-29', '2026-03-28T23:00', 'the clocks change in the night after midnight'],
    ['Europe/Berlin', '2026-03-30', '2026-03-29T22:00', 'they have changed the day before'],
    ['Africa/Cairo', '2026-04-24', '2026-04-23T22:00', 'they go forward at midnight, so the day begins at one o’clock'],
    ['Africa/Cairo', '2026-10-30', '2026-10-29T22:00', 'they go back at midnight, so the day before has an hour more'],
    ['Asia/Kathmandu', '2026-01-01', '2025-12-31T18:15', 'the offset is no full hour'],
])('in %s, %s begins at %s UTC: %s', (zone, date, start) => {
    const time = Date.parse(`${start}Z`);
    // A date without a time is parsed as midnight UTC, so the division gives a whole number.
    const day = Date.parse(date) / 86_400_000;
    expect(getDayStart(day, zone)).toBe(time);
    // The millisecond before must still belong to the previous day.
    expect([getDayNumber(time - 1, zone), getDayNumber(time, zone)]).toEqual([day - 1, day]);
});
