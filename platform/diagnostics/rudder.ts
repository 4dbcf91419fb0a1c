import {Analytics} from '@rudderstack/analytics-js-service-worker';
import type {AnalyticsClient} from './analytics_client';

/** The types of the library don't accept `unknown`. */
type Message = Parameters<Analytics['track']>[0];

// The library calls it whenever it has nothing to send, but pages don't have it.
globalThis.setImmediate ??= setTimeout as unknown as typeof setImmediate;

let client: Analytics | undefined;
let userId: string | undefined;

/**
 * Sends events to RudderStack. Uses its library for service workers, which also works in pages and adds only its own
 * name. The one for browsers always sends the page's address, the user agent and the size of the screen, and loads its
 * configuration from another site.
 */
export const rudder: AnalyticsClient = {
    async setup(writeKey, {url, flushAt}) {
        client ??= new Analytics(writeKey, url, {flushAt, logLevel: 'off'});
    },
    async identify(id, context) {
        userId = id;
        client?.identify({userId, context} as Message);
    },
    track(event, properties, options) {
        client?.track({event, properties, userId, ...options} as Message);
    },
    async reset() {
        userId = undefined;
    },
};
