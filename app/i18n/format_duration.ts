import {memoize} from '@/utils/memoize';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const UNITS = [
    ['year', 365 * DAY],
    ['month', 30 * DAY],
    ['day', DAY],
    ['hour', HOUR],
    ['minute', MINUTE],
] as const;

/** Converts a duration to the largest unit that it fills, rounded to a whole number. */
function toLargestUnit(milliseconds: number): [count: number, unit: (typeof UNITS)[number][0] | 'second'] {
    const [unit, size] = UNITS.find(([, least]) => Math.abs(milliseconds) >= least) ?? ['second', SECOND];
    return [Math.round(milliseconds / size), unit];
}

const relativeFormats = memoize((locale: string) => new Intl.RelativeTimeFormat(locale, {numeric: 'always'}));

/** Formats a time difference as "5 minutes ago" or, if it is positive, as "in 5 minutes". */
export function formatDistance(milliseconds: number, locale: string): string {
    const [count, unit] = toLargestUnit(milliseconds);
    return relativeFormats(locale).format(count, unit);
}

/** Formats a duration in its largest unit, rounded: "5 minutes". */
export function formatDuration(milliseconds: number, locale: string): string {
    const [count, unit] = toLargestUnit(milliseconds);
    return new Intl.NumberFormat(locale, {style: 'unit', unit, unitDisplay: 'long'}).format(count);
}
