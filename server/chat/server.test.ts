/*
 * Starts one chat server on a free port and sends it real HTTP requests, checking statuses,
 * headers and JSON answers. `bearer` builds on `signIn`, and `signIn` on `call`, so nearly all
 * requests take the same path. Some tests also reach into `server.chat` or `server.controls` to
 * prepare data or failures. The server is shared and never reset, so posts, the new nickname and
 * the changed configuration stay for the tests that follow.
 */
import {afterAll, beforeAll, describe, expect, test} from 'vitest';
import {PASSWORD} from '../sample/small';
import {byName} from './by_name';
import type {Controls} from './controls';
import {createPost} from './rules/posts/posts';
import {type ChatServer, startChatServer} from './server';

let server: ChatServer & {controls: Controls};

beforeAll(async () => {
    server = await startChatServer({controls: true});
    // Nothing sets this back, so it holds for the whole run. The sign-in cases below expect
    // answers from LDAP.
    server.controls.changeConfig({EnableLdap: 'true'});
});
afterAll(() => server.close());

interface Call {
    method?: string;
    headers?: Record<string, string>;
    body?: unknown;
}

/**
 * A string body goes out unchanged, which lets a test send broken JSON such as "{". Anything else
 * is serialized. Without a body, `JSON.stringify(undefined)` gives `undefined`, so a GET stays
 * free of a body, which `fetch` would reject.
 */
const call = (path: string, {method = 'GET', headers, body}: Call = {}) =>
    fetch(`${server.url}/api/v4${path}`, {
        method,
        headers,
        body: typeof body === 'string' ? body : JSON.stringify(body),
    });

/**
 * The given fields come last and replace the defaults: `{password: 'wrong'}` still signs in as
 * ben, and `{login_id: 'cleo'}` keeps the right password and an empty token.
 */
const signIn = (fields: Record<string, string>) =>
    call('/users/login', {method: 'POST', body: {login_id: 'ben', password: PASSWORD, token: '', ...fields}});

/**
 * A refused sign-in doesn't throw here. The header then reads "BEARER null", and the failure shows
 * only in the request that uses it.
 */
const bearer = async (username: string) => {
    const answer = await signIn({login_id: username});
    return {Authorization: `BEARER ${answer.headers.get('token')}`};
};

describe('a request', () => {
    // The two 400 cases differ: "{" can't be parsed, while "[]" is valid JSON but not an object.
    // The 405 needs a path that exists for another method.
    test.each([
        ['/users/me', 'GET', undefined, 401],
        ['/nowhere', 'GET', undefined, 404],
        ['/users/login', 'DELETE', undefined, 405],
        ['/users/login', 'POST', '{', 400],
        ['/users/login', 'POST', '[]', 400],
    ])('%s %s with body %s is refused with %i', async (path, method, body, status) => {
        const answer = await call(path, {method, body});
        expect(answer.status).toBe(status);
        expect(await answer.json()).toEqual({
            id: expect.any(String),
            message: expect.any(String),
            status_code: status,
        });
        expect(answer.headers.get('x-version-id')).toMatch(/^6\.3\.0\.\d/);
    });

    test('with only a cookie can read, and needs the CSRF token to write', async () => {
        const answer = await signIn({});
        const cookies = answer.headers.getSetCookie();
        expect(answer.headers.has('cache-control')).toBe(false);
        expect(cookies[0]).toMatch(/^HVAUTHTOKEN=.*HttpOnly/);
        // The lookahead fails if "HttpOnly" follows anywhere, because the page's scripts must be
        // able to read this cookie. Without a match the token is empty, and the last rename below
        // fails.
        const csrf = /^HVCSRF=(\w+)(?!.*HttpOnly)/.exec(cookies[1] ?? '')?.[1] ?? '';
        // Keeps the part before the first semicolon, as a browser does: "a=1; Path=/" is sent back
        // as "a=1".
        const headers = {Cookie: cookies.map(cookie => cookie.split(';')[0]).join('; ')};
        const rename = (extra: Record<string, string>) =>
            call('/users/me/patch', {method: 'PUT', headers: {...headers, ...extra}, body: {nickname: 'Benny'}});

        expect((await call('/users/me', {headers})).status).toBe(200);
        expect((await rename({})).status).toBe(401);
        expect((await rename({'X-CSRF-Token': 'guess'})).status).toBe(401);
        expect(await (await rename({'X-CSRF-Token': csrf})).json()).toMatchObject({nickname: 'Benny'});
    });

    test('is refused after signing out', async () => {
        const headers = await bearer('ben');
        const answer = await call('/users/logout', {method: 'POST', headers});
        // `Max-Age=0` makes a browser drop both cookies at once.
        expect(answer.headers.getSetCookie()).toEqual([
            expect.stringMatching(/^HVAUTHTOKEN=; Max-Age=0/),
            expect.stringMatching(/^HVCSRF=; Max-Age=0/),
        ]);
        // The same header is sent again, so this shows that the session has ended on the server,
        // not just in the browser.
        expect((await call('/users/me', {headers})).status).toBe(401);
    });

    test('gets pages of at most 200 items', async () => {
        const {user, channel} = byName(server.chat);
        const {id} = channel('books');
        // One post more than a page may hold, so a page without the limit would have over 200
        // items. Creating them directly saves 201 requests.
        for (let index = 0; index < 201; index++) {
            createPost(server.chat, user('ben'), {channel_id: id, message: 'x'});
        }
        const headers = await bearer('ben');
        for (const path of [
            `/channels/${id}/posts?per_page=1000`,
            `/users/me/channels/${id}/posts/unread?limit_before=1000`,
        ]) {
            expect((await (await call(path, {headers})).json()).order).toHaveLength(200);
        }
    });

    test('gets no private data of other users', async () => {
        const headers = await bearer('ben');
        const ada = await (await call('/users/username/ada', {headers})).json();
        expect(ada).not.toHaveProperty('password');
        expect(ada).not.toHaveProperty('notify_props');
        expect((await call(`/users/${ada.id}/preferences`, {headers})).status).toBe(403);
        const guest = await bearer('gil');
        // The status is 404, not 403, so the guest can't tell from it that cleo exists.
        expect((await call('/users/username/cleo', {headers: guest})).status).toBe(404);
        const {id} = byName(server.chat).team('alpha');
        const suggestions = await call(`/teams/${id}/commands/autocomplete_suggestions?user_input=/join`, {
            headers: guest,
        });
        // For arrays, `toMatchObject` also compares the length, so "planning" must be the only
        // suggestion.
        expect(await suggestions.json()).toMatchObject([{Suggestion: 'planning'}]);
        expect(await (await call(`/teams/${id}/members`, {headers: guest})).json()).toHaveLength(3);
    });
});

