/*
 * Exercises the client through replaced parts of its environment, mostly a `fetch` that answers
 * without a network. The tests cover the headers that are sent, how failures are classified, what
 * the client learns from response headers, and how it builds paths and URLs. What the client
 * remembers, such as the token, server version and URL, is read from its fields after a request,
 * so each case creates a client of its own.
 */
import {requestEarly} from '@platform/http';
import {expect, test, vi} from 'vitest';
import {isNetworkError, isPermanentError, ServerRequestError} from '@/model/server_error';
import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';
import {createClient} from './client';
import type {ClientEnvironment} from './core';
import {path} from './path';

const SERVER = 'https://chat.example';

/**
 * Only the given parts of the environment are replaced; the client supplies the others.
 */
function createTestClient(environment: Partial<ClientEnvironment> = {}, url = SERVER) {
    const client = createClient(environment);
    client.setUrl(url);
    return client;
}

/**
 * Creates a `fetch` that responds with this body. `url` is the response's URL, which differs from the request's after a
 * redirect.
 */
function respondWith(body: string, init: ResponseInit = {}, url = '') {
    // Created once, and a body can be read only once, so the returned function serves a single
    // request. Tests that send two requests create a response in each call instead.
    const response = new Response(body, init);
    // `url` is a getter without a setter on `Response`, so a plain assignment wouldn't work. The
    // own property hides it.
    Object.defineProperty(response, 'url', {value: url});
    return async () => response;
}

// The CSRF token appears only in the row with PUT. GET leaves it out even when it is set, and so
// does a request without a method.
test.each([
    ['get', {}, {}],
    ['get', {token: 't', csrf: 'c'}, {authorization: 'BEARER t'}],
    ['PUT', {token: 't', csrf: 'c'}, {authorization: 'BEARER t', 'x-csrf-token': 'c'}],
    [undefined, {csrf: 'c'}, {}],
    ['post', {userAgent: 'tablet'}, {'user-agent': 'tablet'}],
])('a request with method %s and the client state %j has the headers %j', (method, state, headers) => {
    const options = Object.assign(createTestClient(), state).getOptions({method});
    expect(options.credentials).toBe('include');
    // Compares the complete set, so a header too many fails as well as a missing one.
    expect(Object.fromEntries(options.headers)).toEqual({'x-requested-with': 'XMLHttpRequest', ...headers});
});

test("an operation's headers override the client's, and the build's custom headers override both", async () => {
    let headers: HeadersInit | undefined;
    const fetch = async (_url: string, init: RequestInit) => {
        headers = init.headers;
        return new Response('{}');
    };
    const client = createTestClient({fetch, customHeaders: {authorization: 'gate'}});
    client.setToken('t');
    client.setAcceptLanguage('de');
    // `Authorization` differs in case from the client's and the build's header, but names the same
    // one. The value goes from 'BEARER t' to 'own' to 'gate', while 'fr' replaces 'de' and stays,
    // as the build doesn't set a language.
    await client.doFetch(SERVER, {method: 'get', headers: {'accept-language': 'fr', Authorization: 'own'}});
    expect(Object.fromEntries(new Headers(headers))).toMatchObject({authorization: 'gate', 'accept-language': 'fr'});
});

/**
 * Expected when a successful response has a body that can't be used.
 */
const invalid = {
    message: 'Received invalid response from the server.',
    intl: {id: 'mobile.request.invalid_response', defaultMessage: 'Received invalid response from the server.'},
    details: {},
};
/**
 * Its `status_code` of 401 is the error's own and differs from the status of the response, which
 * is 400 in the row below.
 */
const refused = {
    message: 'You need to use a valid client certificate in order to connect to Corvantis',
    status_code: 401,
    details: {},
};

