/*
 * Picks the wording for a past time by testing ever larger units, and gets the text from the
 * function that the caller passes. Below one day only the elapsed seconds count; beyond that, the
 * local calendar also decides.
 */
import {isYesterday} from '@/utils/days';
import type {FormatText} from './use_text';

/* The units are in seconds. */
const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Formats how long before `now` something happened, such as "2 mins ago". "Yesterday" is the day before today. */
export function getFriendlyDate(text: FormatText, time: number, now = Date.now()): string {
    const seconds = (now - time) / 1000;
    // At least 1, because a calendar month can be shorter than 30 days: 28 days / 30 would give 0.
    const count = (unit: number) => ({count: Math.max(1, Math.floor(seconds / unit))});
    // A time in the future gives negative seconds, so it also ends here.
    if (seconds < MINUTE) {
        return text('friendly_date.now');
    }
    if (seconds < HOUR) {
        return text('friendly_date.minsAgo', count(MINUTE));
    }
    if (seconds < DAY) {
        return text('friendly_date.hoursAgo', count(HOUR));
    }
    const [then, today] = [new Date(time), new Date(now)];
    const isDayReached = today.getDate() >= then.getDate();
    if (seconds < 31 * DAY) {
        if (isYesterday(time, now)) {
            return text('friendly_date.yesterday');
        }
        // From 16 February to 15 March the day of the month isn't reached yet, so this gives "27
        // days ago". From 15 February it is reached, which gives a month.
        if (today.getMonth() === then.getMonth() || !isDayReached) {
            return text('friendly_date.daysAgo', count(DAY));
        }
    }
    // Exactly one calendar year can be 365 days, which the limit of 366 days below would still
    // count as 12 months.
    const isYearOver =
        today.getFullYear() !== then.getFullYear() && today.getMonth() >= then.getMonth() && isDayReached;
    return seconds < 366 * DAY && !isYearOver
        ? text('friendly_date.monthsAgo', count(30 * DAY))
        : text('friendly_date.yearsAgo', count(365 * DAY));
}
