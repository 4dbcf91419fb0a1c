/*
 * Checks which day text and time are chosen for the end of a status, with both moments given as
 * wall-clock times in one fixed zone.
 */
import {DateTime} from 'luxon';
import {expect, it} from 'vitest';
import {describeExpiry} from './custom_status_expiry_text';

const ZONE = 'America/New_York';
const at = (text: string) => DateTime.fromISO(text, {zone: ZONE}).toMillis();
const now = at('2023-12-28T10:00');

// A day counts as ended if one more millisecond falls on the next day, as after 23:59:59.999. A
// different year takes precedence over the weekday, even four days ahead.
it.each([
    ['later today', '2023-12-28T15:30', {}, {day: undefined, showTime: true}],
    ['later today, with the word "today"', '2023-12-28T15:30', {showToday: true}, {day: 'today', showTime: true}],
    ['the end of today', '2023-12-28T23:59:59.999', {}, {day: 'today', showTime: false}],
    [
        'the end of today, with its time',
        '2023-12-28T23:59:59.999',
        {showTimeCompulsory: true},
        {day: 'today', showTime: true},
    ],
    ['the end of tomorrow', '2023-12-29T23:59:59.999', {}, {day: 'tomorrow', showTime: true}],
    ['in three days', '2023-12-31T09:00', {}, {day: 'dddd', showTime: false}],
    ['within the week, next year', '2024-01-01T00:00', {}, {day: 'MMM DD, YYYY', showTime: false}],
])('a status that ends %s', (_name, expiry, options, texts) => {
    expect(describeExpiry(at(expiry), now, ZONE, options)).toEqual(texts);
});

it('counts days correctly when daylight saving time begins', () => {
    // 5 November has 25 hours in this zone. Friday the 10th is six calendar days ahead and still
    // gets its weekday; the 11th is seven ahead and gets a date.
    const saturday = at('2023-11-04T20:00');
    expect(describeExpiry(at('2023-11-10T23:59:59.999'), saturday, ZONE).day).toBe('dddd');
    expect(describeExpiry(at('2023-11-11T00:00'), saturday, ZONE).day).toBe('MMM DD');
});
