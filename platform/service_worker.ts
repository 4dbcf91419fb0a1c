/// <reference lib="webworker" />

/*
 * The service worker. It caches the app's files, so that the app opens quickly and without a network, and the user's
 * pictures until the session ends. It also receives push notifications and shares of other apps. It can't import other
 * modules.
 */

// The build inserts it as a data URL. Browsers load other icons from the server, and delay the notification by over a minute
// if that can't be reached.
import icon from '../dist/assets/icons/icon-192.png?inline';

const worker = globalThis as unknown as ServiceWorkerGlobalScope;

const BUILD_CACHE_PREFIX = 'corvantis-app ';

/** The build replaces `__BUILD__` by a hash, and `__FILES__` by the paths of its files. */
const BUILD_CACHE = BUILD_CACHE_PREFIX + __BUILD__;
const FILES = new Set(__FILES__);
/** On a bad line, the cached app opens after this time. A good line answers within a fraction of it. */
const MAX_PAGE_WAIT_MS = 3000;
/** The number of earlier builds that stay cached. Open pages use them, and the server may not have their files. */
const KEPT_BUILDS = 2;
/** The folder of the files with a hash in their names. */
const HASHED_FILES = '/assets/';

/** The pages of the chat server, which the cached app must not replace. `server/host.ts` has the same paths. */
const CHAT_SERVER_PATH = /^\/(api|plugins|oauth|login|signup)(\/|$)/;

/** The cache that signing out deletes. `file_cache.ts` uses the same name. */
const SESSION_CACHE = 'corvantis-files';
/** The folder of the files that were opened in a window of their own. `file_cache.ts` uses the same name. */
const OPENED_FILES = '/assets/opened/';
/** Pictures whose content never changes. */
const LASTING_PICTURE = /^\/api\/v4\/(files\/\w+\/(thumbnail|preview)|emoji\/\w+\/image)$/;
/** The number of pictures that stay cached when the worker starts again. Most take less than 150 kB. */
const MAX_PICTURES = 1000;

/** `shared_content.ts` uses the same names. */
const SHARE_PAGE = '/share.html';
const SHARES_CACHE = 'corvantis-shares';
/**
 * The number of shares to keep: more than anybody sends in a day without a network. Any site can send one, so the oldest
 * are deleted.
 */
const MAX_SHARES = 50;

/** The cache for the notification that starts the app. `push.ts` uses the same name. */
const LAUNCH_CACHE = 'corvantis-launch';

/** The lock that pages hold while the user can see the app. `push.ts` uses the same name. */
const ACTIVE_LOCK = 'corvantis-active';

/** The lock by which push messages are handled one after another. */
const PUSH_LOCK = 'corvantis-push';

/** The cache for the number on the app's icon. `badge.ts` uses the same name. */
const BADGE_CACHE = 'corvantis-badge';

/** An installation that was interrupted leaves an empty cache. */
const isInstalled = async (cacheName: string) => (await caches.match('/', {cacheName})) !== undefined;

async function deleteOldBuilds(): Promise<void> {
    const builds = (await caches.keys()).filter(name => name.startsWith(BUILD_CACHE_PREFIX) && name !== BUILD_CACHE);
    const installed = await Promise.all(builds.map(isInstalled));
    const kept = builds.filter((_, index) => installed[index]).slice(-KEPT_BUILDS);
    await Promise.all(builds.filter(name => !kept.includes(name)).map(name => caches.delete(name)));
}

/**
 * Whether an answer is a page. Login pages of networks, and some proxies, answer all requests with one and the status 200.
 * In the cache, it would replace the file for good.
 */
const isPage = ({headers}: Response) => headers.get('Content-Type')?.startsWith('text/html') ?? false;

async function install(): Promise<void> {
    const cache = await caches.open(BUILD_CACHE);
    await cache.addAll([...FILES]);
    const hashedFiles = (await cache.matchAll()).filter(({url}) => url.includes(HASHED_FILES));
    if (hashedFiles.some(isPage)) {
        await caches.delete(BUILD_CACHE);
        throw new Error('The network has answered in place of the server.');
    }
    await worker.skipWaiting();
}

