/*
 * Checks the calculated end of a custom status against a fake clock, so that the expected times
 * are exact. The clock is set anew before each test, and tests that need another moment move it
 * themselves.
 */
import {afterEach, beforeEach, expect, test, vi} from 'vitest';
import type {CustomStatusDurationValue} from '@/model/users/custom_status';
import {getCurrentMomentForTimezone} from '@/utils/time';
import {calculateExpiryTime, getDuration, getNextHalfHour, toUtcText} from './custom_status_expiry';

// A Wednesday, with seconds that the results must drop: 10:17:43.500 plus 30 minutes gives
// 10:47:00.000.
beforeEach(() => vi.useFakeTimers({now: Date.UTC(2026, 11, 23, 10, 17, 43, 500)}));
afterEach(() => vi.useRealTimers());

test.each<[CustomStatusDurationValue, string, string, string]>([
    ['', 'UTC', 'en', ''],
    ['thirty_minutes', 'UTC', 'en', '2026-12-23T10:47:00.000Z'],
    ['four_hours', 'UTC', 'en', '2026-12-23T14:17:00.000Z'],
    ['today', 'Asia/Tokyo', 'en', '2026-12-23T14:59:59.999Z'],
    ['this_week', 'UTC', 'en-US', '2026-12-26T23:59:59.999Z'],
    ['this_week', 'UTC', 'de-DE', '2026-12-27T23:59:59.999Z'],
    ['date_and_time', 'UTC', 'en', '2026-12-23T10:30:00.000Z'],
])('a status for "%s" in %s with the locale %s expires at %s', (duration, zone, locale, end) => {
    expect(calculateExpiryTime(duration, '2026-12-23T10:30:00.000Z', zone, locale)).toBe(end);
});

test('a duration that only other apps offer counts as "date_and_time"', () => {
    expect(getDuration({emoji: 'tea', text: 'Tea', duration: 'two_hours'})).toBe('date_and_time');
});

test('the next half hour replaces a selected time that has passed', () => {
    // The selected 10:30:00 is 20 seconds old. The search starts from the next minute, 10:31,
    // because 10:30 is already a half hour and would stay as it is.
    vi.setSystemTime(Date.UTC(2026, 11, 23, 10, 30, 20));
    const end = calculateExpiryTime('date_and_time', '2026-12-23T10:30:00.000Z', 'UTC', 'en');
    expect(end).toBe('2026-12-23T11:00:00.000Z');
});

// Half hours are those of the local clock: in Kathmandu, 5:45 ahead, 10:17 UTC is 16:02, which
// rounds up to 16:30, or 10:45 UTC.
test.each([
    ['UTC', '10:17:43', '10:30'],
    ['UTC', '10:30:20', '11:00'],
    ['Asia/Kathmandu', '10:17:43', '10:45'],
])('finds the next half hour of the time zone %s at %s UTC', (zone, time, next) => {
    vi.setSystemTime(`2026-12-23T${time}Z`);
    expect(toUtcText(getNextHalfHour(getCurrentMomentForTimezone(zone)))).toBe(`2026-12-23T${next}:00.000Z`);
});
