/*
 * Signs in to a test server with a fixed push token in place of a real subscription, and checks
 * that the token reaches the session.
 */
import {expect, it, vi} from 'vitest';
import {startChat} from '../../../test/support/chat';

vi.mock(import('@platform/push'), async importOriginal => ({
    ...(await importOriginal()),
    subscribeToPush: async () => 'android_rn:device',
}));

const {chat, controls, signIn} = await startChat();

it('registers for push messages after signing in, even if the first request fails', async () => {
    controls.fail('PUT /users/sessions/device', 503);
    await signIn('ben');
    const getDevices = () => [...chat.db.sessions.values()].map(({device_id}) => device_id);
    // Registration can outlast `signIn`, so the sessions are polled.
    await expect.poll(getDevices).toEqual(['android_rn:device']);
});
