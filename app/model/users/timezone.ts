import {deviceTimezone} from '@platform/device';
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

/** Offsets change only at full quarters of an hour. */
const QUARTER_MS = 900_000;

/** A zone's UTC offset in minutes, cached by the quarter of an hour. */
const offsetsOf = memoize((zone: string) => {
    const formatter = new Intl.DateTimeFormat('en', {timeZone: zone, timeZoneName: 'longOffset'});
    return memoize((quarter: number): number => {
        const [, sign, hours, minutes] = /GMT([+-])(\d+):(\d+)/.exec(formatter.format(quarter * QUARTER_MS)) ?? [];
        return (Number(hours ?? 0) * 60 + Number(minutes ?? 0)) * (sign === '-' ? -1 : 1);
    });
});

/** The current UTC offset in minutes of a zone, or of the device if the zone is missing or unknown. */
export const getUtcOffsetForTimeZone = (zone = ''): number =>
    getCanonicalTimezone(zone) ? offsetsOf(zone)(Math.floor(Date.now() / QUARTER_MS)) : -new Date().getTimezoneOffset();

/**
 * Returns a function that shifts timestamps so that formatting them in the device's zone gives the date and time of the
 * given zone. Without a known zone, it returns them unchanged.
 */
export function createDeviceClockShift(zone = ''): (time: number) => number {
    if (!zone || zone === deviceZoneBy(new Date().getTimezoneOffset()) || !getCanonicalTimezone(zone)) {
        return time => time;
    }
    const offsetAt = offsetsOf(zone);
    return time => time + (new Date(time).getTimezoneOffset() + offsetAt(Math.floor(time / QUARTER_MS))) * 60_000;
}

/** The display name of a zone: "New York" for "America/New_York". */
export const getTimezoneRegion = (zone: string): string =>
    zone.includes('/') ? zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ') : zone;
