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

/** What a zone is called: "New York" for "America/New_York". */
export const getTimezoneRegion = (zone: string): string =>
    zone.includes('/') ? zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ') : zone;