// The error's message is empty unless the body has one that is a string, but an id is kept without
// it. Text about an SSL certificate leads to the certificate error with status 400 but not with
// 200, where it is just an invalid response.
test.each([
    [
        404,
        '{"id":"a.b","message":"Not found.","status_code":404}',
        {message: 'Not found.', server_error_id: 'a.b', status_code: 404},
    ],
    [500, '{}', {message: ''}],
    [500, 'null', {message: ''}],
    [500, '{"message":{"text":"Oops"}}', {message: ''}],
    [502, '{"id":"a.b"}', {message: '', server_error_id: 'a.b'}],
    [200, '', invalid],
    [200, 'null', {message: invalid.message, intl: invalid.intl}],
    [200, '[]', {message: invalid.message, intl: invalid.intl}],
    [400, '<html>No required SSL certificate was sent</html>', refused],
    [200, 'SSL certificate', invalid],
])('a response with status %i and body %s throws %j', async (status, body, error) => {
    const failure = await createTestClient({fetch: respondWith(body, {status})})
        .getUser('u1')
        .catch(e => e);
    expect(failure).toBeInstanceOf(ServerRequestError);
    expect(isNetworkError(failure)).toBe(false);
    // The round trip through JSON leaves plain data, so the exact comparison below also notices
    // unexpected fields. `responseStatus` may be absent from it, but if it is present it must be
    // the real status.
    const {responseStatus = status, ...fields} = JSON.parse(JSON.stringify(failure));
    expect(responseStatus).toBe(status);
    expect(fields).toEqual({url: `${SERVER}/api/v4/users/u1`, ...error});
});

// The status alone doesn't decide: 404 is permanent as the plain text for a plugin's route, but
// not as a proxy's HTML page. With the server's own JSON, 501 is permanent and 500 isn't.
test.each([
    ['a plugin that is not installed', 'getCallsConfig', 404, '404 page not found', true],
    ['a plugin behind a busy proxy', 'getCallsConfig', 503, '<html>Try later</html>', false],
    ['the server behind a faulty proxy', 'getKnownUsers', 404, '<html>Not found</html>', false],
    ['a feature that is switched off', 'getKnownUsers', 501, '{"status_code":501}', true],
    ['a fault of the server', 'getKnownUsers', 500, '{"status_code":500}', false],
] as const)('tells whether the error of %s is permanent', async (_, operation, status, body, isPermanent) => {
    const failure = await createTestClient({fetch: respondWith(body, {status})})
        [operation]()
        .catch(error => error);
    expect(isPermanentError(failure)).toBe(isPermanent);
});

// Covers requests that got no answer and those that a proxy answered. JSON alone doesn't make it
// the server's answer: 503 with an empty object counts as a proxy, whereas 502 with an error id in
// the table above doesn't.
test.each([
    ['can’t be sent', () => Promise.reject(new TypeError('Failed to fetch')), 'Failed to fetch'],
    ['a proxy refuses', respondWith('<html>', {status: 502}), 'A proxy responded with status 502.'],
    ['a proxy refuses with JSON', respondWith('{}', {status: 503}), 'A proxy responded with status 503.'],
])('a request that %s throws a network error', async (_how, fetch, message) => {
    const failure = await createTestClient({fetch})
        .getMe()
        .catch(e => e);
    expect(failure).toMatchObject({message: invalid.message, details: {message}});
    expect(isNetworkError(failure)).toBe(true);
});

/**
 * The version header has more parts than the client keeps: '6.3.1.6.3.0.abc.true' becomes '6.3.1'.
 */
const session = {token: 'new', 'x-version-id': '6.3.1.6.3.0.abc.true', 'x-cluster-id': 'n1'};

