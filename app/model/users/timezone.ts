import {deviceTimezone} from '@platform/device';
import {perKey} from '@/utils/per_key';
import type {UserTimezone} from './types';

export {deviceTimezone as getDeviceTimezone} from '@platform/device';

/** The zone in use. The server keeps the flag as a text, screens as a flag. */
export function getUserCurrentTimezone(timezone?: UserTimezone | null): string | undefined {
    if (!timezone) {
        return undefined;
    }
    return String(timezone.useAutomaticTimezone) === 'true' ? timezone.automaticTimezone : timezone.manualTimezone;
}

/** The zone itself when the device knows it; nothing, which stands for the device's own, when not. */
export const knownZone = perKey((zone): string | undefined => {
    try {
        return new Intl.DateTimeFormat('en', {timeZone: zone}).resolvedOptions().timeZone;
    } catch {
        return undefined;
    }
});

/** Asking for the device's zone takes long. One that moves to another zone has another offset, as a rule. */
const deviceZoneBy = perKey((_offset: number) => deviceTimezone());

/** Clocks are changed on quarters of an hour. */
const QUARTER = 900_000;

/** How many minutes a zone is ahead of UTC, by the quarter of an hour. */
const offsetsOf = perKey((zone: string) => {
    const formatter = new Intl.DateTimeFormat('en', {timeZone: zone, timeZoneName: 'longOffset'});
    return perKey((quarter: number): number => {
        const [, sign, hours, minutes] = /GMT([+-])(\d+):(\d+)/.exec(formatter.format(quarter * QUARTER)) ?? [];
        return (Number(hours ?? 0) * 60 + Number(minutes ?? 0)) * (sign === '-' ? -1 : 1);
    });
});

/** How many minutes a zone, or the device's own, is ahead of UTC at a time. */
export const getUtcOffset = (zone = '', time = Date.now()): number =>
    knownZone(zone) ? offsetsOf(zone)(Math.floor(time / QUARTER)) : -new Date(time).getTimezoneOffset();

/** Moves times so that the device's calendar and clock say of them what those of the zone say. */
export function toDeviceClock(zone = ''): (time: number) => number {
    if (!zone || zone === deviceZoneBy(new Date().getTimezoneOffset()) || !knownZone(zone)) {
        return time => time;
    }
    const offsetAt = offsetsOf(zone);
    return time => time + (new Date(time).getTimezoneOffset() + offsetAt(Math.floor(time / QUARTER))) * 60_000;
}

/** What a zone is called: "New York" for "America/New_York". */
export const getTimezoneRegion = (zone: string): string =>
    zone.includes('/') ? zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ') : zone;
