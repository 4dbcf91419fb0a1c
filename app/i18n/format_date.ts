import {getCanonicalTimezone, getUserCurrentTimezone} from '@/model/users/timezone';
import type {UserTimezone} from '@/model/users/types';

/** The parts of each pattern. Only English shows days with a leading zero. */
const PATTERNS = {
    'ddd, MMM DD, YYYY': {weekday: 'short', month: 'short', day: '2-digit', year: 'numeric'},
    'MMM DD, YYYY': {month: 'short', day: '2-digit', year: 'numeric'},
    'MMM DD': {month: 'short', day: '2-digit'},
    dddd: {weekday: 'long'},
    LL: {dateStyle: 'long'},
    'H:mm': {hour: 'numeric', minute: '2-digit', hourCycle: 'h23'},
    // With `hour12`, some browsers format midnight as "0:05 AM".
    'h:mm A': {hour: 'numeric', minute: '2-digit', hourCycle: 'h12'},
} as const satisfies Record<string, Intl.DateTimeFormatOptions>;

export type DatePattern = keyof typeof PATTERNS;

/** Milliseconds since 1970, an ISO text or a date. */
export type Moment = number | string | Date;

/** The name of a time zone, or a user's time zone settings. Empty and unknown zones stand for the device's own. */
export type ZoneChoice = string | UserTimezone | null;

const formatters = new Map<string, Intl.DateTimeFormat>();

/** Returns a cached formatter. Creating one takes much longer than using it, and each message shows a time. */
function getFormatter(pattern: DatePattern, locale: string, zone = ''): Intl.DateTimeFormat {
    // A formatter keeps the device's zone from its creation, and the device can change zones.
    const key = `${pattern}|${locale}|${zone || new Date().getTimezoneOffset()}`;
    let formatter = formatters.get(key);
    if (!formatter) {
        const fields: Intl.DateTimeFormatOptions = {...PATTERNS[pattern], timeZone: getCanonicalTimezone(zone)};
        if (fields.day && !locale.startsWith('en')) {
            fields.day = 'numeric';
        }
        formatter = new Intl.DateTimeFormat(locale, fields);
        formatters.set(key, formatter);
    }
    return formatter;
}

/**
 * Formats a date. The pattern chooses the parts, and the locale their order and words. Returns an empty text for an
 * invalid date, which another user may have sent.
 */
export function formatDate(value: Moment, pattern: DatePattern, locale: string, timezone?: ZoneChoice): string {
    const date = new Date(value);
    if (Number.isNaN(date.getTime())) {
        return '';
    }
    const zone = typeof timezone === 'string' ? timezone : getUserCurrentTimezone(timezone);
    // The 24-hour format is the same in every language, without a leading zero.
    return pattern === 'H:mm'
        ? getFormatter(pattern, 'en', zone).format(date).replace(/^0/, '')
        : getFormatter(pattern, locale, zone).format(date);
}
