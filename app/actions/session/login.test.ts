/*
 * Runs the session's actions against one chat server that the tests here share, and checks the
 * results in the app's store, in its vault and in the server's own records. Timing is steered
 * through `chat.controls`, which holds, cuts or fails answers, so that a logout, an expiry or a
 * second login falls into the middle of a load. Work that the actions start without awaiting is
 * checked by polling, the rest directly after the action.
 */
import {expect, test, vi} from 'vitest';
import {loadConfig} from '@/actions/server/load_config';
import {getMyTeams} from '@/actions/teams/load_teams';
import {getProfiles} from '@/actions/users/profiles';
import {getStatusesByIds} from '@/actions/users/statuses';
import {savePreferences} from '../../../server/chat/rules/users/preferences';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import type {TestApp} from '../../../test/support/test_app';
import {keepLink} from './kept_link';
import {loadMe} from './load_me';
import {login} from './login';
import {logout} from './logout';
import {onCollapsedThreadsChanged} from './restart';

const chat = await startChat();
const userNamed = (name: string) => {
    const user = [...chat.chat.db.users.values()].find(({username}) => username === name);
    if (!user) {
        throw new Error(`No ${name}`);
    }
    return user;
};

/** Removes the user's data, which the lifecycle handler does after a logout. */
async function wipe(app: TestApp) {
    await app.credentials.removeAppCredentials();
    app.dispatch({type: 'offline_store_purge', data: {}});
    // `signIn` and `completeLogin` take the URL from the client, so it has to be set before the
    // next login.
    app.client.setUrl(chat.url);
}

// Cleo's password is right in both of her rows. A missing token and a wrong one end with the same
// error id.
test.each([
    ['ada', 'wrong', undefined, 'api.user.check_user_password.invalid.app_error'],
    ['cleo', PASSWORD, undefined, 'mfa.validate_token.authenticate.app_error'],
    ['cleo', PASSWORD, '000000', 'mfa.validate_token.authenticate.app_error'],
])(
    '%s cannot log in with password %s and token %s, and the store stays unchanged',
    async (name, password, token, id) => {
        const app = await chat.openApp();
        const before = app.getState();
        const onReset = vi.fn();
        app.events.on('NAVIGATION_RESET', onReset);
        expect(await app.dispatch(login(name, password, token))).toEqual({
            error: expect.objectContaining({server_error_id: id}),
        });
        // Compares by identity, so even an action that produced an equal copy of the state would
        // fail here. The rejected request ends in the `catch` of `signIn`, before `openSession`
        // loads anything.
        expect(app.getState()).toBe(before);
        expect(onReset).not.toHaveBeenCalled();
    },
);

// The link is stored together with Ada's id. For Ben the ids differ, so `getKeptLink` returns an
// empty text and no link is set.
test.each([
    ['ada', '/alpha/channels/planning'],
    ['ben', ''],
])('after the session of ada has expired, a login of %s opens the link %j', async (name, expected) => {
    vi.stubGlobal('sessionStorage', localStorage);
    const app = await chat.openApp();
    keepLink(userNamed('ada').id, '/alpha/channels/planning');
    await app.dispatch(login(name, PASSWORD));
    expect(app.getState().views.root.deepLinkURL).toBe(expected);
});

test('a login with a multi-factor token loads all data of the user', async () => {
    const app = await chat.openApp();
    const {data} = await app.dispatch(login('cleo', PASSWORD, '123456'));

    const cleo = userNamed('cleo');
    const {users, teams, roles, general} = app.getState().entities;
    expect(users.currentUserId).toBe(cleo.id);
    expect(Object.values(teams.teams).map(({name}) => name)).toEqual(['alpha']);
    // Memberships and unread counts come from separate requests. A `msg_count` in the only
    // membership shows that both were stored.
    expect(Object.values(teams.myMembers)).toEqual([expect.objectContaining({msg_count: expect.any(Number)})]);
    // `loadMe` collects the roles of the user and of the team memberships, so one of each kind is
    // expected; others may be present.
    expect(Object.keys(roles.roles)).toEqual(expect.arrayContaining(['system_user', 'team_user']));
    expect(general.config.SiteName).toBe('Halvane');
    expect(data?.user.id).toBe(cleo.id);

    expect(await app.vault.get(chat.url)).toEqual({
        username: `, ${cleo.id}`,
        password: app.client.getToken(),
        hasCookies: false,
    });
    // `completeLogin` dispatches these requests without awaiting them, so their results may arrive
    // after the login has returned.
    await app.until(state => state.entities.general.dataRetention.policies?.global);
    await app.until(state => state.entities.users.profiles.get(cleo.id)?.timezone?.automaticTimezone);
    expect(cleo.timezone?.automaticTimezone).toBe(Intl.DateTimeFormat().resolvedOptions().timeZone);
});

test('a login survives a lost answer to one of its requests', async () => {
    // `openSession` repeats `loadMe` after a lost answer. It passes the known user along, so the
    // login request itself is not sent again.
    chat.controls.truncateAnswer('GET /users/:id/teams');
    await chat.signIn('ada');
});

