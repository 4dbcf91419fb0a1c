export const DAY_MS = 86_400_000;

/* Compares dates in the device's time zone. The second date is today by default. */

type Day = Date | number;

export const isSameYear = (a: Day, b: Day = Date.now()): boolean =>
    new Date(a).getFullYear() === new Date(b).getFullYear();

export const isSameMonth = (a: Day, b: Day = Date.now()): boolean =>
    new Date(a).getMonth() === new Date(b).getMonth() && isSameYear(a, b);

export const isSameDay = (a: Day, b: Day = Date.now()): boolean =>
    new Date(a).getDate() === new Date(b).getDate() && isSameMonth(a, b);

export function isYesterday(day: Day, now: Day = Date.now()): boolean {
    const yesterday = new Date(now);
    yesterday.setDate(yesterday.getDate() - 1);
    return isSameDay(day, yesterday);
}
