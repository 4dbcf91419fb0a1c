import {afterAll, afterEach} from 'vitest';
import {startChatServer} from '../../server/chat/server';
import {disconnectApps, openApp, signIn} from './test_app';

/*
 * Starts a chat server and apps without screens, for tests of actions:
 *
 *     const chat = await startChat();
 *
 *     test('…', async () => {
 *         const ada = await chat.signIn('ada');
 *         const ben = await chat.signIn('ben');
 *         await ben.dispatch(…);
 *         await ada.until(state => …);
 *     });
 */

/**
 * Starts a chat server with the small chat for the tests of one file. The returned functions open apps without screens for it.
 */
export async function startChat() {
    const server = await startChatServer({controls: true});
    afterEach(() => server.controls.clearFaults());
    afterAll(() => {
        disconnectApps();
        return server.close();
    });
    return {
        ...server,
        openApp: () => openApp(server.url),
        signIn: (username: string) => signIn(server.url, username),
    };
}
