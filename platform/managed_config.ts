/** Setting name to text, as whoever manages the device laid them down; empty on a device that nobody manages. */
export type ManagedConfig = Record<string, string | undefined>;

interface ManagedData extends EventTarget {
    getManagedConfiguration: (names: string[]) => Promise<Record<string, unknown>>;
}

const SETTINGS = [
    'allowOtherServers',
    'blurApplicationScreen',
    'copyAndPasteProtection',
    'inAppPinCode',
    'inAppSessionAuth',
    'jailbreakProtection',
    'serverUrl',
    'timeout',
    'timeoutVPN',
    'username',
    'useVPN',
    'vendor',
];

const CHANGE = 'managedconfigurationchange';

const managed = (globalThis.navigator as {managed?: ManagedData} | undefined)?.managed;

let current: ManagedConfig = {};

/** The configuration as it was last read. */
export const getCachedConfig = (): ManagedConfig => current;

export async function getConfig(): Promise<ManagedConfig> {
    try {
        const settings = (await managed?.getManagedConfiguration(SETTINGS)) ?? {};
        current = Object.fromEntries(Object.entries(settings).map(([name, value]) => [name, String(value)]));
    } catch {
        // Browsers refuse to answer where nobody manages the app.
    }
    return current;
}

managed?.addEventListener(CHANGE, getConfig);

/** Returns the way to stop listening. */
export function addEventListener(
    _event: 'managedConfigDidChange',
    handler: (config: ManagedConfig) => void,
): () => void {
    const listener = async () => handler(await getConfig());
    managed?.addEventListener(CHANGE, listener);
    return () => managed?.removeEventListener(CHANGE, listener);
}
