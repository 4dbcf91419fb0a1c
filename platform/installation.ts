/**
 * Has the browser keep the app itself, which makes it one that can be installed, and look for a new build, which the
 * next start takes. Browsers do neither for a page without a secure address.
 */
export async function keepAppOnDevice(): Promise<void> {
    if (import.meta.env.PROD) {
        const registration = await navigator.serviceWorker?.register('/service_worker.js');
        await registration?.update();
    }
}
