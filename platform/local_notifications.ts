import {getItem, removeItem, setItem} from './app_storage';
import {setBadgeCount} from './badge';

/** All fields but the `body` are passed to the app when the user taps the notification. */
interface LocalNotification {
    body: string;
    sender_id?: string;
    sender_name?: string;
    userInfo?: Record<string, unknown>;
}

/** A notification that the app shows at a later time. */
export interface ScheduledNotification extends LocalNotification {
    /** In milliseconds since 1970. */
    fireDate: number;
}

/** Why a notification is not shown: the user has not allowed it, or the browser has none on this page. */
type NotificationFault = 'blocked' | 'unavailable';

const SCHEDULE_KEY = '@scheduledNotifications';

/** Browsers run timers with a longer delay at once. */
const MAX_TIMER_MS = 2 ** 31 - 1;

let timer: ReturnType<typeof setTimeout> | undefined;

const readSchedule = async (): Promise<ScheduledNotification[]> => JSON.parse((await getItem(SCHEDULE_KEY)) ?? '[]');

async function show({body, ...data}: LocalNotification): Promise<NotificationFault | undefined> {
    const worker = await navigator.serviceWorker?.getRegistration();
    if (!worker || !globalThis.Notification) {
        return 'unavailable';
    }
    if (Notification.permission !== 'granted') {
        return 'blocked';
    }
    await worker.showNotification('Corvantis', {body, data});
    return undefined;
}

/** Shows a notification at once, after asking the user for permission. Returns the reason if that is not possible. */
export async function localNotification(notification: LocalNotification): Promise<NotificationFault | undefined> {
    await globalThis.Notification?.requestPermission();
    return show(notification);
}

/**
 * Shows the notifications that are due, and sets a timer for the next one. Those that become due while the app is closed are
 * shown at its next start.
 */
export async function showDueNotifications(): Promise<void> {
    clearTimeout(timer);
    const schedule = await readSchedule();
    const now = Date.now();
    const upcoming = schedule.filter(({fireDate}) => fireDate > now);
    if (upcoming.length < schedule.length) {
        await setItem(SCHEDULE_KEY, JSON.stringify(upcoming));
        await Promise.all(schedule.filter(({fireDate}) => fireDate <= now).map(show));
    }
    if (upcoming.length) {
        const wait = Math.min(...upcoming.map(({fireDate}) => fireDate)) - now;
        timer = setTimeout(showDueNotifications, Math.min(wait, MAX_TIMER_MS));
    }
}

/** Stores a notification until its `fireDate`. Doesn't ask for permission: without it, the notification is never shown. */
export async function scheduleNotification(notification: ScheduledNotification): Promise<void> {
    await setItem(SCHEDULE_KEY, JSON.stringify([...(await readSchedule()), notification]));
    await showDueNotifications();
}

/** Cancels the scheduled notifications. Those that the system already shows stay. */
export async function cancelAllLocalNotifications(): Promise<void> {
    clearTimeout(timer);
    await removeItem(SCHEDULE_KEY);
}

/** The message of a notification, with its channel and thread. */
export interface NotificationData {
    post_id?: string;
    channel_id?: string;
    root_id?: string;
    /** The time of a push message's notification. */
    shown_at?: number;
}

/** Closes the notifications that the system shows. With `matches`, only those for which it returns true. */
export async function closeNotifications(matches: (data: NotificationData) => boolean = () => true): Promise<void> {
    const worker = await globalThis.navigator?.serviceWorker?.getRegistration();
    for (const notification of (await worker?.getNotifications()) ?? []) {
        if (matches(notification.data ?? {})) {
            notification.close();
        }
    }
}

/** Cancels the scheduled notifications, closes those that the system shows, and removes the number on the app's icon. */
export async function clearNotifications(): Promise<void> {
    await cancelAllLocalNotifications();
    await closeNotifications();
    await setBadgeCount(0);
}
