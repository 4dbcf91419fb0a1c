/*
 * Runs the real service worker in a stubbed worker scope and checks what its event listeners do
 * with caches, pages and notifications. Before a test, the globals are replaced and the module is
 * imported afresh, which puts its listeners into the `listeners` map. A test then calls a listener
 * with a plain object as the event and passes a promise's `resolve` as `waitUntil` or
 * `respondWith`, so awaiting that promise awaits the worker's own work. Writing to a stubbed cache
 * fails, so the expected results have to come about without stored data.
 */
import {beforeEach, expect, it, vi} from 'vitest';

const page = {postMessage: vi.fn(), focus: vi.fn()};
/**
 * `findOpenPages` drops these three by their paths, so the worker acts as if no window could show
 * the app.
 */
const otherPages = [
    {...page, url: 'https://chat.example/share.html?id'},
    {...page, url: 'https://chat.example/plugins/polls/new'},
    {...page, url: 'https://chat.example/assets/opened/1a2b/plan.pdf'},
];
const registration = {showNotification: vi.fn(), getNotifications: vi.fn()};
const openWindow = vi.fn();
const deleteCache = vi.fn();
/**
 * One more than `MAX_PICTURES`, so exactly one entry is surplus.
 */
const pictures = Array.from({length: 1001}, (_, id) => ({url: `https://chat.example/api/v4/files/${id}/preview`}));
const deletePicture = vi.fn();
const putIntoCache = vi.fn(async () => {
    throw new DOMException('The device is full.', 'QuotaExceededError');
});
/**
 * The key may be a path or a request. A path has no `url`, so `/` yields '3', which `changeBadge`
 * reads as the stored number. A request with `new` in its URL is a miss and leads to `fetch`.
 */
const readCache = vi.fn(async (key: string | Request) =>
    Object(key).url?.includes('new') ? undefined : new Response('3'),
);
const loginPage = new Response('<h1>Welcome aboard</h1>', {headers: {'Content-Type': 'text/html'}});
// A constructed response has an empty `url` that can't be assigned, so the property is defined on
// the object. `install` inspects just those stored answers whose URL contains `/assets/`.
Object.defineProperty(loginPage, 'url', {value: 'https://chat.example/assets/launch-1a2b.js'});
const setAppBadge = vi.fn(async () => undefined);
const listeners = new Map<string, (event: object) => void>();

beforeEach(async () => {
    vi.clearAllMocks();
    const scope = {
        addEventListener: (type: string, listener: (event: object) => void) => listeners.set(type, listener),
        location: {origin: 'https://chat.example'},
        clients: {matchAll: async () => otherPages, claim: async () => undefined, openWindow},
        caches: {
            // Ignores the cache's name: badge, launch, picture and build caches share these
            // functions.
            open: async () => ({
                put: putIntoCache,
                match: readCache,
                addAll: async () => undefined,
                matchAll: async () => [loginPage],
                keys: async () => pictures,
                delete: deletePicture,
            }),
            // Answers with the cache's name instead of a response, which reveals where the worker
            // has looked. Undefined makes `isInstalled` false for the interrupted build.
            match: async (_path: string, {cacheName = 'any build'} = {}) =>
                cacheName === 'corvantis-app interrupted' ? undefined : cacheName,
            // The order matters: `deleteOldBuilds` takes the last installed names as the newest.
            keys: async () => ['0', '1', '2', 'interrupted', '3'].map(build => `corvantis-app ${build}`),
            delete: deleteCache,
        },
        registration,
        navigator: {
            setAppBadge,
            locks: {request: (_name: string, run: () => unknown) => run(), query: async () => ({})},
        },
        __BUILD__: '3',
        __FILES__: ['/', '/callback.js', '/assets/launch-1a2b.js'],
    };
    // Must precede the import, as the module reads `__BUILD__` and `__FILES__` and adds its
    // listeners while it loads.
    for (const [name, value] of Object.entries(scope)) {
        vi.stubGlobal(name, value);
    }
    // Otherwise the loaded module would be reused, and its `cleaning` promise would prevent a
    // second clean-up in a later test.
    vi.resetModules();
    await vi.importActual('./service_worker');
});

it('shows and opens notifications on a full device, while only the share page, a plugin and a file are open', async () => {
    const handle = (type: string, event: object) =>
        new Promise(resolve => listeners.get(type)?.({...event, waitUntil: resolve}));

    await handle('push', {data: {json: () => ({type: 'message', channel_name: 'Budget', body: '12 or 13?'})}});
    const icon = expect.stringMatching(/^data:/);
    expect(registration.showNotification).toHaveBeenCalledWith(
        'Budget',
        expect.objectContaining({body: '12 or 13?', icon}),
    );
    // The stored 3 plus 1. The number is shown although storing it has failed.
    expect(setAppBadge).toHaveBeenLastCalledWith(4);

    await handle('notificationclick', {notification: {data: {channel_id: 'budget'}, close: () => undefined}});
    expect(openWindow).toHaveBeenCalledWith('/');
});

