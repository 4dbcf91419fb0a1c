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

export const DateTypes = {
    SECONDS: {
        MINUTE: 60,
        HOUR: 3600,
        DAY: 86400,
        DAYS_30: 2592000,
        DAYS_31: 2678400,
        DAYS_365: 31536000,
        DAYS_366: 31622400,
    },
} as const;
