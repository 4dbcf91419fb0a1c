import {Preferences} from '@/model/settings/preferences';

const {INTERVAL_IMMEDIATE, INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR, INTERVAL_NEVER} = Preferences;

const OFFERED_INTERVALS = {
    batching: [INTERVAL_IMMEDIATE, INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR],
    plain: [INTERVAL_IMMEDIATE],
};

/**
 * Returns the interval between emails in seconds: the stored one, or 0 if emails are off. A stored 0 becomes the
 * shortest interval, and one that the server does not offer becomes its default. Without batching, servers offer only
 * the shortest.
 */
export function getEmailInterval(isEnabled: boolean, hasBatching: boolean, stored: number): number {
    if (!isEnabled) {
        return INTERVAL_NEVER;
    }
    if (stored === INTERVAL_NEVER) {
        return INTERVAL_IMMEDIATE;
    }
    const offered: readonly number[] = hasBatching ? OFFERED_INTERVALS.batching : OFFERED_INTERVALS.plain;
    const defaultInterval = hasBatching ? INTERVAL_FIFTEEN_MINUTES : INTERVAL_IMMEDIATE;
    return offered.includes(stored) ? stored : defaultInterval;
}

/** `getEmailInterval` for preferences and form options, which are strings. */
export const computeEmailInterval = (isEnabled: boolean, hasBatching: boolean, stored: string): string =>
    String(getEmailInterval(isEnabled, hasBatching, Number.parseInt(stored, 10)));
