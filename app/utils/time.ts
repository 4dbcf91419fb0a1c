import {DateTime} from 'luxon';

/** The current time in a zone; in the device's own when none is given or the zone is unknown. */
export function getCurrentMomentForTimezone(zone?: string): DateTime {
    const now = DateTime.now();
    const there = now.setZone(zone || 'local');
    return there.isValid ? there : now;
}

/** How many minutes a zone is ahead of UTC now. */
export const getUtcOffsetForTimeZone = (zone: string): number => getCurrentMomentForTimezone(zone).offset;

export const getDeviceUtcOffset = (): number => getCurrentMomentForTimezone().offset;