/** Finds a cached file. Files without a hash have the same name in each build, so only those of this build are used. */
const findFile = (path: string) =>
    caches.match(path, path.startsWith(HASHED_FILES) ? undefined : {cacheName: BUILD_CACHE});

/**
 * Translations are cached when they are first used, everything else on installation. Only files of messages are redirected.
 * They must not stay after signing out.
 */
async function getFile(event: FetchEvent, path: string): Promise<Response> {
    const cached = await findFile(path);
    if (cached) {
        return cached;
    }
    const answer = await fetch(event.request);
    if (answer.ok && !answer.redirected && !isPage(answer)) {
        const cache = await caches.open(BUILD_CACHE);
        event.waitUntil(cache.put(path, answer.clone()).catch(() => undefined));
    }
    return answer;
}

/** Loads a page of the app. If the server or a proxy's connection to it is down or slow, the cached app opens instead. */
async function getPage(request: Request): Promise<Response> {
    const loading = fetch(request).catch(() => Response.error());
    const timeout = new Promise<undefined>(resolve => setTimeout(resolve, MAX_PAGE_WAIT_MS));
    const answer = await Promise.race([loading, timeout]);
    const isUnreachable = !answer || answer.type === 'error' || [502, 503, 504].includes(answer.status);
    return (isUnreachable && (await findFile('/'))) || loading;
}

async function deleteOldPictures(): Promise<void> {
    const pictures = await caches.open(SESSION_CACHE);
    const stored = (await pictures.keys()).filter(({url}) => new URL(url).pathname.startsWith('/api/'));
    await Promise.all(stored.slice(0, -MAX_PICTURES).map(old => pictures.delete(old)));
}

/** The clean-up of this worker. One is enough, as browsers often start a new worker. */
let cleaning: Promise<void> | undefined;

/** Returns a picture from the cache, or loads and caches it. On a full device, the browser may refuse to read it. */
async function getPicture(event: FetchEvent): Promise<Response> {
    const pictures = await caches.open(SESSION_CACHE);
    const cached = await pictures.match(event.request).catch(() => undefined);
    if (cached) {
        return cached;
    }
    const answer = await fetch(event.request);
    if (answer.status === 200 && !isPage(answer)) {
        event.waitUntil(pictures.put(event.request, answer.clone()).catch(() => undefined));
        cleaning ??= deleteOldPictures();
        event.waitUntil(cleaning);
    }
    return answer;
}

/**
 * Stores a share of another app and opens the share page. The form is read as a blob, which refers to the shared files:
 * any other way would copy them into memory.
 */
async function receiveShare(request: Request): Promise<Response> {
    const id = crypto.randomUUID();
    try {
        const shares = await caches.open(SHARES_CACHE);
        await shares.put(`/${id}`, new Response(await request.blob()));
        const stored = await shares.keys();
        await Promise.all(stored.slice(0, -MAX_SHARES).map(old => shares.delete(old)));
        return Response.redirect(`${SHARE_PAGE}?${id}`, 303);
    } catch {
        // Without an id, the share page shows an error.
        return Response.redirect(SHARE_PAGE, 303);
    }
}

/** The data of a push message. */
interface PushPayload {
    type?: string;
    channel_id?: string;
    channel_name?: string;
    post_id?: string;
    root_id?: string;
    body?: string;
    message?: string;
    /** "true" if the user has collapsed threads. */
    is_crt_enabled?: string;
}

/** Leaves out opened files, the share page and those of plugins: they can't show notifications or open channels. */
async function findOpenPages(): Promise<readonly WindowClient[]> {
    const pages = await worker.clients.matchAll({type: 'window', includeUncontrolled: true});
    return pages.filter(({url}) => {
        const {pathname} = new URL(url);
        return pathname !== SHARE_PAGE && !pathname.startsWith('/plugins/') && !pathname.startsWith(OPENED_FILES);
    });
}

/** Whether the user can see the app. A locked page is visible only for the browser. */
async function isAppActive(): Promise<boolean> {
    const {held = []} = await navigator.locks.query();
    return held.some(({name}) => name === ACTIVE_LOCK);
}

