/**
 * Registers the service worker, which caches the app's files and makes the app installable. Also checks for a new
 * build, which the next start uses. Does nothing in development, nor on pages opened without https, which can't have a
 * service worker.
 */
export async function registerServiceWorker(): Promise<void> {
    if (import.meta.env.PROD) {
        const registration = await navigator.serviceWorker?.register('/service_worker.js');
        await registration?.update();
    }
}