// A response that may come from a cache still supplies the token and cluster id, but not the
// version, which could be outdated. One from another host changes nothing, so the old token stays.
test.each([
    ['the server', 200, session, '', {token: 'new', serverVersion: '6.3.1', clusterId: 'n1'}],
    ['the server with an error', 403, session, '', {token: 'new', serverVersion: '6.3.1', clusterId: 'n1'}],
    [
        'a cache',
        200,
        {...session, 'cache-control': 'max-age=9'},
        '',
        {token: 'new', serverVersion: '', clusterId: 'n1'},
    ],
    [
        'another host',
        200,
        session,
        'https://other.example/api/v4/users/me',
        {token: 'old', serverVersion: '', clusterId: ''},
    ],
])('reads the session headers of a response from %s (%i)', async (_from, status, headers, url, state) => {
    const onServerVersionChanged = vi.fn();
    const client = createTestClient({fetch: respondWith('{}', {status, headers}, url), onServerVersionChanged});
    client.setToken('old');
    // The row with status 403 makes this reject, but its headers must have been read all the same.
    await client.ping().catch(() => undefined);
    expect(client).toMatchObject(state);
    // The callback gets exactly one call when a version was read, and none otherwise.
    expect(onServerVersionChanged.mock.calls).toEqual(state.serverVersion ? [[state.serverVersion]] : []);
});

// Both clocks agree here. The server writes 600,000 into the date header, and the response arrives
// at 605,000. Comparing that header with the arrival would put the server 5,000 behind and turn
// 605,000 into 600,000, so the time that the response took must not count as a difference.
test('a slow response moves no time before that of the server', async () => {
    let now = 600_000;
    const fetch = async () => {
        const response = new Response('{}', {headers: {date: new Date(now).toUTCString()}});
        now += 5000;
        return response;
    };
    const client = createTestClient({fetch, now: () => now});
    await client.ping();
    expect(client.getLatestTime(now)).toBeGreaterThanOrEqual(now);
});

test('an answer that arrived before it was needed moves no time before that of the server', async () => {
    const fetch = respondWith('{}', {headers: {date: new Date(Date.now() - 5000).toUTCString()}});
    // Applies to the next call of `Date.now` only, so it has to stand directly before the early
    // request, which then seems to have started five seconds ago.
    vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 5000);
    // The URL has to be the one that `ping` requests, so that the client can pick up this answer.
    requestEarly(`${SERVER}/api/v4/system/ping`, {fetch});
    const client = createTestClient();
    await client.ping();
    const now = Date.now();
    expect(client.getLatestTime(now)).toBeGreaterThanOrEqual(now);
});

test('reports a server version only once', async () => {
    const onServerVersionChanged = vi.fn();
    // Builds a new response for each of the two requests, as the first ping may use up the body.
    const fetch = async () => new Response('{}', {headers: session});
    const client = createTestClient({fetch, onServerVersionChanged});
    await client.ping();
    await client.ping();
    expect(onServerVersionChanged).toHaveBeenCalledTimes(1);
});

// A redirect changes the URL only from http to https on the same host, and only if the URL has no
// path. Another host, a URL with a path and a step back to http all leave it as it was.
test.each([
    ['http://chat.example', 'https://chat.example/api', 'https://chat.example'],
    ['http://chat.example', 'https://other.example/api', 'http://chat.example'],
    ['http://chat.example/team', 'https://chat.example/team/api', 'http://chat.example/team'],
    ['https://chat.example', 'http://chat.example/api', 'https://chat.example'],
])('a client with the URL %s, redirected to %s, continues with %s', async (url, answeredFrom, next) => {
    const client = createTestClient({fetch: respondWith('{}', {}, answeredFrom)}, url);
    await client.ping();
    expect(client.getUrl()).toBe(next);
});

// After a failed logout the session may still exist on the server, so the token and version have
// to survive it.
test('logout removes the session only if the request succeeds', async () => {
    const state = {token: 't', serverVersion: '6.3.0'};
    const refusing = Object.assign(createTestClient({fetch: respondWith('{}', {status: 500})}), state);
    await expect(refusing.logout()).rejects.toThrow();
    expect(refusing).toMatchObject(state);

    const agreeing = Object.assign(createTestClient({fetch: respondWith('{}')}), state);
    expect(await agreeing.logout()).toMatchObject({ok: true});
    expect(agreeing).toMatchObject({token: '', serverVersion: ''});
});

