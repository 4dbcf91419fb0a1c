import {generateVAPIDKeys, type PushSubscription, type RequestOptions, sendNotification, WebPushError} from 'web-push';

/**
 * The data of a push message: a new post, the channel or thread whose notifications are removed ("clear"), or the end
 * of the session. Clients expect all values as texts.
 */
export interface PushPayload {
    type: 'message' | 'clear' | 'session';
    [name: string]: string;
}

type Deliver = (subscription: PushSubscription, text: string, options: RequestOptions) => Promise<unknown>;

const DEVICE_PREFIX = 'android_rn:';
const EXPIRED_STATUSES = [404, 410];
const DAY_IN_SECONDS = 24 * 60 * 60;

/** Parses the push subscription in a device id: "android_rn:" and the subscription's JSON in base64url. */
function parseSubscription(deviceId: string): PushSubscription | undefined {
    if (!deviceId.startsWith(DEVICE_PREFIX)) {
        return undefined;
    }
    try {
        const {endpoint, keys} = JSON.parse(Buffer.from(deviceId.slice(DEVICE_PREFIX.length), 'base64url').toString());
        return new URL(endpoint).protocol === 'https:' ? {endpoint, keys} : undefined;
    } catch {
        return undefined;
    }
}

/** Whether the device has to show a notification for every push. Apple ends its subscription otherwise. */
export function mustShowEveryPush(deviceId: string): boolean {
    const {endpoint} = parseSubscription(deviceId) ?? {};
    return endpoint !== undefined && new URL(endpoint).hostname.endsWith('.push.apple.com');
}

/** Sends web push messages, which reach a device through the push service of its browser's vendor. */
export class Push {
    private readonly keys = generateVAPIDKeys();

    constructor(
        private readonly getSiteUrl: () => string,
        /** Tests replace this, because they can't reach a push service. */
        public deliver: Deliver = sendNotification,
    ) {}

    /**
     * The key for subscriptions. Push services accept only messages that are signed with its private key. Both are new
     * after a restart, so devices have to subscribe again.
     */
    get publicKey(): string {
        return this.keys.publicKey;
    }

    /**
     * Sends a message. Returns false if the subscription has expired. Ignores other failures, and invalid device ids.
     */
    async send(deviceId: string, payload: PushPayload): Promise<boolean> {
        const subscription = parseSubscription(deviceId);
        if (!subscription) {
            return true;
        }
        const site = this.getSiteUrl();
        const subject = site.startsWith('https:') ? site : 'mailto:admin@example.org';
        try {
            await this.deliver(subscription, JSON.stringify(payload), {
                vapidDetails: {subject, ...this.keys},
                TTL: DAY_IN_SECONDS,
                timeout: 10_000,
            });
            return true;
        } catch (error) {
            return !(error instanceof WebPushError && EXPIRED_STATUSES.includes(error.statusCode));
        }
    }
}
