/*
 * Tests apps, commands and dialogs from the outside, against a running server. One user sends
 * requests over HTTP, while a WebSocket collects what the server publishes to that user. The
 * server, the socket and the collected events are shared by all tests, so a test that opens a
 * dialog or causes an ephemeral message changes what the last one finds.
 */
import {once} from 'node:events';
import {afterAll, beforeAll, expect, test} from 'vitest';
import {WebSocket} from 'ws';
import {byName} from '../by_name';
import {createSession} from '../rules/users/sessions';
import {type ChatServer, startChatServer} from '../server';

let server: ChatServer;
let socket: WebSocket;
let headers: Record<string, string>;
/**
 * Grows over the whole run and is never emptied.
 */
const events: Array<{event: string; data: Record<string, string>}> = [];

beforeAll(async () => {
    server = await startChatServer();
    // Creates the session directly instead of signing in. Its token serves both the requests and
    // the socket.
    const {token} = createSession(server.chat, byName(server.chat).user('ben'));
    headers = {Authorization: `Bearer ${token}`, 'Content-Type': 'application/json'};
    socket = new WebSocket(`${server.url}/api/v4/websocket`, {headers});
    socket.on('message', frame => events.push(JSON.parse(String(frame))));
    // Events sent before the socket is open would be missed, so the tests have to wait for it.
    await once(socket, 'open');
});
afterAll(() => {
    socket.terminate();
    return server.close();
});

/**
 * Returns the raw text, because a handler may answer with something that is not valid JSON.
 */
const post = async (path: string, body: object) =>
    (await fetch(server.url + path, {method: 'POST', headers, body: JSON.stringify(body)})).text();

const call = (path: string, fields = {}) =>
    post('/plugins/com.halvane.apps/api/v1/call', {path, context: {app_id: 'garden'}, ...fields});

const getEphemeralMessages = () =>
    events.filter(({event}) => event === 'ephemeral_message').map(({data}) => JSON.parse(data.post ?? '').message);

test.each([
    ['/water/submit', {values: {greenhouse: '7'}}, {type: 'ok', markdown: expect.stringContaining('Greenhouse 7')}],
    ['/order/submit', {}, {type: 'form', form: {title: 'Order seeds'}}],
    [
        '/order/submit',
        {values: {crop: 'beans', grams: 'x'}},
        {type: 'error', data: {errors: {grams: expect.anything()}}},
    ],
    ['/order/submit', {values: {crop: 'beans', grams: '5'}}, {type: 'form', form: {call: {path: '/order/confirm'}}}],
    ['/order/lookup', {query: 'aar'}, {data: {items: [{value: 'aarhus_seeds'}, {value: ' '}]}}],
    ['/map/submit', {}, {type: 'navigate', navigate_to_url: expect.stringContaining('/plugins/')}],
    ['/toString/submit', {}, {status_code: 404}],
])('the sample app answers %s with %j', async (path, more, expected) => {
    // Compares only the properties that are named in the table. Arrays have to match in length,
    // though, so the lookup must return exactly two items.
    expect(JSON.parse(await call(path, more))).toMatchObject(expected);
});

test('the order form asks for varieties once a crop is chosen', async () => {
    const namesFor = async (values: object) =>
        JSON.parse(await call('/order/form', {values})).form.fields.map(({name}: {name: string}) => name);
    expect(await namesFor({})).not.toContain('varieties');
    expect(await namesFor({crop: {label: 'peppers', value: 'peppers'}})).toContain('varieties');
});

test('sends a dialog over the websocket, and handles its submission', async () => {
    const {channel, team} = byName(server.chat);
    const where = {channel_id: channel('planning').id, team_id: team('alpha').id};
    const {trigger_id} = JSON.parse(await post('/api/v4/commands/execute', {command: '/trial', ...where}));
    const dialogs = () => events.flatMap(({data}) => (data.dialog ? JSON.parse(data.dialog).trigger_id : []));
    // This dialog has `isLate`, so it is sent 400 ms after the command. The answer with the
    // trigger id has to be here before it.
    expect(dialogs()).toEqual([]);
    await expect.poll(dialogs).toEqual([trigger_id]);

    const submit = (callback_id: string, more: object) =>
        post('/api/v4/actions/dialogs/submit', {callback_id, ...where, ...more});
    // Leads to an error and no message, which is why only two messages are expected at the end.
    expect(await submit('trial', {submission: {name: 'taken'}})).toContain('errors');
    expect(await submit('trial', {submission: {name: 'Plot 7'}})).toBe('{}');
    // Nobody has opened this dialog here: its name is enough to answer it.
    expect(await submit('pump', {cancelled: true})).toBe('{}');
    // Polls, because the messages come over the socket, independently of the HTTP answers.
    await expect
        .poll(getEphemeralMessages)
        .toEqual([expect.stringContaining('Plot 7'), expect.stringContaining('stays on')]);
});
