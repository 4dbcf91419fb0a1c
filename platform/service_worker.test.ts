import {expect, it, vi} from 'vitest';

it('shows and opens notifications while only the share page is visible', async () => {
    const listeners = new Map<string, (event: object) => void>();
    const sharePage = {
        url: 'https://chat.example/share.html?id',
        visibilityState: 'visible',
        postMessage: vi.fn(),
        focus: vi.fn(),
    };
    const registration = {showNotification: vi.fn()};
    const openWindow = vi.fn();
    const scope = {
        addEventListener: (type: string, listener: (event: object) => void) => listeners.set(type, listener),
        clients: {matchAll: async () => [sharePage], openWindow},
        caches: {open: async () => ({put: async () => undefined})},
        registration,
        __BUILD__: '1',
        __FILES__: [],
    };
    for (const [name, value] of Object.entries(scope)) {
        vi.stubGlobal(name, value);
    }
    await vi.importActual('./service_worker');
    const handle = (type: string, event: object) =>
        new Promise(resolve => listeners.get(type)?.({...event, waitUntil: resolve}));

    await handle('push', {data: {json: () => ({type: 'message', channel_name: 'Budget'})}});
    expect(registration.showNotification).toHaveBeenCalledWith('Budget', expect.anything());

    await handle('notificationclick', {notification: {data: {channel_id: 'budget'}, close: () => undefined}});
    expect(openWindow).toHaveBeenCalledWith('/');
});
