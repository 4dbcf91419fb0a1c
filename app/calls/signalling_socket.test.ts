/*
 * Drives `CallsSignalingSocket` over a fake connection and checks which events it emits, how it
 * numbers messages and how it closes. Each test gets a fresh socket from `connect`, plays the
 * server by calling the handlers that the socket registered, and then compares the collected
 * events or messages.
 */
import {decode} from '@msgpack/msgpack';
import {type OpenSocket, type SocketHandlers, SocketState} from '@platform/websocket';
import {expect, it} from 'vitest';
import {CallsSignalingSocket} from './signalling_socket';

const PREFIX = 'custom_com.halvane.calls_';

/** Opens a signalling socket on a fake connection. Collects the messages that it sends and the events that it emits. */
function connect() {
    const sent: unknown[] = [];
    // Replaced by the real handlers while the socket's constructor runs, so it is ready once
    // `connect` returns.
    let server = {} as SocketHandlers;
    const open: OpenSocket = (_url, handlers) => {
        server = handlers;
        const send = (message: string | Uint8Array) =>
            sent.push(typeof message === 'string' ? JSON.parse(message) : {binary: decode(message)});
        // The methods are added to `line` itself rather than to a copy, so a test that changes
        // `line.readyState` also changes what the socket sees.
        return Object.assign(line, {send, close: () => undefined});
    };
    const line = {readyState: SocketState.OPEN as number};
    const socket = new CallsSignalingSocket('wss://chat.example.org', '', open);
    const heard: string[] = [];
    for (const event of ['open', 'join', 'message', 'error', 'close'] as const) {
        socket.on(event, () => heard.push(event));
    }
    return {socket, server, line, sent, heard};
}

const hello = {event: 'hello', data: {connection_id: 'mine'}};
/**
 * Addressed to the connection that `hello` names, unless another `connID` is given.
 */
const plugin = (name: string, connID = 'mine') => ({event: PREFIX + name, data: {connID, data: '{}'}});

// Each row lists the frames that arrive and the events expected in that order. Strings are
// delivered as they are, which lets the last row include text that isn't JSON.
it.each([
    ['the way into a call', [hello, plugin('join'), plugin('signal')], ['open', 'join', 'message']],
    ['a refusal', [hello, plugin('error')], ['open', 'error']],
    ['another greeting', [hello, hello], ['open', 'open']],
    ['nothing of other connections', [hello, plugin('join', 'other'), plugin('signal', 'other')], ['open']],
    ['nothing before the greeting', [plugin('join'), plugin('error', '')], []],
    ['nothing of other events', [hello, {event: 'posted', data: {connID: 'mine'}}, {event: 'hello'}], ['open']],
    ['nothing that makes no sense', ['', 'hello', null, 1, []], []],
])('hears %s', (_what, frames, expected) => {
    const {server, heard} = connect();
    for (const frame of frames) {
        server.onMessage(typeof frame === 'string' ? frame : JSON.stringify(frame));
    }
    expect(heard).toEqual(expected);
});

// The number advances even for a dropped message: 'join' is 0, 'mute' takes 1 while connecting and
// is never sent, and 'unmute' goes out as 2.
it('numbers its messages, also those that are lost', () => {
    const {socket, line, sent} = connect();
    socket.send('join', {channelID: 'c'});
    line.readyState = SocketState.CONNECTING;
    socket.send('mute');
    line.readyState = SocketState.OPEN;
    socket.send('unmute');
    socket.send('sdp', {data: new Uint8Array([1, 2])}, true);
    expect(sent).toEqual([
        {action: `${PREFIX}join`, seq: 0, data: {channelID: 'c'}},
        {action: `${PREFIX}unmute`, seq: 2},
        {binary: {action: `${PREFIX}sdp`, seq: 3, data: {data: new Uint8Array([1, 2])}}},
    ]);
});

// The error already closes the socket, so the two later attempts find no connection and emit no
// second 'close'.
it('closes once, whoever ends the connection', () => {
    const {socket, server, heard} = connect();
    server.onError('broken');
    server.onClose();
    socket.close();
    expect([heard, socket.state()]).toEqual([['error', 'close'], SocketState.CLOSED]);
});
