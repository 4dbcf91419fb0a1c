import {getUserCurrentTimezone, knownZone} from '@/model/users/timezone';
import type {UserTimezone} from '@/model/users/types';

/** What each pattern shows; the order and the words are those of the reader's language. Only English writes "05". */
const PATTERNS = {
    'ddd, MMM DD, YYYY': {weekday: 'short', month: 'short', day: '2-digit', year: 'numeric'},
    'MMM DD, YYYY': {month: 'short', day: '2-digit', year: 'numeric'},
    'MMM DD': {month: 'short', day: '2-digit'},
    dddd: {weekday: 'long'},
    LL: {dateStyle: 'long'},
    'H:mm': {hour: 'numeric', minute: '2-digit', hourCycle: 'h23'},
    // With `hour12`, some browsers say "0:05 AM" after midnight.
    'h:mm A': {hour: 'numeric', minute: '2-digit', hourCycle: 'h12'},
} as const satisfies Record<string, Intl.DateTimeFormatOptions>;

export type DatePattern = keyof typeof PATTERNS;

/** A moment: milliseconds since 1970, or a text that says it. */
export type Moment = number | string | Date;

/** A zone's name, or a user's choice of zones. The device's own zone when it is empty or unknown. */
export type ZoneChoice = string | UserTimezone | null;

const formatters = new Map<string, Intl.DateTimeFormat>();

/** Making a formatter takes far longer than using it, and rows of messages each have a time. */
function formatterOf(pattern: DatePattern, locale: string, zone = ''): Intl.DateTimeFormat {
    const key = `${pattern}|${locale}|${zone}`;
    let formatter = formatters.get(key);
    if (!formatter) {
        const fields: Intl.DateTimeFormatOptions = {...PATTERNS[pattern], timeZone: knownZone(zone)};
        if (fields.day && !locale.startsWith('en')) {
            fields.day = 'numeric';
        }
        formatter = new Intl.DateTimeFormat(locale, fields);
        formatters.set(key, formatter);
    }
    return formatter;
}

/** Empty for a text that says no time: some come from other users. */
export function formatDate(value: Moment, pattern: DatePattern, locale: string, timezone?: ZoneChoice): string {
    const date = new Date(value);
    if (Number.isNaN(date.getTime())) {
        return '';
    }
    const zone = typeof timezone === 'string' ? timezone : getUserCurrentTimezone(timezone);
    // The clock of 24 hours looks the same everywhere, and its hours have no leading zero.
    return pattern === 'H:mm'
        ? formatterOf(pattern, 'en', zone).format(date).replace(/^0/, '')
        : formatterOf(pattern, locale, zone).format(date);
}
