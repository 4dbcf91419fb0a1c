import {memoize} from './memoize';

/** Cached, because selectors call it at every change of the store. */
const parseVersion = memoize((version: string): [number, number, number] => {
    const [major = 0, minor = 0, patch = 0] = version.split('.').map(part => Number.parseInt(part, 10) || 0);
    return [major, minor, patch];
});

/** Whether a server version such as "5.37.0" is the given release or a later one. False without a version. */
export function isMinimumServerVersion(version: string | undefined, major: number, minor = 0, patch = 0): boolean {
    if (!version) {
        return false;
    }
    const parts = parseVersion(version);
    const required = [major, minor, patch];
    const index = parts.findIndex((part, i) => part !== required[i]);
    return index < 0 || (parts[index] as number) > (required[index] as number);
}

/** Returns the first three numbers of a server's version: "6.3.0.6.3.0.5b1f6e.true" gives "6.3.0". */
export function semverFromServerVersion(version: unknown): string | undefined {
    return typeof version === 'string' && version ? parseVersion(version).join('.') : undefined;
}

/** Whether the state that a previous version of the app has stored is usable. Version 1.29.0 stored invalid states. */
export const validatePreviousVersion = (version: string): boolean => version !== '1.29.0';
