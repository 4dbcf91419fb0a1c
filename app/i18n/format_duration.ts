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

/** A length of time as people say it: how many there are, rounded, of the largest unit that it fills. */
function inUnit(milliseconds: number): [count: number, unit: (typeof UNITS)[number][0] | 'second'] {
    const [unit, size] = UNITS.find(([, least]) => Math.abs(milliseconds) >= least) ?? ['second', SECOND];
    return [Math.round(milliseconds / size), unit];
}

const relativeFormats = memoize((locale: string) => new Intl.RelativeTimeFormat(locale, {numeric: 'always'}));

/** "5 minutes ago", "in 2 days". Times to come are positive. */
export function formatDistance(milliseconds: number, locale: string): string {
    const [count, unit] = inUnit(milliseconds);
    return relativeFormats(locale).format(count, unit);
}

/** "5 minutes". */
export function formatDuration(milliseconds: number, locale: string): string {
    const [count, unit] = inUnit(milliseconds);
    return new Intl.NumberFormat(locale, {style: 'unit', unit, unitDisplay: 'long'}).format(count);
}