test('loading again stores only a changed configuration', async () => {
    const ada = await chat.signIn('ada');
    const {config} = ada.getState().entities.general;
    // `loadMe` leaves `config` out if its content equals the stored one, so the store keeps the
    // same object, as the identity check below confirms.
    expect((await ada.dispatch(loadMe())).data).not.toHaveProperty('config');
    expect(ada.getState().entities.general.config).toBe(config);

    chat.controls.changeConfig({SiteName: 'Kiosk'});
    await ada.dispatch(loadMe());
    expect(ada.getState().entities.general.config.SiteName).toBe('Kiosk');
});

test("a login with another collapsed-threads preference than the server's default needs no restart", async () => {
    const gil = userNamed('gil');
    savePreferences(chat.chat, gil.id, [{category: 'display_settings', name: 'collapsed_reply_threads', value: 'on'}]);
    const app = await chat.openApp();
    // The server's default has to be in the store, and the listener registered, before the login
    // brings Gil's differing preference. Otherwise the test would not see this change.
    await app.dispatch(loadConfig());
    const onRestart = vi.fn();
    onCollapsedThreadsChanged(app, onRestart);
    await app.dispatch(login('gil', PASSWORD));
    expect(app.getState().entities.users.currentUserId).toBe(gil.id);
    // Without proof that the login has loaded data, an uncalled `onRestart` would mean nothing.
    expect(app.getState().entities.teams.teams).not.toEqual({});
    expect(onRestart).not.toHaveBeenCalled();
});

test('parallel requests that fail with an expired session sign out once', async () => {
    const ben = await chat.signIn('ben');
    const onReset = vi.fn();
    ben.events.on('NAVIGATION_RESET', onReset);
    chat.controls.endSessions('ben');
    // All four start before the first answer, so each is sent with the expired session. The first
    // 401 clears the token, which keeps the later ones from signing out again.
    const results = await Promise.all([
        ben.dispatch(getProfiles()),
        ben.dispatch(getMyTeams()),
        ben.dispatch(loadMe()),
        ben.dispatch(getStatusesByIds([])),
    ]);
    expect(results.map(({error}) => error)).toEqual(results.map(() => expect.objectContaining({status_code: 401})));
    expect(onReset).toHaveBeenCalledTimes(1);
    expect(ben.getState().errors).toEqual([]);
});

test('requests of a signed-out user do not affect the next user', async () => {
    const app = await chat.signIn('ada');
    const adasToken = app.client.getToken();
    const held = ['GET /users', 'GET /users/me', 'POST /users/logout'];
    held.forEach(chat.controls.hold);
    // Both requests start with Ada's token and stay unanswered until Ben is signed in.
    const late = [app.dispatch(getProfiles()), app.dispatch(loadMe())];
    app.dispatch(logout());
    await wipe(app);

    // `login` first waits in `finishLogout` for the held answer to Ada's logout, so the client's
    // `login` must not have been called yet.
    const onLogin = vi.spyOn(app.client, 'login');
    const loggedIn = app.dispatch(login('ben', PASSWORD));
    // The answer to the logout deletes the cookies, also those of a newer session.
    expect(onLogin).not.toHaveBeenCalled();
    // Only the logout is released. Ben's login can finish although `GET /users/me` is still held,
    // because `loadMe` gets him from the login's answer and skips that request.
    chat.controls.release('POST /users/logout');
    await loggedIn;
    const bensToken = app.client.getToken();
    // Ada's answers now arrive while Ben's token is set, when they could do the most harm.
    held.forEach(chat.controls.release);
    await Promise.all(late);
    await expect.poll(() => chat.chat.db.sessions.has(adasToken)).toBe(false);

    const {currentUserId, profiles} = app.getState().entities.users;
    // One of Ada's late profiles in the store would add a second key.
    expect(profiles.keys()).toEqual([currentUserId]);
    expect(currentUserId).toBe(userNamed('ben').id);
    expect(app.client.getToken()).toBe(bensToken);
    expect((await app.vault.get(chat.url))?.password).toBe(bensToken);
});

test.each(['signing out', 'leaving the form'])('%s during the first load cancels it', async reason => {
    const app = await chat.openApp();
    const form = new AbortController();
    // The server is shared with the other tests, so the number of sessions is compared with the
    // one before the login, not with zero.
    const sessionCount = chat.chat.db.sessions.size;
    const {getRolesByNames} = app.client;
    // `loadMe` fetches the roles last, just before it compares the tokens. Cancelling here hits
    // the latest moment at which the load can still be stopped, and returning the roles normally
    // leaves it to the token check to stop it.
    app.client.getRolesByNames = async names => {
        const roles = await getRolesByNames(names);
        if (reason === 'signing out') {
            app.dispatch(logout());
        } else {
            // The listener in `openSession` ends the session, because no user is in the store yet.
            form.abort();
        }
        return roles;
    };
    const result = await app.dispatch(login('ada', PASSWORD, undefined, false, form.signal));
    expect(result).toEqual({error: expect.any(Error)});
    expect(app.getState().entities.users.currentUserId).toBe('');
    // The logout request is not awaited, so the session may disappear from the server a little
    // later.
    await expect.poll(() => chat.chat.db.sessions.size).toBe(sessionCount);
});
