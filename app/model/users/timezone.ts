import {deviceTimezone} from '@platform/device';
import {DAY_MS} from '@/utils/days';
import {memoize} from '@/utils/memoize';
import type {UserTimezone} from './types';

export {deviceTimezone as getDeviceTimezone} from '@platform/device';

/** Returns the automatic or the manual time zone, as the user has chosen. */
export function getUserCurrentTimezone(timezone?: UserTimezone | null): string | undefined {
    if (!timezone) {
        return undefined;
    }
    return String(timezone.useAutomaticTimezone) === 'true' ? timezone.automaticTimezone : timezone.manualTimezone;
}

/** The zone's canonical name, or undefined when the device does not know the zone. */
export const getCanonicalTimezone = memoize((zone): string | undefined => {
    try {
        return new Intl.DateTimeFormat('en', {timeZone: zone}).resolvedOptions().timeZone;
    } catch {
        return undefined;
    }
});

/**
 * Cached by the device's UTC offset, as reading the zone is slow. A device that changes zones mostly changes its
 * offset.
 */
const deviceZoneBy = memoize((_offset: number) => deviceTimezone());

const MINUTE_MS = 60_000;
/** Offsets change only at full quarters of an hour. */
const QUARTER_MS = 15 * MINUTE_MS;

/** A zone's UTC offset in minutes at a time. Formatting is slow, so it runs only once for most days. */
const offsetsOf = memoize((zone: string) => {
    const formatter = new Intl.DateTimeFormat('en', {timeZone: zone, timeZoneName: 'longOffset'});
    const readOffset = memoize((time: number): number => {
        const [, sign, hours, minutes] = /GMT([+-])(\d+):(\d+)/.exec(formatter.format(time)) ?? [];
        return (Number(hours ?? 0) * 60 + Number(minutes ?? 0)) * (sign === '-' ? -1 : 1);
    });
    return (time: number): number => {
        const start = time - (time % DAY_MS);
        const offset = readOffset(start);
        return offset === readOffset(start + DAY_MS) ? offset : readOffset(time - (time % QUARTER_MS));
    };
});

/** Whether a zone is known, and isn't the device's. */
const isElsewhere = (zone: string): boolean =>
    zone !== '' && zone !== deviceZoneBy(new Date().getTimezoneOffset()) && Boolean(getCanonicalTimezone(zone));

/** The UTC offset in minutes of a zone, or of the device if the zone is missing or unknown, by default the current one. */
export const getUtcOffsetForTimeZone = (zone = '', time = Date.now()): number =>
    isElsewhere(zone) ? offsetsOf(zone)(time) : -new Date(time).getTimezoneOffset();

/** Numbers the calendar days in a zone. Day 0 is 1 January 1970. */
export const getDayNumber = (time: number, zone?: string): number =>
    Math.floor((time + getUtcOffsetForTimeZone(zone, time) * MINUTE_MS) / DAY_MS);

/** Returns the time at which a day begins in a zone. */
export function getDayStart(dayNumber: number, zone?: string): number {
    const midnight = dayNumber * DAY_MS;
    const before = getUtcOffsetForTimeZone(zone, midnight - DAY_MS);
    const after = getUtcOffsetForTimeZone(zone, midnight + DAY_MS);
    const earliest = midnight - Math.max(before, after) * MINUTE_MS;
    // The clocks can change in between, and even at midnight.
    return before === after || getDayNumber(earliest, zone) >= dayNumber
        ? earliest
        : midnight - Math.min(before, after) * MINUTE_MS;
}

/** The display name of a zone: "New York" for "America/New_York". */
export const getTimezoneRegion = (zone: string): string =>
    zone.includes('/') ? zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ') : zone;
