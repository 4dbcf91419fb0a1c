import {type OpenSocket, type Socket, SocketState} from '@platform/websocket';
import {type Frame, readFrame} from './server_frame';

const RECONNECT_DELAY = 3000;
const MAX_RECONNECT_DELAY = 300_000;
/** From there on, each close in a row makes the next wait longer. */
const MAX_QUICK_RECONNECTS = 7;

const ADDRESS = /^(https?|wss?):(\/\/)?[^/]/;

/** Calls back after some milliseconds. Returns the way to call it off. */
export type StartTimer = (callback: () => void, milliseconds: number) => () => void;

const setTimer: StartTimer = (callback, milliseconds) => {
    const timer = setTimeout(callback, milliseconds);
    return () => clearTimeout(timer);
};

export interface ConnectionOptions {
    /** That of the last connection when it is left out. */
    connectionUrl: string;
    /** Ends an earlier order to stop. */
    forceConnection: boolean;
    /** Whether the server keeps what a lost connection missed. Asked at every attempt. */
    isReliable: () => boolean;
}

/**
 * One user's line to the server's events. It comes back by itself whenever it breaks, until it is told to stop, and
 * finds out what got lost.
 */
export class WebSocketClient {
    private conn?: Socket;
    private connectionUrl = '';
    private isReliable = () => false;
    private token?: string;
    /** The server's name for the stream of events, by which it can be taken up again. */
    private connectionId = '';
    /** The number of the next frame out. */
    private responseSequence = 1;
    /** The number that the next event should have. */
    private serverSequence = 0;
    /** Closes since the last time that a connection came about. */
    private connectFailCount = 0;
    private stop = false;
    /** Calls off the next attempt to connect. */
    private connectionTimeout?: () => void;

    private onFirstEvent?: () => void;
    /** Resolves once the server tells events on the latest connection, which it does some time after the socket opens. */
    listening = Promise.resolve();

    private connectingCallback?: () => void;
    private eventCallback?: (frame: Frame) => void;
    private firstConnectCallback?: () => void;
    private missedEventsCallback?: () => void;
    private reconnectCallback?: () => void;
    private errorCallback?: (event: unknown) => void;
    private closeCallback?: (connectFailCount: number) => void;

    constructor(
        private readonly openSocket: OpenSocket,
        private readonly startTimer: StartTimer = setTimer,
    ) {}

    setConnectingCallback(callback: () => void) {
        this.connectingCallback = callback;
    }

    setEventCallback(callback: (frame: Frame) => void) {
        this.eventCallback = callback;
    }

    setFirstConnectCallback(callback: () => void) {
        this.firstConnectCallback = callback;
    }

    /** For a connection that the server fills up with what was missed. */
    setMissedEventsCallback(callback: () => void) {
        this.missedEventsCallback = callback;
    }

    /** For events that are lost for good. */
    setReconnectCallback(callback: () => void) {
        this.reconnectCallback = callback;
    }

    setErrorCallback(callback: (event: unknown) => void) {
        this.errorCallback = callback;
    }

    setCloseCallback(callback: (connectFailCount: number) => void) {
        this.closeCallback = callback;
    }

    /** Resolves once connected; at once if there is a connection, or one on its way. */
    async initialize(token?: string, options: Partial<ConnectionOptions> = {}): Promise<void> {
        const {connectionUrl = this.connectionUrl, isReliable = this.isReliable, forceConnection = true} = options;
        if (forceConnection) {
            this.stop = false;
        }
        if (token !== this.token) {
            this.forgetSession();
        }
        if (this.conn) {
            return;
        }
        if (!connectionUrl) {
            throw new Error('websocket must have connection url');
        }
        this.connectingCallback?.();
        if (!ADDRESS.test(connectionUrl)) {
            throw new Error(`websocket failed to parse origin from ${connectionUrl}`);
        }
        this.connectionTimeout?.();
        this.connectionUrl = connectionUrl;
        this.isReliable = isReliable;
        this.token = token;
        await new Promise<void>(resolve => this.connect(resolve, () => this.initialize(token, options)));
    }

    /** Ends the connection. Another follows after a while, unless the client is to stop. */
    close(stop = false): void {
        this.stop = stop;
        this.connectFailCount = 0;
        this.responseSequence = 1;
        if (this.conn?.readyState === SocketState.OPEN) {
            this.conn.close();
        }
    }

