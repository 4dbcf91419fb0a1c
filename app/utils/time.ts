import {DateTime} from 'luxon';

/** The current time in a zone; in the device's own when none is given or the zone is unknown. */
export function getCurrentMomentForTimezone(zone?: string): DateTime {
    const now = DateTime.now();
    const there = now.setZone(zone || 'local');
    return there.isValid ? there : now;
}