/** Adds to the number on the app's icon, if the browser supports it. */
async function changeBadge(change: number): Promise<void> {
    if (!navigator.setAppBadge) {
        return;
    }
    const cache = await caches.open(BADGE_CACHE);
    const stored = await cache.match('/');
    const count = Math.max(0, Number((await stored?.text()) ?? 0) + change);
    await cache.put('/', new Response(String(count))).catch(() => undefined);
    await navigator.setAppBadge(count).catch(() => undefined);
}

async function closeNotifications(matches: (payload: PushPayload) => boolean): Promise<void> {
    const shown = await worker.registration.getNotifications();
    const closed = shown.filter(notification => matches(notification.data ?? {}));
    for (const notification of closed) {
        notification.close();
    }
    // A visible page counts by itself, and has already left out what was read there.
    if (!(await isAppActive())) {
        await changeBadge(-closed.length);
    }
}

/** Handles a push message. Shows no notification while a page is visible, because the app then does that itself. */
async function handlePush(payload: PushPayload): Promise<void> {
    const pages = await findOpenPages();
    const {type, channel_id, channel_name = 'Corvantis', body, message, post_id} = payload;
    for (const page of pages) {
        page.postMessage({push: {payload, tapped: false}});
    }
    if (type === 'session') {
        await closeNotifications(() => true);
    } else if (type === 'clear') {
        const isInThread = (of: PushPayload) => of.root_id && of.is_crt_enabled === 'true';
        await closeNotifications(of =>
            payload.root_id ? of.root_id === payload.root_id : of.channel_id === channel_id && !isInThread(of),
        );
    } else if (type === 'message' && !(await isAppActive())) {
        // A hidden or locked page isn't connected, and doesn't know of the message.
        await changeBadge(1);
        await worker.registration.showNotification(channel_name, {
            body: body || message,
            tag: post_id,
            icon,
            data: {...payload, shown_at: Date.now()},
        });
    }
}

async function openNotification({data: payload}: Notification): Promise<void> {
    const [page] = await findOpenPages();
    if (page) {
        page.postMessage({push: {payload, tapped: true}});
        await page.focus();
    } else {
        const launch = await caches.open(LAUNCH_CACHE);
        // If the device is full, the app opens without the channel.
        await launch.put('/', new Response(JSON.stringify(payload))).catch(() => undefined);
        await worker.clients.openWindow('/');
    }
}

worker.addEventListener('push', event => {
    // A phone that was offline gets many push messages at once, and one can remove the notification of the one before.
    event.waitUntil(navigator.locks.request(PUSH_LOCK, () => handlePush(event.data?.json() ?? {})));
});

worker.addEventListener('notificationclick', event => {
    event.notification.close();
    event.waitUntil(openNotification(event.notification));
});

worker.addEventListener('install', event => event.waitUntil(install()));

worker.addEventListener('activate', event => {
    event.waitUntil(deleteOldBuilds());
    // The page of the first visit was opened without the service worker.
    event.waitUntil(worker.clients.claim());
});

worker.addEventListener('fetch', event => {
    const {request} = event;
    const {origin, pathname, search} = new URL(request.url);
    if (origin !== location.origin) {
        return;
    }
    if (request.method === 'POST' && pathname === SHARE_PAGE) {
        event.respondWith(receiveShare(request));
    }
    // Without a network, a plugin's page in a frame is not replaced by the app.
    if (request.method !== 'GET' || request.destination === 'iframe') {
        return;
    }
    if (FILES.has(pathname) || pathname.startsWith(HASHED_FILES)) {
        event.respondWith(getFile(event, pathname));
    } else if (request.mode === 'navigate' && !CHAT_SERVER_PATH.test(pathname)) {
        event.respondWith(getPage(request));
    } else if (
        request.destination === 'image' &&
        ((pathname.startsWith('/api/') && search) || LASTING_PICTURE.test(pathname))
    ) {
        // A query contains the picture's version, so a cached picture is never outdated.
        event.respondWith(getPicture(event));
    }
});
