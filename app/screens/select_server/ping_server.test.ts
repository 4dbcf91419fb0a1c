import {expect, test} from 'vitest';
import {login} from '@/actions/session/login';
import {getConfig} from '@/store/selectors/config';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {pingServer} from './ping_server';

const chat = await startChat();
const address = chat.url.replace('http://', '');

test('falls back to plain http, unless the address has https', async () => {
    const app = await chat.openApp();
    const found = await app.dispatch(pingServer(address, () => true));
    expect(found.data?.SiteName).toBe('Halvane');
    expect(app.getState().views.selectServer.serverUrl).toBe(chat.url);
    expect(getConfig(app.getState()).SiteName).toBe('Halvane');

    const refused = await app.dispatch(pingServer(`https://${address}`, () => true));
    expect(refused.error).toMatchObject({intl: {id: 'mobile.server_ping_failed'}});
    expect(app.client.getUrl()).toBe(`https://${address}`);
});

test('the token of an unfinished login is not sent to the next server', async () => {
    const app = await chat.openApp();
    chat.controls.fail('GET /users/me/preferences', 503);
    expect((await app.dispatch(login('ada', PASSWORD))).error).toBeTruthy();
    expect(app.client.getToken()).not.toBe('');
    await app.dispatch(pingServer(address, () => true));
    expect(app.client.getToken()).toBe('');
});

test('a cancelled attempt does not change the server of the client', async () => {
    const app = await chat.openApp();
    await app.dispatch(pingServer('https://elsewhere.invalid', () => false));
    expect(app.client.getUrl()).toBe(chat.url);
});
