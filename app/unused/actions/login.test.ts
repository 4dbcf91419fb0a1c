/*
 * Runs the login actions against a test server and checks what they leave in the store. Each test
 * opens its own app, while the server is shared by all of them.
 */
import {expect, test} from 'vitest';
import {byName} from '../../../server/chat/by_name';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {checkMfa, completeLegacyLogin, loginById} from './login';

const chat = await startChat();

test('a login by user id records the state of the request', async () => {
    const app = await chat.openApp();
    const {id} = byName(chat.chat).user('ada');
    const getStatus = () => app.getState().requests.users.login.status;
    expect((await app.dispatch(loginById(id, 'wrong'))).error).toBeTruthy();
    // The wrong password must leave both traces: the failed state of the request and one entry in
    // the error log.
    expect([getStatus(), app.getState().errors.length]).toEqual(['failure', 1]);
    expect((await app.dispatch(loginById(id, PASSWORD))).data?.user.id).toBe(id);
    expect([getStatus(), app.getState().entities.users.currentUserId]).toEqual(['success', id]);
});

test('completes a login whose request was sent elsewhere', async () => {
    const app = await chat.openApp();
    // Calls the client directly, so none of the login actions has run before `completeLegacyLogin`
    // gets the user.
    const user = await app.client.login('ada', PASSWORD);
    await app.dispatch(completeLegacyLogin(user));
    // Team memberships in the store show that the user's data was loaded too, not just the session
    // opened.
    expect(Object.keys(app.getState().entities.teams.myMembers)).not.toEqual([]);
});

test.each([
    ['cleo', true],
    ['ada', false],
])('whether %s needs a token: %s', async (name, isNeeded) => {
    const app = await chat.openApp();
    expect(await app.dispatch(checkMfa(name))).toEqual({data: isNeeded});
});
