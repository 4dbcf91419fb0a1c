import type {DatePattern} from '@/i18n/format_date';
import {DAY_MS} from '@/utils/days';
import {getDayNumber} from './timezone';

interface ExpiryOptions {
    /** Names the day even if it is today. */
    showToday?: boolean;
    /** Always includes the time. */
    showTimeCompulsory?: boolean;
}

interface ExpiryTexts {
    /** A word, or the pattern for formatting the date. Undefined if the time is enough. */
    day?: 'today' | 'tomorrow' | DatePattern;
    showTime: boolean;
}

const yearOf = (day: number): number => new Date(day * DAY_MS).getUTCFullYear();

function nameDay(day: number, today: number): ExpiryTexts['day'] {
    if (day === today + 1) {
        return 'tomorrow';
    }
    if (yearOf(day) !== yearOf(today)) {
        return 'MMM DD, YYYY';
    }
    return day <= today + 6 ? 'dddd' : 'MMM DD';
}

/**
 * Chooses how to write the end of a custom status: as a word or date, and with or without the time. Days are those of
 * `zone`, or of the device's zone if it is missing or unknown.
 */
export function describeExpiry(
    expiry: number,
    now: number,
    zone = '',
    {showToday = false, showTimeCompulsory = false}: ExpiryOptions = {},
): ExpiryTexts {
    const day = getDayNumber(expiry, zone);
    const today = getDayNumber(now, zone);
    if (day > today) {
        return {day: nameDay(day, today), showTime: showTimeCompulsory || day === today + 1};
    }
    const isEndOfToday = day === today && getDayNumber(expiry + 1, zone) > today;
    return {day: isEndOfToday || showToday ? 'today' : undefined, showTime: showTimeCompulsory || !isEndOfToday};
}
