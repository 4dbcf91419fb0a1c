/* Push notifications, which the service worker receives from the server through the browser vendor's push service. */

import {currentAppState, onAppStateChange} from './app_state';

/** The cache in which the service worker stores the notification that it starts the app for. */
const LAUNCH_CACHE = 'corvantis-launch';

/** The lock by which the service worker knows that the user can see the app. */
const ACTIVE_LOCK = 'corvantis-active';

/** The prefix of the device id, by which servers recognise how to send notifications. */
const DEVICE_PREFIX = 'android_rn';

const toBase64Url = (binary: string) => btoa(binary).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');

const keyOf = ({options}: PushSubscription) =>
    toBase64Url(String.fromCharCode(...new Uint8Array(options.applicationServerKey ?? new ArrayBuffer())));

/** A notification was tapped, or arrived while the app was visible or hidden. */
type NotificationEvent =
    'onNotificationOpened' | 'onNotificationReceivedForeground' | 'onNotificationReceivedBackground';

/** Holds the lock while the user can see the app. */
function holdActiveLock(): void {
    let release = () => {};
    const update = () => {
        release();
        if (currentAppState() === 'active') {
            const released = new Promise<void>(resolve => {
                release = resolve;
            });
            navigator.locks?.request(ACTIVE_LOCK, {mode: 'shared'}, () => released).catch(() => undefined);
        }
    };
    onAppStateChange(update);
    update();
}

/**
 * Calls the listener when a push notification arrives, and when the user taps a notification. The one that started the
 * app is only in `getInitialNotification`.
 */
export function onNotification<Payload>(listener: (event: NotificationEvent, payload: Payload) => void): void {
    const worker = globalThis.navigator?.serviceWorker;
    worker?.addEventListener('message', ({data}) => {
        if (data?.push) {
            const {payload, tapped} = data.push;
            const place = currentAppState() === 'active' ? 'Foreground' : 'Background';
            listener(tapped ? 'onNotificationOpened' : `onNotificationReceived${place}`, payload);
        }
    });
    worker?.startMessages();
    holdActiveLock();
}

/** Returns the payload of the notification that started the app. A second call returns nothing. */
export async function getInitialNotification<Payload>(): Promise<Payload | undefined> {
    const left = await globalThis.caches?.match('/', {cacheName: LAUNCH_CACHE});
    if (left) {
        await caches.delete(LAUNCH_CACHE);
    }
    return left?.json();
}

let hasAsked = false;

/** Asks for the permission to show notifications, at most once after each start. */
export async function requestNotificationPermission(): Promise<void> {
    if (globalThis.Notification?.permission === 'default' && !hasAsked) {
        hasAsked = true;
        await Notification.requestPermission();
    }
}

const getPushManager = async (): Promise<PushManager | undefined> =>
    (await globalThis.navigator?.serviceWorker?.getRegistration())?.pushManager;

/** Ends the push subscription, so that the push service rejects further notifications of the server. */
export async function unsubscribeFromPush(): Promise<void> {
    const subscription = await (await getPushManager())?.getSubscription();
    await subscription?.unsubscribe();
}

/**
 * Returns the device id with which the server can send notifications. Undefined without permission. A subscription is
 * valid only for the server with that key, so the one for another server is replaced. With `renews`, any existing
 * subscription is replaced.
 */
export async function subscribeToPush(serverKey: string, renews: boolean): Promise<string | undefined> {
    const pushManager = await getPushManager();
    if (!pushManager || globalThis.Notification?.permission !== 'granted') {
        return undefined;
    }
    const known = await pushManager.getSubscription();
    if (known && (renews || keyOf(known) !== serverKey)) {
        await known.unsubscribe();
    }
    const subscription = await pushManager.subscribe({userVisibleOnly: true, applicationServerKey: serverKey});
    return `${DEVICE_PREFIX}:${toBase64Url(JSON.stringify(subscription))}`;
}
