/*
 * Drives `WebSocketClient` by hand and compares the full log of what it does. `createLine` gives
 * the client a fake network and a fake timer, which write to the same log as the client's
 * callbacks, so the order between them is checked too. Nothing happens by itself: a socket opens,
 * closes or hears a frame only when a test says so, and a wait ends only with `tick`. The table
 * plays short scripts, and the tests after it cover the growing waits and bad addresses.
 */
import {type SocketHandlers, SocketState} from '@platform/websocket';
import {expect, it} from 'vitest';
import {WebSocketClient} from './websocket_client';

const URL = 'http://chat.test/api/v4/websocket';

/** A client on a network and a clock of the test's own, and all that it does there, in order. */
function createLine(isReliable: boolean) {
    const log: string[] = [];
    const sockets: Array<{handlers: SocketHandlers; readyState: number}> = [];
    // Holds one callback, the latest. A new wait replaces the one before.
    let timer: (() => void) | undefined;

    const client = new WebSocketClient(
        (url, handlers) => {
            // Without the common address, the entry shows just the query with the connection id
            // and the sequence number, or a bare "connect" if there is none.
            log.push(`connect ${url.replace(URL, '')}`.trim());
            const socket = {
                handlers,
                readyState: SocketState.CONNECTING as number,
                send: (text: string) => {
                    const {action, seq, data} = JSON.parse(text);
                    log.push(`send ${seq} ${action} ${data?.token ?? ''}`.trim());
                },
                // Closing is only requested here. As with a real socket, `onClose` comes later,
                // when the script calls `drop`.
                close: () => {
                    log.push('hang up');
                    socket.readyState = SocketState.CLOSING;
                },
            };
            sockets.push(socket);
            return socket;
        },
        (callback, milliseconds) => {
            log.push(`wait ${milliseconds}`);
            timer = callback;
            return () => {
                timer = undefined;
            };
        },
    );
    client.setFirstConnectCallback(() => log.push('connected'));
    client.setMissedEventsCallback(() => log.push('caught up'));
    client.setReconnectCallback(() => log.push('load all'));
    client.setEventCallback(({event}) => log.push(`event ${event}`));

    // Negative indexes count from the end: -1 is the newest socket, and -2 the one before, which a
    // script uses to let an abandoned socket speak.
    const at = (index: number) => {
        const socket = sockets.at(index);
        if (!socket) {
            throw new Error('There is no such socket.');
        }
        return socket;
    };
    const line = {
        client,
        log,
        // The promise isn't awaited. The scripts run without a pause, so they rely on the client
        // connecting before `initialize` first waits for anything.
        start: (token = 'ada') => {
            client.initialize(token, {connectionUrl: URL, isReliable: () => isReliable});
        },
        // The state changes before the handler runs, because the client may look at it inside the
        // handler.
        open: (index = -1) => {
            at(index).readyState = SocketState.OPEN;
            at(index).handlers.onOpen();
        },
        drop: (index = -1) => {
            at(index).readyState = SocketState.CLOSED;
            at(index).handlers.onClose();
        },
        hear: (frame: object, index = -1) => at(index).handlers.onMessage(JSON.stringify(frame)),
        event: (seq: number, event = 'posted', index = -1) => line.hear({event, seq}, index),
        // The greeting has number 0, so the first event after it is expected to have number 1.
        hello: (connection_id: string) => line.hear({event: 'hello', seq: 0, data: {connection_id}}),
        // Runs the pending callback without forgetting it. After a cancelled wait it does nothing.
        tick: () => timer?.(),
    };
    return line;
}

type Line = ReturnType<typeof createLine>;

const RELIABLE = true;
const PLAIN = false;

