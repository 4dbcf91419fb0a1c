import {generateVAPIDKeys, type PushSubscription, type RequestOptions, sendNotification, WebPushError} from 'web-push';

/** What a device is told; the app knows what to do by its type. All values are texts, as push services want them. */
export interface PushPayload {
    type: 'message' | 'clear' | 'session';
    [name: string]: string;
}

type Deliver = (subscription: PushSubscription, text: string, options: RequestOptions) => Promise<unknown>;

const APP = 'android_rn:';
const GONE = [404, 410];
const DAY_IN_SECONDS = 24 * 60 * 60;

/** The browser's subscription, which devices register as "android_rn:" and its JSON text in base64url. */
function readSubscription(deviceId: string): PushSubscription | undefined {
    if (!deviceId.startsWith(APP)) {
        return undefined;
    }
    try {
        const {endpoint, keys} = JSON.parse(Buffer.from(deviceId.slice(APP.length), 'base64url').toString());
        return new URL(endpoint).protocol === 'https:' ? {endpoint, keys} : undefined;
    } catch {
        return undefined;
    }
}

/** Brings messages to devices that have no connection open, through the services of their browsers' makers. */
export class Push {
    private readonly keys = generateVAPIDKeys();

    constructor(
        private readonly getSiteUrl: () => string,
        /** Tests have no such service to talk to. */
        public deliver: Deliver = sendNotification,
    ) {}

    /** Browsers subscribe with it, so that nobody else can send to them. */
    get publicKey(): string {
        return this.keys.publicKey;
    }

    /** Never fails: a message that cannot be delivered waits in the app's channel. False when the device is gone for good. */
    async send(deviceId: string, payload: PushPayload): Promise<boolean> {
        const subscription = readSubscription(deviceId);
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
            return !(error instanceof WebPushError && GONE.includes(error.statusCode));
        }
    }
}
