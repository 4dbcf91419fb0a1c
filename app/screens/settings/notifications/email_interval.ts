import {Preferences} from '@/model/settings/preferences';

const {INTERVAL_IMMEDIATE, INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR, INTERVAL_NEVER} = Preferences;

const OFFERED = {
    batching: [INTERVAL_IMMEDIATE, INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR],
    plain: [INTERVAL_IMMEDIATE],
};

/** How often mails are sent, in seconds, by what is stored and what the server can do. */
export function getEmailInterval(isEnabled: boolean, hasBatching: boolean, stored: number): number {
    if (!isEnabled) {
        return INTERVAL_NEVER;
    }
    if (stored === INTERVAL_NEVER) {
        return INTERVAL_IMMEDIATE;
    }
    const offered: readonly number[] = hasBatching ? OFFERED.batching : OFFERED.plain;
    const usual = hasBatching ? INTERVAL_FIFTEEN_MINUTES : INTERVAL_IMMEDIATE;
    return offered.includes(stored) ? stored : usual;
}

/** The same for preferences and options, which are texts. */
export const computeEmailInterval = (isEnabled: boolean, hasBatching: boolean, stored: string): string =>
    String(getEmailInterval(isEnabled, hasBatching, Number.parseInt(stored, 10)));
