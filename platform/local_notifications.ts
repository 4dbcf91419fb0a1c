import {getItem, removeItem, setItem} from './app_storage';

/** A notification that the app gives itself, for a time to come. */
export interface ScheduledNotification {
    fireDate: number;
    body: string;
    userInfo?: Record<string, unknown>;
}

const SCHEDULE = '@scheduledNotifications';

/** Timers that are set for any longer run out at once. */
const LONGEST_WAIT = 2 ** 31 - 1;

let timer: ReturnType<typeof setTimeout> | undefined;

const readSchedule = async (): Promise<ScheduledNotification[]> => JSON.parse((await getItem(SCHEDULE)) ?? '[]');

async function show({body, userInfo}: Omit<ScheduledNotification, 'fireDate'>): Promise<void> {
    if (globalThis.Notification?.permission === 'granted') {
        const worker = await navigator.serviceWorker?.getRegistration();
        await worker?.showNotification('Corvantis', {body, data: {userInfo}});
    }
}

/** Shows a notification that the user has asked for, after asking for permission. */
export async function localNotification(notification: Omit<ScheduledNotification, 'fireDate'>): Promise<void> {
    await globalThis.Notification?.requestPermission();
    await show(notification);
}

/**
 * Shows what is due and waits for the next. Browsers keep no dates for a page, so what falls due while the app is
 * closed is shown at its next start.
 */
export async function followSchedule(): Promise<void> {
    clearTimeout(timer);
    const schedule = await readSchedule();
    const now = Date.now();
    const ahead = schedule.filter(({fireDate}) => fireDate > now);
    if (ahead.length < schedule.length) {
        await setItem(SCHEDULE, JSON.stringify(ahead));
        await Promise.all(schedule.filter(({fireDate}) => fireDate <= now).map(show));
    }
    if (ahead.length) {
        const wait = Math.min(...ahead.map(({fireDate}) => fireDate)) - now;
        timer = setTimeout(followSchedule, Math.min(wait, LONGEST_WAIT));
    }
}

export async function scheduleNotification(notification: ScheduledNotification): Promise<void> {
    await setItem(SCHEDULE, JSON.stringify([...(await readSchedule()), notification]));
    await followSchedule();
}

export async function cancelAllLocalNotifications(): Promise<void> {
    clearTimeout(timer);
    await removeItem(SCHEDULE);
}

/** Where a notification leads. */
export interface NotificationData {
    channel_id?: string;
    root_id?: string;
}

/** Takes back what the system still shows, or those of it that the test picks out. */
export async function closeNotifications(isMeant: (data: NotificationData) => boolean = () => true): Promise<void> {
    const worker = await navigator.serviceWorker?.getRegistration();
    for (const notification of (await worker?.getNotifications()) ?? []) {
        if (isMeant(notification.data ?? {})) {
            notification.close();
        }
    }
}

/** Also takes back what the system still shows. */
export async function clearNotifications(): Promise<void> {
    await cancelAllLocalNotifications();
    await closeNotifications();
}
