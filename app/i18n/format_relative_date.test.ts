/*
 * Checks the English wording of past times against a clock that stands at noon on 15 March 2026;
 * months count from 0.
 */
import {afterEach, beforeEach, expect, test, vi} from 'vitest';
import {getFriendlyDate} from './format_relative_date';
import {getTextIn} from './locales';

beforeEach(() => vi.useFakeTimers({now: new Date(2026, 2, 15, 12)}));
afterEach(() => vi.useRealTimers());

// The rows lie on both sides of each limit: 13:00 on the day before is 23 hours ago, but 11:00 is
// 25 hours ago and so "Yesterday".
test.each([
    [new Date(2026, 2, 15, 12, 1), 'Now'],
    [new Date(2026, 2, 15, 11, 58), '2 mins ago'],
    [new Date(2026, 2, 14, 13), '23 hours ago'],
    [new Date(2026, 2, 14, 11), 'Yesterday'],
    [new Date(2026, 2, 13, 13), '1 day ago'],
    [new Date(2026, 1, 16, 12), '27 days ago'],
    [new Date(2026, 1, 15, 11), '1 month ago'],
    [new Date(2025, 2, 16, 12), '12 months ago'],
    [new Date(2025, 2, 15, 11), '1 year ago'],
    [new Date(2023, 2, 1), '3 years ago'],
])('formats %s as "%s"', (time, expected) => {
    expect(getFriendlyDate((id, values) => getTextIn('en', id, values), time.getTime())).toBe(expected);
});
