/** The cache in which the service worker finds the number. It uses the same name. */
const BADGE_CACHE = 'corvantis-badge';

/** Shows a number on the app's icon, if the browser supports it. 0 removes the number. */
export async function setBadgeCount(count: number): Promise<void> {
    const {navigator} = globalThis;
    if (navigator?.setAppBadge) {
        const cache = await caches.open(BADGE_CACHE);
        await cache.put('/', new Response(String(count))).catch(() => undefined);
        // iPhones refuse the number until the user allows notifications.
        await navigator.setAppBadge(count).catch(() => undefined);
    }
}
