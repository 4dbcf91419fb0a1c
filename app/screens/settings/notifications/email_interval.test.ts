/*
 * Checks which interval is shown for combinations of the email switch, batching and the stored
 * number, including 0 and NaN.
 */
import {expect, test} from 'vitest';
import {getEmailInterval} from './email_interval';

test.each([
    [false, true, 3600, 0],
    [true, true, -1, 900],
    [true, true, 3600, 3600],
    [true, false, 900, 30],
    [true, false, -1, 30],
    [true, true, 0, 30],
    [true, true, Number.NaN, 900],
])('enabled: %s, batching: %s, stored %d shows %d', (isEnabled, hasBatching, stored, shown) => {
    expect(getEmailInterval(isEnabled, hasBatching, stored)).toBe(shown);
});
