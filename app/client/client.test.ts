import {expect, test, vi} from 'vitest';
import {isNetworkFailure, ServerRequestError} from '@/model/server_error';
import {cleanUrlForLogging} from '@/utils/clean_url_for_logging';
import {createClient} from './client';
import type {ClientEnvironment} from './core';
import {path} from './path';

const SERVER = 'https://chat.example';

function clientOf(environment: Partial<ClientEnvironment> = {}, url = SERVER) {
    const client = createClient(environment);
    client.setUrl(url);
    return client;
}

/** An answer as it comes from `url`, after a redirect when that is not where the request went. */
function answer(body: string, init: ResponseInit = {}, url = '') {
    const response = new Response(body, init);
    Object.defineProperty(response, 'url', {value: url});
    return async () => response;
}

test.each([
    ['get', {}, {}],
    ['get', {token: 't', csrf: 'c'}, {authorization: 'BEARER t'}],
    ['PUT', {token: 't', csrf: 'c'}, {authorization: 'BEARER t', 'x-csrf-token': 'c'}],
    [undefined, {csrf: 'c'}, {}],
    ['post', {userAgent: 'tablet'}, {'user-agent': 'tablet'}],
])('a request with method %s of a client with %j carries %j', (method, state, headers) => {
    const options = Object.assign(clientOf(), state).getOptions({method});
    expect(options.credentials).toBe('include');
    expect(Object.fromEntries(options.headers)).toEqual({'x-requested-with': 'XMLHttpRequest', ...headers});
});

test("an operation's headers replace the client's, and the build's replace both", async () => {
    let headers: HeadersInit | undefined;
    const fetch = async (_url: string, init: RequestInit) => {
        headers = init.headers;
        return new Response('{}');
    };
    const client = clientOf({fetch, customHeaders: {authorization: 'gate'}});
    client.setToken('t');
    client.setAcceptLanguage('de');
    await client.doFetch(SERVER, {method: 'get', headers: {'accept-language': 'fr', Authorization: 'own'}});
    expect(Object.fromEntries(new Headers(headers))).toMatchObject({authorization: 'gate', 'accept-language': 'fr'});
});

const invalid = {
    message: 'Received invalid response from the server.',
    intl: {id: 'mobile.request.invalid_response', defaultMessage: 'Received invalid response from the server.'},
    details: {},
};
const refused = {
    message: 'You need to use a valid client certificate in order to connect to Corvantis',
    status_code: 401,
    details: {},
};

test.each([
    [
        404,
        '{"id":"a.b","message":"Not found.","status_code":404}',
        {message: 'Not found.', server_error_id: 'a.b', status_code: 404},
    ],
    [500, '{}', {message: ''}],
    [500, 'null', {message: ''}],
    [500, '{"message":{"text":"Oops"}}', {message: ''}],
    [502, '<html>Bad gateway</html>', invalid],
    [200, '', invalid],
    [200, 'null', {message: invalid.message, intl: invalid.intl}],
    [200, '[]', {message: invalid.message, intl: invalid.intl}],
    [400, '<html>No required SSL certificate was sent</html>', refused],
    [200, 'SSL certificate', invalid],
])('an answer %i %s fails as %j', async (status, body, error) => {
    const failure = await clientOf({fetch: answer(body, {status})})
        .getUser('u1')
        .catch(e => e);
    expect(failure).toBeInstanceOf(ServerRequestError);
    expect(isNetworkFailure(failure)).toBe(false);
    expect(JSON.parse(JSON.stringify(failure))).toEqual({url: `${SERVER}/api/v4/users/u1`, ...error});
});

test('a request that cannot be sent is a failure of the network', async () => {
    const fetch = () => Promise.reject(new TypeError('Failed to fetch'));
    const failure = await clientOf({fetch})
        .getMe()
        .catch(e => e);
    expect(failure).toMatchObject({message: invalid.message, details: {message: 'Failed to fetch'}});
    expect(isNetworkFailure(failure)).toBe(true);
});

const session = {token: 'new', 'x-version-id': '6.3.1.6.3.0.abc.true', 'x-cluster-id': 'n1'};

test.each([
    ['the server', 200, session, '', {token: 'new', serverVersion: '6.3.1', clusterId: 'n1'}],
    ['the server, refusing', 403, session, '', {token: 'new', serverVersion: '6.3.1', clusterId: 'n1'}],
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
])('an answer from %s (%i)', async (_from, status, headers, url, state) => {
    const onServerVersionChanged = vi.fn();
    const client = clientOf({fetch: answer('{}', {status, headers}, url), onServerVersionChanged});
    client.setToken('old');
    await client.ping().catch(() => undefined);
    expect(client).toMatchObject(state);
    expect(onServerVersionChanged.mock.calls).toEqual(state.serverVersion ? [[state.serverVersion]] : []);
});

