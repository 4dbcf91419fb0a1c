/// <reference lib="webworker" />

/*
 * Keeps the app's own files on the device, so that it opens at once and without a network. What the chat server answers
 * is none of its business. It runs by itself: the page has no way to it but the browser.
 */

const worker = globalThis as unknown as ServiceWorkerGlobalScope;

const PREFIX = 'corvantis-app ';

/** The build fills in the paths of its files, and a name for all of them together. */
const CACHE = PREFIX + __BUILD__;
const FILES = new Set(__FILES__);

/** Pages that were opened before this build go on with their own files, which may be gone from the server. */
async function dropOldBuilds(): Promise<void> {
    const builds = (await caches.keys()).filter(name => name.startsWith(PREFIX));
    await Promise.all(builds.slice(0, -2).map(name => caches.delete(name)));
}

async function install(): Promise<void> {
    const cache = await caches.open(CACHE);
    await cache.addAll([...FILES]);
    await worker.skipWaiting();
}

/** Only the newest build's page is opened; its other files carry names that no other build has. */
const findFile = (path: string) => caches.match(path, path === '/' ? {cacheName: CACHE} : undefined);

async function openPage(request: Request): Promise<Response> {
    try {
        return await fetch(request);
    } catch (error) {
        const page = await findFile('/');
        if (page) {
            return page;
        }
        throw error;
    }
}

worker.addEventListener('install', event => event.waitUntil(install()));

worker.addEventListener('activate', event => event.waitUntil(dropOldBuilds()));

worker.addEventListener('fetch', event => {
    const {request} = event;
    const {origin, pathname} = new URL(request.url);
    if (request.method !== 'GET' || origin !== location.origin) {
        return;
    }
    if (FILES.has(pathname) || pathname.startsWith('/assets/')) {
        event.respondWith(findFile(pathname).then(file => file ?? fetch(request)));
    } else if (request.mode === 'navigate') {
        // A link into the app, or a page of the chat server: only the server can tell.
        event.respondWith(openPage(request));
    }
});