describe('sign-in', () => {
    // The cases for cleo fix an order: the right password without a token gets the MFA error, but
    // a wrong password gets the password error, so the password is checked first.
    test.each([
        [{login_id: 'nobody'}, 'store.sql_user.get_for_login.app_error'],
        [{password: 'wrong'}, 'api.user.check_user_password.invalid.app_error'],
        [{login_id: 'cleo'}, 'mfa.validate_token.authenticate.app_error'],
        [{login_id: 'cleo', password: 'wrong'}, 'api.user.check_user_password.invalid.app_error'],
        [{login_id: 'dora'}, 'api.user.login.inactive.app_error'],
        [{ldap_only: 'true'}, 'ent.ldap.do_login.user_not_registered.app_error'],
        [{login_id: 'lena', password: 'wrong'}, 'ent.ldap.do_login.invalid_password.app_error'],
    ])('with %j is refused with %s', async (fields, id) => {
        const answer = await signIn(fields);
        expect(answer.headers.has('token')).toBe(false);
        expect(await answer.json()).toMatchObject({id, status_code: 401});
    });

    // The first case signs in by email address, in different letter case.
    test.each<Record<string, string>>([
        {login_id: 'BEN@example.org'},
        {login_id: 'cleo', token: '123456'},
        {login_id: 'lena', ldap_only: 'true'},
    ])('succeeds with %j', async fields => expect((await signIn(fields)).headers.has('token')).toBe(true));
});

test('makes calls fail or wait when a test asks for it', async () => {
    const {controls} = server;
    // The failure applies to a single call: the next one gets 200 again.
    controls.fail('GET /system/ping', 503);
    expect((await call('/system/ping')).status).toBe(503);
    expect((await call('/system/ping')).status).toBe(200);
    controls.answerWithPage('GET /system/ping');
    expect((await call('/system/ping')).headers.get('content-type')).toBe('text/html');
    controls.truncateAnswer('GET /system/ping');
    // Reading the body is part of the promise, as a cut-off answer may fail only after `fetch` has
    // resolved.
    await expect(call('/system/ping').then(answer => answer.text())).rejects.toThrow();

    await fetch(`${server.url}/test/hold`, {method: 'POST', body: '["GET /system/ping"]'});
    // Not awaited, since it stays pending until the release below.
    const waiting = call('/system/ping');
    // The held call is first in the race, yet the later one must win. The URL of the answer tells
    // which did.
    expect(await Promise.race([waiting, call('/config/client')])).toMatchObject({url: expect.stringMatching(/config/)});
    controls.release('GET /system/ping');
    expect((await waiting).status).toBe(200);
});