    /** What can't be sent at once is lost. */
    sendMessage(action: string, data: unknown): void {
        const frame = {action, seq: this.responseSequence, data};
        this.responseSequence++;
        if (this.conn?.readyState === SocketState.OPEN) {
            this.conn.send(JSON.stringify(frame));
        } else if (!this.conn || this.conn.readyState === SocketState.CLOSED) {
            this.conn = undefined;
            this.initialize(this.token).catch(error => this.errorCallback?.(error));
        }
    }

    userTyping(channelId: string, parentId: string): void {
        this.sendMessage('user_typing', {channel_id: channelId, parent_id: parentId});
    }

    getStatuses(): void {
        this.sendMessage('get_statuses', null);
    }

    getStatusesByIds(userIds: string[]): void {
        this.sendMessage('get_statuses_by_ids', {user_ids: userIds});
    }

    /** Another user's connection must not go on, nor be taken up again. */
    private forgetSession(): void {
        this.close(this.stop);
        this.conn = undefined;
        this.connectionId = '';
        this.serverSequence = 0;
    }

    private connect(onConnected: () => void, reconnect: () => void): void {
        const isReliable = this.isReliable();
        const connectionId = encodeURIComponent(this.connectionId);
        const stream = isReliable ? `?connection_id=${connectionId}&sequence_number=${this.serverSequence}` : '';
        const socket = this.openSocket(this.connectionUrl + stream, {
            onOpen: () => {
                // Nobody wants it any more: it must not sign in.
                if (this.stop || this.conn !== socket) {
                    socket.close();
                } else {
                    this.enter(isReliable);
                    onConnected();
                }
            },
            // What is still on its way after hanging up counts as missed.
            onMessage: text =>
                this.conn === socket &&
                socket.readyState === SocketState.OPEN &&
                this.receive(readFrame(text), isReliable),
            onError: event => this.errorCallback?.(event),
            onClose: () => this.conn === socket && this.comeBackLater(reconnect),
        });
        this.conn = socket;
    }

    private enter(isReliable: boolean): void {
        if (!isReliable) {
            this.serverSequence = 0;
        }
        if (this.token) {
            this.sendMessage('authentication_challenge', {token: this.token});
        }
        this.listening = new Promise(resolve => {
            this.onFirstEvent = resolve;
        });
        const isFirst = this.connectFailCount === 0;
        this.connectFailCount = 0;
        if (isFirst) {
            this.firstConnectCallback?.();
        } else if (this.serverSequence) {
            this.missedEventsCallback?.();
        } else {
            this.reconnectCallback?.();
        }
    }

    private receive(frame: Frame, isReliable: boolean): void {
        if (frame.seq_reply || !this.eventCallback) {
            return;
        }
        if (frame.seq === undefined) {
            // Whether an event was lost with it shows in the next one's number.
            this.eventCallback(frame);
            return;
        }
        this.onFirstEvent?.();
        if (isReliable && frame.event === 'hello') {
            this.followStream(String(frame.data?.connection_id));
        }
        if (frame.seq !== this.serverSequence) {
            if (isReliable) {
                // The next connection begins with the event that is missing.
                this.close(this.stop);
                return;
            }
            this.reconnectCallback?.();
        }
        this.serverSequence = frame.seq + 1;
        this.eventCallback(frame);
    }

    private followStream(connectionId: string): void {
        if (connectionId === this.connectionId) {
            return;
        }
        if (this.connectionId) {
            this.reconnectCallback?.();
        }
        this.connectionId = connectionId;
        this.serverSequence = 0;
    }

    private comeBackLater(reconnect: () => void): void {
        this.conn = undefined;
        this.responseSequence = 1;
        this.connectFailCount++;
        this.closeCallback?.(this.connectFailCount);

        const patience = this.connectFailCount > MAX_QUICK_RECONNECTS ? this.connectFailCount : 1;
        this.connectionTimeout?.();
        this.connectionTimeout = this.startTimer(
            () => {
                if (!this.stop) {
                    reconnect();
                }
            },
            Math.min(RECONNECT_DELAY * patience, MAX_RECONNECT_DELAY),
        );
    }
}