it.each<[string, boolean, (line: Line) => void, string[]]>([
    [
        'takes a broken stream up where it ended',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            event(1);
            drop();
            tick();
            open();
            // Numbers 0 and 1 were heard, so the client asked for 2. This event has that number,
            // and nothing needs to be loaded.
            event(2, 'post_edited');
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'event posted',
            'wait 3000',
            'connect ?connection_id=a&sequence_number=2',
            'send 1 authentication_challenge ada',
            'caught up',
            'event post_edited',
        ],
    ],
    [
        'asks again for an event that got lost',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            // Number 1 is missing. The client doesn't pass event 2 on but hangs up, and the next
            // connection asks for number 1, which a reliable server has kept.
            event(2);
            drop();
            tick();
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'hang up',
            'wait 3000',
            'connect ?connection_id=a&sequence_number=1',
        ],
    ],
    [
        'loads all when the server has begun another stream',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            drop();
            tick();
            open();
            // The client asked to go on with stream "a". Another id shows that the old stream is
            // gone, and with it what was missed, so everything is loaded.
            hello('b');
            event(1);
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'wait 3000',
            'connect ?connection_id=a&sequence_number=1',
            'send 1 authentication_challenge ada',
            'caught up',
            'load all',
            'event hello',
            'event posted',
        ],
    ],
    [
        'loads all when the first attempts failed',
        RELIABLE,
        ({start, drop, tick, open, hello}) => {
            start();
            // The first socket closes without ever having opened. The later success is reported as
            // "load all" instead of "connected", since time has passed since the start.
            drop();
            tick();
            open();
            hello('a');
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'wait 3000',
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'load all',
            'event hello',
        ],
    ],
    [
        'loads all when an event got lost that nobody keeps, and counts no answers',
        PLAIN,
        ({start, open, hello, hear, event}) => {
            start();
            open();
            hello('a');
            // An answer has `seq_reply` but no `seq`. It must not move the count, or event 1 would
            // look out of order.
            hear({seq_reply: 1, status: 'OK'});
            event(1);
            // Number 2 is missing, and a plain server can't send it again. The client loads all
            // and still passes this event on, without hanging up.
            event(3);
            // The count goes on from 3, so the one gap causes one reload.
            event(4);
        },
        [
            'connect',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'event posted',
            'load all',
            'event posted',
            'event posted',
        ],
    ],
    [
        'does not sign in once it was told to stop',
        RELIABLE,
        ({start, client, open, drop, tick}) => {
            start();
            client.close(true);
            // The socket was already on its way when the client was stopped. It still opens, but
            // no token is sent.
            open();
            drop();
            // A wait was logged after the close, but its end leads to no new connection.
            tick();
        },
        ['connect ?connection_id=&sequence_number=0', 'hang up', 'wait 3000'],
    ],
    [
        'keeps a connection on its way when it is wanted again',
        PLAIN,
        ({start, client, open}) => {
            start();
            client.close(true);
            // The first socket is still connecting and gets used: the log has one "connect" and no
            // "hang up".
            start();
            // The socket isn't open, so this frame is never sent, but it uses up number 1. That is
            // why the sign-in has number 2.
            client.userTyping('channel', '');
            open();
        },
        ['connect', 'send 2 authentication_challenge ada', 'connected'],
    ],
    [
        'leaves nothing of one user to the next',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            drop();
            tick();
            // Ada's second socket is still connecting. Ben's connection begins with neither her
            // connection id nor her sequence number.
            start('ben');
            // From here on, -2 is Ada's socket. It is hung up when it opens, its event isn't
            // reported, and its close starts no wait.
            open(-2);
            event(1, 'posted', -2);
            drop(-2);
            open();
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'wait 3000',
            'connect ?connection_id=a&sequence_number=1',
            'connect ?connection_id=&sequence_number=0',
            'hang up',
            'send 1 authentication_challenge ben',
            'connected',
        ],
    ],
])('%s', (_name, isReliable, happen, expected) => {
    // Each row gets a client of its own, so no count or connection id passes from one row to the
    // next.
    const line = createLine(isReliable);
    happen(line);
    // Compares the entire log, so an additional step fails the test just like a missing one.
    expect(line.log).toEqual(expected);
});

it('waits longer and longer for a server that stays away', () => {
    const {log, start, drop, tick} = createLine(PLAIN);
    start();
    // No socket opens in between, so the failures add up. Each round closes the newest socket and
    // ends the wait, which creates the next one.
    for (let closes = 1; closes <= 101; closes++) {
        drop();
        tick();
    }
    const waits = log.filter(entry => entry.startsWith('wait'));
    // Samples both sides of each threshold. Up to the 7th close the wait is 3 seconds; then it is
    // 3 seconds times the number of closes, so 8 gives 24,000. From the 100th on it stays at
    // 300,000.
    expect([1, 7, 8, 9, 99, 100, 101].map(closes => waits[closes - 1])).toEqual(
        [3000, 3000, 24_000, 27_000, 297_000, 300_000, 300_000].map(milliseconds => `wait ${milliseconds}`),
    );
});

it.each([
    ['', 'websocket must have connection url'],
    ['chat.test', 'websocket failed to parse origin from chat.test'],
])('refuses the address "%s"', async (connectionUrl, message) => {
    // `initialize` reports a bad address by rejecting its promise, so the error has to be awaited.
    await expect(createLine(PLAIN).client.initialize('ada', {connectionUrl})).rejects.toThrow(message);
});
