/// <reference lib="webworker" />

/*
 * Keeps the app's own files on the device, so that it opens at once and without a network, and the user's pictures for as
 * long as the session. It runs by itself: the page has no way to it but the browser.
 */

const worker = globalThis as unknown as ServiceWorkerGlobalScope;

const PREFIX = 'corvantis-app ';

/** The build fills in the paths of its files, and a name for all of them together. */
const CACHE = PREFIX + __BUILD__;
const FILES = new Set(__FILES__);

/** As the app names the cache that signing out deletes: a worker shares no modules with it. */
const SESSION_FILES = 'corvantis-files';

/** `shared_content.ts` uses the same names. */
const SHARE_PAGE = '/share.html';
const SHARES = 'corvantis-shares';

/** Where the app finds the notification that it is opened for. */
const LAUNCH = 'corvantis-launch';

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

/** Only the newest build's pages are opened; its other files carry names that no other build has. */
const findFile = (path: string) =>
    caches.match(path, ['/', SHARE_PAGE].includes(path) ? {cacheName: CACHE} : undefined);

/** Translations are cached when they are first used, everything else on installation. */
async function openFile(event: FetchEvent, path: string): Promise<Response> {
    const cached = await findFile(path);
    if (cached) {
        return cached;
    }
    const answer = await fetch(event.request);
    if (answer.ok) {
        const cache = await caches.open(CACHE);
        event.waitUntil(cache.put(path, answer.clone()).catch(() => undefined));
    }
    return answer;
}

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

/** A picture that comes too late for its session goes into a cache that is deleted, and is gone with it. */
async function openPicture(event: FetchEvent): Promise<Response> {
    const pictures = await caches.open(SESSION_FILES);
    const kept = await pictures.match(event.request);
    if (kept) {
        return kept;
    }
    const answer = await fetch(event.request);
    if (answer.status === 200) {
        event.waitUntil(pictures.put(event.request, answer.clone()).catch(() => undefined));
    }
    return answer;
}

/**
 * Stores a share of another app and opens the share page. The form is read as a blob, which refers to the shared files: any
 * other way would copy them into memory.
 */
async function receiveShare(request: Request): Promise<Response> {
    const id = crypto.randomUUID();
    try {
        const shares = await caches.open(SHARES);
        await shares.put(`/${id}`, new Response(await request.blob()));
        return Response.redirect(`${SHARE_PAGE}?${id}`, 303);
    } catch {
        // Without an id, the share page shows an error.
        return Response.redirect(SHARE_PAGE, 303);
    }
}

/** What the server says of a message, and of one that was read elsewhere. All of it is text. */
interface PushPayload {
    type?: string;
    channel_id?: string;
    channel_name?: string;
    post_id?: string;
    root_id?: string;
    message?: string;
    /** The user reads threads apart from their channel. */
    is_crt_enabled?: string;
}

const openPages = () => worker.clients.matchAll({type: 'window', includeUncontrolled: true});

async function takeBack(isMeant: (payload: PushPayload) => boolean): Promise<void> {
    for (const notification of await worker.registration.getNotifications()) {
        if (isMeant(notification.data ?? {})) {
            notification.close();
        }
    }
}

/** A page in sight tells the user by itself. */
async function receive(payload: PushPayload): Promise<void> {
    const pages = await openPages();
    for (const page of pages) {
        page.postMessage({push: {payload, tapped: false}});
    }
    const {type, channel_id, channel_name = 'Corvantis', message, post_id} = payload;
    if (type === 'session') {
        await takeBack(() => true);
    } else if (type === 'clear') {
        await takeBack(of => of.channel_id === channel_id && !(of.root_id && of.is_crt_enabled === 'true'));
    } else if (type === 'message' && !pages.some(page => page.visibilityState === 'visible')) {
        await worker.registration.showNotification(channel_name, {
            body: message,
            tag: post_id,
            icon: '/icons/icon-192.png',
            data: payload,
        });
    }
}

async function openNotification({data: payload}: Notification): Promise<void> {
    const [page] = await openPages();
    if (page) {
        page.postMessage({push: {payload, tapped: true}});
        await page.focus();
    } else {
        const launch = await caches.open(LAUNCH);
        await launch.put('/', new Response(JSON.stringify(payload)));
        await worker.clients.openWindow('/');
    }
}

worker.addEventListener('push', event => event.waitUntil(receive(event.data?.json() ?? {})));

worker.addEventListener('notificationclick', event => {
    event.notification.close();
    event.waitUntil(openNotification(event.notification));
});

worker.addEventListener('install', event => event.waitUntil(install()));

worker.addEventListener('activate', event => event.waitUntil(dropOldBuilds()));

worker.addEventListener('fetch', event => {
    const {request} = event;
    const {origin, pathname, search} = new URL(request.url);
    if (origin !== location.origin) {
        return;
    }
    if (request.method === 'POST' && pathname === SHARE_PAGE) {
        event.respondWith(receiveShare(request));
    }
    if (request.method !== 'GET') {
        return;
    }
    if (FILES.has(pathname) || pathname.startsWith('/assets/')) {
        event.respondWith(openFile(event, pathname));
    } else if (request.mode === 'navigate') {
        // A link into the app, or a page of the chat server: only the server can tell.
        event.respondWith(openPage(request));
    } else if (request.destination === 'image' && pathname.startsWith('/api/') && search) {
        // The query names the picture's version: what is kept under it never grows old.
        event.respondWith(openPicture(event));
    }
});
