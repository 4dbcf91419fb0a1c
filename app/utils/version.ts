import {perKey} from './per_key';

/** Asked with every change of the store, of the few versions that there are. */
const numbers = perKey((version: string): [number, number, number] => {
    const [major = 0, minor = 0, patch = 0] = version.split('.').map(part => Number.parseInt(part, 10) || 0);
    return [major, minor, patch];
});

/** Whether a server version such as "5.37.0" is the given release or a later one. */
export function isMinimumServerVersion(version: string | undefined, major: number, minor = 0, patch = 0): boolean {
    if (!version) {
        return false;
    }
    const parts = numbers(version);
    const wanted = [major, minor, patch];
    const index = parts.findIndex((part, i) => part !== wanted[i]);
    return index < 0 || (parts[index] as number) > (wanted[index] as number);
}

/** The release in a server's long version text: its first three numbers. */
export function semverFromServerVersion(version: unknown): string | undefined {
    return typeof version === 'string' && version ? numbers(version).join('.') : undefined;
}

/** Whether the state that an earlier version of the app stored can be used: one version left it damaged. */
export const validatePreviousVersion = (version: string): boolean => version !== '1.29.0';
