/*
 * Tests when the websocket client connects, signs in, resumes a stream, asks for a resync or gives
 * up a socket. `createLine` replaces the socket and the timer with fakes that append to one log,
 * as do the client's callbacks. A case drives both sides by hand, and its whole log is then
 * compared, so the order of entries counts, and an extra or absent one fails. Separate tests cover
 * the growing delays and the rejected URLs.
 */
import {type SocketHandlers, SocketState} from '@platform/websocket';
import {afterEach, expect, it, vi} from 'vitest';
import {WebSocketClient} from './websocket_client';

/**
 * Cut from the logged connects, which leaves only the query of the stream, or a bare `connect`.
 */
const URL = 'http://chat.test/api/v4/websocket';

/** A client with a fake socket and timer, and a log of what it does. */
function createLine(isReliable: boolean) {
    const log: string[] = [];
    // Keeps replaced sockets as well, so that a case can let an old one open or close late.
    const sockets: Array<{handlers: SocketHandlers; readyState: number}> = [];
    let timer: (() => void) | undefined;

    const client = new WebSocketClient(
        (url, handlers) => {
            log.push(`connect ${url.replace(URL, '')}`.trim());
            const socket = {
                handlers,
                readyState: SocketState.CONNECTING as number,
                send: (text: string) => {
                    const {action, seq, data} = JSON.parse(text);
                    log.push(`send ${seq} ${action} ${data?.token ?? ''}`.trim());
                },
                // Only marks the socket as closing and does not call `onClose`. A case uses `drop`
                // to deliver that event, at once, late or not at all.
                close: () => {
                    log.push('close');
                    socket.readyState = SocketState.CLOSING;
                },
            };
            sockets.push(socket);
            return socket;
        },
        (callback, milliseconds) => {
            log.push(`wait ${milliseconds}`);
            // Holds one callback, that of the latest wait. Nothing runs until a case calls `tick`.
            timer = callback;
            return () => {
                timer = undefined;
            };
        },
    );
    client.setFirstConnectCallback(() => log.push('connected'));
    client.setMissedEventsCallback(() => log.push('missed events'));
    client.setReconnectCallback(() => log.push('resync'));
    client.setEventCallback(({event}) => log.push(`event ${event}`));

    // Negative indexes count from the end: -1 is the newest socket and -2 the one before it.
    const at = (index: number) => {
        const socket = sockets.at(index);
        if (!socket) {
            throw new Error('No such socket.');
        }
        return socket;
    };
    const line = {
        client,
        log,
        // The promise of `initialize` is not awaited. The cases call `open` right after `start`,
        // so the socket has to be created before `initialize` first yields, or `at` throws.
        start: (token = 'ada') => {
            client.initialize(token, {connectionUrl: URL, isReliable: () => isReliable});
        },
        open: (index = -1) => {
            // The state changes before the handler runs, so the client already finds an open
            // socket in it.
            at(index).readyState = SocketState.OPEN;
            at(index).handlers.onOpen();
        },
        drop: (index = -1) => {
            at(index).readyState = SocketState.CLOSED;
            at(index).handlers.onClose();
        },
        receive: (message: object, index = -1) => at(index).handlers.onMessage(JSON.stringify(message)),
        // Refers to `line` and not to `this`, because the cases destructure these functions.
        event: (seq: number, event = 'posted', index = -1) => line.receive({event, seq}, index),
        hello: (connection_id: string) => line.receive({event: 'hello', seq: 0, data: {connection_id}}),
        tick: () => timer?.(),
    };
    return line;
}

type Line = ReturnType<typeof createLine>;

// One case moves the system clock. This puts the real time back for the tests after it.
afterEach(() => {
    vi.useRealTimers();
});

/**
 * A reliable server can resume a stream, so the URL carries the connection's id and the next
 * expected number.
 */
const RELIABLE = true;
const PLAIN = false;

