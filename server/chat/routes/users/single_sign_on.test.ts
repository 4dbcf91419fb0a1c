/*
 * Runs a real server and posts the sign-on form to it, checking status, redirect target and
 * cookies. All tests share one server and its settings, so their order matters: the first one
 * switches the GitLab provider on, and the later ones need it on.
 */
import {afterAll, beforeAll, expect, test} from 'vitest';
import {createUser} from '../../rules/users/users';
import {type ChatServer, startChatServer} from '../../server';

let server: ChatServer;

beforeAll(async () => {
    server = await startChatServer({siteUrl: 'https://chat.example.org'});
    createUser(server.chat, {username: 'ida', password: 'secret', auth_service: 'gitlab'});
});
afterAll(() => server.close());

/**
 * Redirects are not followed, so that the tests can read the 302 and its Location. The given
 * fields override the valid defaults.
 */
const signOn = (service: string, fields: Record<string, string>) =>
    fetch(`${server.url}/oauth/${service}/mobile_login`, {
        method: 'POST',
        redirect: 'manual',
        body: new URLSearchParams({username: 'ida', password: 'secret', ...fields}),
    });

test('answers 404 for a provider that is switched off', async () => {
    expect((await signOn('gitlab', {})).status).toBe(404);
    server.chat.db.config.EnableSignUpWithGitLab = 'true';
    expect((await signOn('gitlab', {})).status).toBe(302);
});

test.each([
    ['the app', 'hvauth://callback', 302],
    ['a page of the site', 'https://chat.example.org/?link=hvauth%3A%2F%2Fcallback', 302],
    ['another site', 'https://evil.example.org/', 400],
    ['an address that only looks like the site', 'https://chat.example.org.evil.example.org/', 400],
])('a redirect to %s, %s, gives status %i', async (_, redirect_to, status) => {
    const answer = await signOn('gitlab', {redirect_to});
    expect(answer.status).toBe(status);
    // A refused redirect has no Location, so the token is undefined and "Bearer undefined" must
    // give 401. After a 302, the token from the URL must open the account.
    const token = /[?&]HVAUTHTOKEN=(\w+)&HVCSRF=\w+$/.exec(answer.headers.get('location') ?? '')?.[1];
    const me = await fetch(`${server.url}/api/v4/users/me`, {headers: {Authorization: `Bearer ${token}`}});
    expect(me.status).toBe(status === 302 ? 200 : 401);
});

test.each([
    ['a wrong password', {password: 'guess'}],
    ['a user without single sign-on', {username: 'ben'}],
])('refuses %s', async (_, fields: Record<string, string>) => {
    const answer = await signOn('gitlab', fields);
    expect(answer.status).toBe(401);
    // A failed sign-on must not leave a session behind in the browser.
    expect(answer.headers.getSetCookie()).toEqual([]);
});
