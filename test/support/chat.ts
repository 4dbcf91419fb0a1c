import {afterAll} from 'vitest';
import {startChatServer} from '../../server/chat/server';
import {openApp, signIn} from './test_app';
import {keepTriesApart} from './tries';

/*
 * What tests of domain actions need: a chat server of their own, and apps without screens, several at once.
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

/** Starts a server with the small content and its controls, for the tests of one file. */
export async function startChat() {
    const server = await startChatServer({controls: true});
    keepTriesApart(server);
    afterAll(server.close);
    return {
        ...server,
        openApp: () => openApp(server.url),
        signIn: (username: string) => signIn(server.url, username),
    };
}
