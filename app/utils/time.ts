import {DateTime} from 'luxon';

/** Returns the current time in a time zone. Without a known zone, in that of the device. */
export function getCurrentMomentForTimezone(zone?: string): DateTime {
    const now = DateTime.now();
    const there = now.setZone(zone || 'local');
    return there.isValid ? there : now;
}