test('reads the CSRF token from the cookie, and keeps the old one if the cookie is not readable', async () => {
    // The fake cookie consists of its arguments, so the result shows that both the URL and the
    // name were passed on.
    const client = createTestClient({getCookie: async (url, name) => `${name} of ${url}`});
    await client.setCSRFFromCookie(SERVER);
    expect(client.csrf).toBe(`HVCSRF of ${SERVER}`);

    // A cookie that can't be read isn't an error for the caller: the promise resolves, and the
    // token set before remains.
    const blind = createTestClient({getCookie: () => Promise.reject(new Error('No cookies here'))});
    blind.setCSRF('old');
    await blind.setCSRFFromCookie(SERVER);
    expect(blind.csrf).toBe('old');
});

// The two cases end differently: the log call rejects, while the empty link resolves with
// undefined. Neither may reach `fetch`.
test('sends no request for client errors while logging is disabled, or for an empty link', async () => {
    const fetch = vi.fn();
    await expect(createTestClient({fetch}).logClientError('Oops')).rejects.toThrow('Logging disabled.');
    expect(await createTestClient({fetch}).getRedirectLocation('')).toBeUndefined();
    expect(fetch).not.toHaveBeenCalled();
});

// The name of the parameter depends on the server's major version, and the rows lie on either side
// of the change.
test.each([
    ['5.39.3', 'pageSize'],
    ['6.0.0', 'per_page'],
])('server version %s gets the page size of threads as %s', async (version, name) => {
    const fetch = vi.fn(respondWith('{}'));
    const client = createTestClient({fetch});
    client.serverVersion = version;
    await client.getUserThreads('u1', 't1');
    // The ampersands on both sides make sure that the whole name and value match, so 600 wouldn't
    // pass as 60.
    expect(fetch).toHaveBeenCalledWith(expect.stringContaining(`&${name}=60&`), expect.anything());
});

// Some values need more than ordinary encoding. `encodeURIComponent` leaves dots alone and throws
// on half a surrogate pair, and URLs treat '%2e%2e' like '..', so its percent signs have to be
// encoded again.
test.each(['..', '.', '../..', 'a/b?c#d', '%2e%2e', 'half \ud83d'])(
    'the value %s is encoded as one path segment',
    name => {
        // `URL` resolves dot segments while parsing. If '..' got through, '/users/../image' would
        // become '/image' and fail the pattern.
        const {pathname, search, hash} = new URL(SERVER + path`/users/${name}/image`);
        expect(pathname).toMatch(/^\/users\/[^/]+\/image$/);
        expect(search + hash).toBe('');
    },
);

// Known words of a route stay readable, while ids, names and the query are replaced. 'Users' is
// filtered because it stands where a team's name does, although it resembles a known word.
test.each([
    ['/api/v4/channels/c1/members?page=0', '/api/v4/channels/<filtered>/members?<filtered>'],
    ['/api/v4/users/me/', '/api/v4/users/me/'],
    ['/api/v4/teams/name/Users', '/api/v4/teams/name/<filtered>'],
])('%s is logged as %s', (route, logged) => {
    expect(cleanUrlForLogging(SERVER, SERVER + route)).toBe(logged);
});

test('completes relative URLs with the server URL', () => {
    // The slashes at the end are dropped, otherwise the joined URLs would contain several in a
    // row.
    const client = createTestClient({}, `${SERVER}///`);
    expect(client.getAbsoluteUrl('/static/icon.png')).toBe(`${SERVER}/static/icon.png`);
    expect(client.getAbsoluteUrl('http://a.example/icon.png')).toBe('http://a.example/icon.png');
    // A picture time of 0 adds no query to the URL.
    expect(client.getProfilePictureUrl('u1', 0)).toBe(`${SERVER}/api/v4/users/u1/image`);
});
