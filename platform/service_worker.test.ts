import {beforeEach, expect, it, vi} from 'vitest';

const page = {visibilityState: 'visible', postMessage: vi.fn(), focus: vi.fn()};
const otherPages = [
    {...page, url: 'https://chat.example/share.html?id'},
    {...page, url: 'https://chat.example/plugins/polls/new'},
];
const registration = {showNotification: vi.fn()};
const openWindow = vi.fn();
const deleteCache = vi.fn();
const listeners = new Map<string, (event: object) => void>();

beforeEach(async () => {
    const scope = {
        addEventListener: (type: string, listener: (event: object) => void) => listeners.set(type, listener),
        location: {origin: 'https://chat.example'},
        clients: {matchAll: async () => otherPages, openWindow},
        caches: {
            open: async () => ({put: async () => undefined}),
            match: async (_path: string, {cacheName = 'any build'} = {}) =>
                cacheName === 'corvantis-app interrupted' ? undefined : cacheName,
            keys: async () => ['0', '1', 'interrupted', '2'].map(build => `corvantis-app ${build}`),
            delete: deleteCache,
        },
        registration,
        __BUILD__: '2',
        __FILES__: ['/', '/callback.js', '/assets/launch-1a2b.js'],
    };
    for (const [name, value] of Object.entries(scope)) {
        vi.stubGlobal(name, value);
    }
    vi.resetModules();
    await vi.importActual('./service_worker');
});

it('shows and opens notifications while only the share page and a plugin are visible', async () => {
    const handle = (type: string, event: object) =>
        new Promise(resolve => listeners.get(type)?.({...event, waitUntil: resolve}));

    await handle('push', {data: {json: () => ({type: 'message', channel_name: 'Budget'})}});
    expect(registration.showNotification).toHaveBeenCalledWith('Budget', expect.anything());

    await handle('notificationclick', {notification: {data: {channel_id: 'budget'}, close: () => undefined}});
    expect(openWindow).toHaveBeenCalledWith('/');
});

it.each([
    ['/', 'corvantis-app 2'],
    ['/callback.js', 'corvantis-app 2'],
    ['/assets/launch-1a2b.js', 'any build'],
])('takes %s from the cache of %s', async (path, cacheName) => {
    const request = {url: `https://chat.example${path}`, method: 'GET'};
    expect(await new Promise(resolve => listeners.get('fetch')?.({request, respondWith: resolve}))).toBe(cacheName);
});

it('keeps the last installed build, whose files open pages still need', async () => {
    await new Promise(resolve => listeners.get('activate')?.({waitUntil: resolve}));
    await expect.poll(() => deleteCache.mock.calls.flat()).toEqual(['corvantis-app 0', 'corvantis-app interrupted']);
});