// Rows hold a name, whether the server is reliable, the steps, and the expected log.
it.each<[string, boolean, (line: Line) => void, string[]]>([
    [
        'resumes a broken stream',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            // The hello had number 0 and this event 1, so the reconnect asks for number 2. The
            // numbers of the client's own messages start at 1 again on the new socket.
            event(1);
            drop();
            tick();
            open();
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
            'missed events',
            'event post_edited',
        ],
    ],
    [
        'reconnects to get a missed event',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            // Number 1 is absent. The event is not passed on; the client closes the socket and
            // asks for the stream from 1, which brings this event again.
            event(2);
            drop();
            tick();
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'close',
            'wait 3000',
            'connect ?connection_id=a&sequence_number=1',
        ],
    ],
    [
        'resumes the stream when the server no longer answers',
        RELIABLE,
        ({start, open, hello, client, receive, tick}) => {
            start();
            open();
            hello('a');
            client.checkAlive();
            // Answers the first check, so the second one may send message 3. That stays
            // unanswered, and the third check closes the socket and plans a reconnect without
            // waiting for `onClose`.
            receive({seq_reply: 2, status: 'OK'});
            client.checkAlive();
            client.checkAlive();
            tick();
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'send 2 get_statuses_by_ids',
            'send 3 get_statuses_by_ids',
            'close',
            'wait 3000',
            'connect ?connection_id=a&sequence_number=1',
        ],
    ],
    [
        'starts a resync when the server could not resume the stream',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            drop();
            tick();
            open();
            // Another connection id means that the server began a new stream, so the missed events
            // are lost and a resync is due. Counting starts over with this hello, which makes
            // event 1 the expected one.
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
            'missed events',
            'resync',
            'event hello',
            'event posted',
        ],
    ],
    [
        'starts a resync when the first attempts failed',
        RELIABLE,
        ({start, drop, tick, open, hello}) => {
            start();
            // The first socket closes before it ever opened. The later success is therefore logged
            // as a resync and not as the first connect.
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
            'resync',
            'event hello',
        ],
    ],
    [
        'starts a resync when the server cannot send a missed event again, and does not count replies',
        PLAIN,
        ({start, open, hello, receive, event}) => {
            start();
            open();
            hello('a');
            receive({seq_reply: 1, status: 'OK'});
            event(1);
            // Number 2 is absent and can't be requested again, so a resync starts, but the event
            // is still delivered. Counting goes on from 3, and event 4 causes no second resync.
            event(3);
            event(4);
        },
        [
            'connect',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'event posted',
            'resync',
            'event posted',
            'event posted',
        ],
    ],
    [
        'does not sign in after it was stopped',
        RELIABLE,
        ({start, client, open, drop, tick}) => {
            start();
            // Stopping does not prevent the socket from opening later. It must then be closed
            // without a challenge, and the tick must not connect again.
            client.close(true);
            open();
            drop();
            tick();
        },
        ['connect ?connection_id=&sequence_number=0', 'close', 'wait 3000'],
    ],
    [
        'keeps a connecting socket when it is started again',
        PLAIN,
        ({start, client, open}) => {
            start();
            client.close(true);
            start();
            // Takes number 1 although nothing is sent before the socket opens, so the challenge
            // gets number 2.
            client.userTyping('channel', '');
            open();
        },
        ['connect', 'send 2 authentication_challenge ada', 'connected'],
    ],
    [
        'replaces a socket that does not open, when it is started again',
        PLAIN,
        ({start, client, open}) => {
            start();
            client.close(true);
            // Moves the clock 6 seconds on. In the case above, no time passes and the connecting
            // socket is kept; here it counts as stuck and a second one is created.
            vi.setSystemTime(Date.now() + 6000);
            start();
            open();
            // The replaced socket opens after all, and is closed without signing in.
            open(0);
        },
        ['connect', 'connect', 'send 1 authentication_challenge ada', 'connected', 'close'],
    ],
    [
        'does not wait for the last socket to close',
        RELIABLE,
        ({start, open, hello, client, drop, event}) => {
            start();
            open();
            hello('a');
            client.close(true);
            start();
            open();
            // The old socket reports its end only now. This must not plan a reconnect, since the
            // new socket is already in use.
            drop(0);
            event(1);
        },
        [
            'connect ?connection_id=&sequence_number=0',
            'send 1 authentication_challenge ada',
            'connected',
            'event hello',
            'close',
            'connect ?connection_id=a&sequence_number=1',
            'send 1 authentication_challenge ada',
            'connected',
            'event posted',
        ],
    ],
    [
        'shares neither socket nor stream between users',
        RELIABLE,
        ({start, open, hello, event, drop, tick}) => {
            start();
            open();
            hello('a');
            drop();
            tick();
            // Ada's second socket is still connecting. Ben gets his own, with an empty connection
            // id, so he can't resume her stream.
            start('ben');
            // From here, -2 is Ada's socket. It is closed on opening, and its event and its end
            // leave no trace in the log.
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
            'close',
            'send 1 authentication_challenge ben',
            'connected',
        ],
    ],
])('%s', (_name, isReliable, happen, expected) => {
    const line = createLine(isReliable);
    happen(line);
    expect(line.log).toEqual(expected);
});

it('reconnects after growing delays', () => {
    const {log, start, drop, tick} = createLine(PLAIN);
    start();
    // No socket opens here, so the failures add up. The wait stays at 3000 for the first 7, is
    // 3000 times the count from the 8th on (8 gives 24,000), and stops growing at 300,000 with the
    // 100th.
    for (let closes = 1; closes <= 101; closes++) {
        drop();
        tick();
    }
    const waits = log.filter(entry => entry.startsWith('wait'));
    // The log counts from 0, so the wait after close 8 is at index 7.
    expect([1, 7, 8, 9, 99, 100, 101].map(closes => waits[closes - 1])).toEqual(
        [3000, 3000, 24_000, 27_000, 297_000, 300_000, 300_000].map(milliseconds => `wait ${milliseconds}`),
    );
});

// The second URL has no scheme, so no origin can be read from it.
it.each([
    ['', 'websocket must have connection url'],
    ['chat.test', 'websocket failed to parse origin from chat.test'],
])('rejects the URL "%s"', async (connectionUrl, message) => {
    await expect(createLine(PLAIN).client.initialize('ada', {connectionUrl})).rejects.toThrow(message);
});
