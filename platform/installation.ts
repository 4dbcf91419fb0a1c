import {onAppStateChange} from './app_state';

/** Installs a new build, if there is one, for the next start. Does nothing without a network. */
async function update(): Promise<ServiceWorkerRegistration | undefined> {
    const registration = await navigator.serviceWorker?.getRegistration();
    await registration?.update().catch(() => undefined);
    return registration;
}

/**
 * Registers the service worker, which caches the app's files and makes the app installable. Also checks for a new
 * build, now and whenever the user returns to the app. The next start uses it. Does nothing in development, nor on
 * pages opened without https, which can't have a service worker.
 */
export async function registerServiceWorker(): Promise<void> {
    if (import.meta.env.PROD) {
        await navigator.serviceWorker?.register('/service_worker.js');
        onAppStateChange(state => state === 'active' && update());
        await update();
    }
}

/**
 * Asks the browser to keep the data of the installed app, such as drafts, when the device runs out of space. Not in a tab,
 * where Firefox would ask the user.
 */
export async function keepStoredData(): Promise<void> {
    if (matchMedia('(display-mode: standalone)').matches) {
        await navigator.storage?.persist();
    }
}

/** Whether a reload would open another build than that of this page. */
async function isOutdated(): Promise<boolean> {
    const script = document.querySelector<HTMLScriptElement>('script[type=module]');
    const answer = await fetch('/').catch(() => undefined);
    return answer?.ok === true && !(await answer.text()).includes(new URL(script?.src ?? '', location.href).pathname);
}

/**
 * Calls the listener when a file of this page's build can't be loaded, and a reload would open a newer build. The
 * server deletes the files of old builds.
 */
export function onMissingFile(listener: () => void): void {
    addEventListener('vite:preloadError', async () => {
        const registration = await update();
        if (registration?.installing) {
            // Until then, a reload opens the old build.
            await new Promise(resolve =>
                navigator.serviceWorker.addEventListener('controllerchange', resolve, {once: true}),
            );
        }
        if (await isOutdated()) {
            listener();
        }
    });
}