test('a known version is not announced again', async () => {
    const onServerVersionChanged = vi.fn();
    const fetch = async () => new Response('{}', {headers: session});
    const client = clientOf({fetch, onServerVersionChanged});
    await client.ping();
    await client.ping();
    expect(onServerVersionChanged).toHaveBeenCalledTimes(1);
});

test.each([
    ['http://chat.example', 'https://chat.example/api', 'https://chat.example'],
    ['http://chat.example', 'https://other.example/api', 'http://chat.example'],
    ['http://chat.example/team', 'https://chat.example/team/api', 'http://chat.example/team'],
    ['https://chat.example', 'http://chat.example/api', 'https://chat.example'],
])('a client of %s, answered from %s, goes on with %s', async (url, answeredFrom, next) => {
    const client = clientOf({fetch: answer('{}', {}, answeredFrom)}, url);
    await client.ping();
    expect(client.getUrl()).toBe(next);
});

test('signing out forgets the session only when the server agrees', async () => {
    const state = {token: 't', serverVersion: '6.3.0'};
    const refusing = Object.assign(clientOf({fetch: answer('{}', {status: 500})}), state);
    await expect(refusing.logout()).rejects.toThrow();
    expect(refusing).toMatchObject(state);

    const agreeing = Object.assign(clientOf({fetch: answer('{}')}), state);
    expect(await agreeing.logout()).toMatchObject({ok: true});
    expect(agreeing).toMatchObject({token: '', serverVersion: ''});
});

test('the CSRF token comes from the cookie, and stays when there is none to read', async () => {
    const client = clientOf({getCookie: async (url, name) => `${name} of ${url}`});
    await client.setCSRFFromCookie(SERVER);
    expect(client.csrf).toBe(`HVCSRF of ${SERVER}`);

    const blind = clientOf({getCookie: () => Promise.reject(new Error('No cookies here'))});
    blind.setCSRF('old');
    await blind.setCSRFFromCookie(SERVER);
    expect(blind.csrf).toBe('old');
});

test('nothing is sent for an error that the server does not want, or for no link', async () => {
    const fetch = vi.fn();
    await expect(clientOf({fetch}).logClientError('Oops')).rejects.toThrow('Logging disabled.');
    expect(await clientOf({fetch}).getRedirectLocation('')).toBeUndefined();
    expect(fetch).not.toHaveBeenCalled();
});

test.each([
    ['5.39.3', 'pageSize'],
    ['6.0.0', 'per_page'],
])('a server of version %s knows the size of a page of threads as %s', async (version, name) => {
    const fetch = vi.fn(answer('{}'));
    const client = clientOf({fetch});
    client.serverVersion = version;
    await client.getUserThreads('u1', 't1');
    expect(fetch).toHaveBeenCalledWith(expect.stringContaining(`&${name}=60&`), expect.anything());
});

test.each(['..', '.', '../..', 'a/b?c#d', '%2e%2e', 'half \ud83d'])(
    'the name %s stays one segment of its route',
    name => {
        const {pathname, search, hash} = new URL(SERVER + path`/users/${name}/image`);
        expect(pathname).toMatch(/^\/users\/[^/]+\/image$/);
        expect(search + hash).toBe('');
    },
);

test.each([
    ['/api/v4/channels/c1/members?page=0', '/api/v4/channels/<filtered>/members?<filtered>'],
    ['/api/v4/users/me/', '/api/v4/users/me/'],
    ['/api/v4/teams/name/Users', '/api/v4/teams/name/<filtered>'],
])('%s is logged as %s', (route, logged) => {
    expect(cleanUrlForLogging(SERVER, SERVER + route)).toBe(logged);
});

test('an address of a server may come without the server', () => {
    const client = clientOf({}, `${SERVER}///`);
    expect(client.getAbsoluteUrl('/static/icon.png')).toBe(`${SERVER}/static/icon.png`);
    expect(client.getAbsoluteUrl('http://a.example/icon.png')).toBe('http://a.example/icon.png');
    expect(client.getProfilePictureUrl('u1', 0)).toBe(`${SERVER}/api/v4/users/u1/image`);
});