// A channel's `clear` message spares replies in collapsed threads, which are read separately. One
// with a `root_id` closes just that thread's.
it.each([
    ['a channel', {channel_id: 'budget'}, ['message', 'reply']],
    ['a collapsed thread', {channel_id: 'budget', root_id: 'cake'}, ['collapsed reply']],
])('closes the notifications of %s that was read on another device', async (_, payload, expected) => {
    const closed: string[] = [];
    const show = (name: string, data: object) => ({data, close: () => closed.push(name)});
    registration.getNotifications.mockResolvedValue([
        show('message', {channel_id: 'budget'}),
        show('reply', {channel_id: 'budget', root_id: 'tea', is_crt_enabled: 'false'}),
        show('collapsed reply', {channel_id: 'budget', root_id: 'cake', is_crt_enabled: 'true'}),
        show('message elsewhere', {channel_id: 'books'}),
    ]);
    const data = {json: () => ({type: 'clear', ...payload})};
    await new Promise(resolve => listeners.get('push')?.({data, waitUntil: resolve}));
    await expect.poll(() => closed).toEqual(expected);
});

it.each([
    ['/', 'corvantis-app 3'],
    ['/callback.js', 'corvantis-app 3'],
    ['/assets/launch-1a2b.js', 'any build'],
])('takes %s from the cache of %s', async (path, cacheName) => {
    const request = {url: `https://chat.example${path}`, method: 'GET'};
    expect(await new Promise(resolve => listeners.get('fetch')?.({request, respondWith: resolve}))).toBe(cacheName);
});

it.each(['files/1a2b/preview', 'emoji/1a2b/image'])('takes the picture %s from the cache', async path => {
    const request = {url: `https://chat.example/api/v4/${path}`, method: 'GET', destination: 'image'};
    const answer = await new Promise<Response>(resolve => listeners.get('fetch')?.({request, respondWith: resolve}));
    expect(await answer.text()).toBe('3');
});

it('loads a picture if the browser refuses to read the cache on a full device', async () => {
    // Fails a single read, which `getPicture` treats as a miss.
    readCache.mockRejectedValueOnce(new DOMException('Unexpected internal error.', 'UnknownError'));
    const loaded = new Response('loaded');
    vi.stubGlobal('fetch', async () => loaded);
    const request = {url: 'https://chat.example/api/v4/files/1a2b/preview', method: 'GET', destination: 'image'};
    const event = {request, waitUntil: () => undefined};
    expect(await new Promise(resolve => listeners.get('fetch')?.({...event, respondWith: resolve}))).toBe(loaded);
});

it('deletes the oldest picture when a new one is loaded', async () => {
    vi.stubGlobal('fetch', async () => new Response());
    const request = {url: 'https://chat.example/api/v4/files/new/preview', method: 'GET', destination: 'image'};
    const event = {request, waitUntil: () => undefined, respondWith: () => undefined};
    listeners.get('fetch')?.(event);
    // Of 1001 stored pictures, `slice(0, -1000)` leaves the first.
    await expect.poll(() => deletePicture.mock.calls).toEqual([[pictures[0]]]);
});

it('caches no login page of a network in place of a picture or the app', async () => {
    vi.stubGlobal('fetch', async () => loginPage);
    const request = {url: 'https://chat.example/api/v4/files/new/preview', method: 'GET', destination: 'image'};
    const event = {request, waitUntil: () => undefined};
    await new Promise(resolve => listeners.get('fetch')?.({...event, respondWith: resolve}));
    expect(putIntoCache).not.toHaveBeenCalled();

    const installed = new Promise(resolve => listeners.get('install')?.({waitUntil: resolve}));
    // The stored login page has an `/assets/` URL, so `install` deletes the new cache and throws,
    // which makes the installation fail.
    await expect(installed).rejects.toThrow('in place of the server');
    expect(deleteCache).toHaveBeenLastCalledWith('corvantis-app 3');
});

it.each([
    ['a proxy can’t reach the server', async () => new Response('', {status: 502})],
    ['the line is stuck', () => new Promise(() => undefined)],
])('opens the cached app for links while %s, but not for the chat server’s pages', async (_, fetch) => {
    vi.stubGlobal('fetch', fetch);
    // Skips the wait of `MAX_PAGE_WAIT_MS`, but still lets an immediate answer win the race.
    vi.stubGlobal('setTimeout', (callback: () => void) => setImmediate(callback));
    const respondWith = vi.fn();
    for (const path of ['/alpha/channels/budget', '/plugins/polls/new']) {
        const request = {url: `https://chat.example${path}`, method: 'GET', mode: 'navigate'};
        listeners.get('fetch')?.({request, respondWith});
    }
    // One result for two requests: for the plugin's page, `respondWith` isn't called, which leaves
    // it to the browser.
    expect(await Promise.all(respondWith.mock.calls.flat())).toEqual(['corvantis-app 3']);
});

it('keeps the last installed builds, whose files open pages still need', async () => {
    // The listener calls `waitUntil` twice. The first call, with the clean-up, settles the
    // promise.
    await new Promise(resolve => listeners.get('activate')?.({waitUntil: resolve}));
    // Without the current build 3, the installed ones are 0, 1 and 2, of which the last two stay.
    await expect.poll(() => deleteCache.mock.calls.flat()).toEqual(['corvantis-app 0', 'corvantis-app interrupted']);
});
