import {expect, it} from 'vitest';
import {getSearchUtcOffset} from './search';

it.each([
    ['cake on:2026-07-01', 120],
    ['after: 2026-01-31 before:2026-07-01', 60],
    // The clocks go forward three hours after this day has begun.
    ['-before:soon on:2026-03-29', 60],
])('searches for "%s" with the UTC offset of that date', (terms, offset) => {
    expect(getSearchUtcOffset(terms, 'Europe/Berlin')).toBe(offset);
});
