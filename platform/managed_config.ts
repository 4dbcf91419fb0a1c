/** The settings from the organisation that manages the device. Empty on other devices. */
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

const CHANGE_EVENT = 'managedconfigurationchange';

const managed = (globalThis.navigator as {managed?: ManagedData} | undefined)?.managed;

let current: ManagedConfig = {};

/** Returns the configuration from the last call of `getConfig`. Empty before the first. */
export const getCachedConfig = (): ManagedConfig => current;

/** Reads the current configuration, and keeps it for `getCachedConfig`. */
export async function getConfig(): Promise<ManagedConfig> {
    try {
        const settings = (await managed?.getManagedConfiguration(SETTINGS)) ?? {};
        current = Object.fromEntries(Object.entries(settings).map(([name, value]) => [name, String(value)]));
    } catch {
        // Browsers throw if the device or the app is not managed.
    }
    return current;
}

managed?.addEventListener(CHANGE_EVENT, getConfig);

/** Calls the handler when the configuration changes. Returns a function that removes it. */
export function addEventListener(
    _event: 'managedConfigDidChange',
    handler: (config: ManagedConfig) => void,
): () => void {
    const listener = async () => handler(await getConfig());
    managed?.addEventListener(CHANGE_EVENT, listener);
    return () => managed?.removeEventListener(CHANGE_EVENT, listener);
}

/** Keeps the browser from copying and cutting selected text while the management forbids copying. */
export function preventForbiddenCopying(): void {
    const prevent = (event: Event) => {
        if (current.copyAndPasteProtection === 'true') {
            event.preventDefault();
        }
    };
    document.addEventListener('copy', prevent);
    document.addEventListener('cut', prevent);
}
