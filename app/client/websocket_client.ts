import {type OpenSocket, type Socket, SocketState} from '@platform/websocket';
import {parseServerMessage, type ServerMessage} from './server_message';

const RECONNECT_DELAY_MS = 3000;
const MAX_RECONNECT_DELAY_MS = 300_000;
/** After more failed connections in a row, the delay grows with each failure. */
const MAX_FAILURES_WITHOUT_BACKOFF = 7;
/** A socket that has not opened after this time was probably meant for a network that is gone. */
const MAX_CONNECTING_MS = 5000;

const SERVER_URL = /^(https?|wss?):(\/\/)?[^/]/;

/** Starts a timer. The returned function cancels it. */
type StartTimer = (callback: () => void, milliseconds: number) => () => void;

const startBrowserTimer: StartTimer = (callback, milliseconds) => {
    const timer = setTimeout(callback, milliseconds);
    return () => clearTimeout(timer);
};

export interface ConnectionOptions {
    /** The URL of the last connection if left out. */
    connectionUrl: string;
    /** Connects even after `close(true)`. The default. */
    forceConnection: boolean;
    /** Whether the server keeps the events that a lost connection missed. Read for each connection. */
    isReliable: () => boolean;
}

/**
 * The websocket connection on which the server sends events. Reconnects after every close until `close(true)`, and
 * detects missed events by their numbers.
 */
export class WebSocketClient {
    private conn?: Socket;
    private connectionUrl = '';
    private isReliable = () => false;
    private token?: string;
    /** The server's id for the stream of events, which a later connection can resume. */
    private connectionId = '';
    /** The number of the next message that the client sends. */
    private responseSequence = 1;
    /** The number that the next event should have. */
    private serverSequence = 0;
    /** The number of closes since the last successful connection. */
    private connectFailCount = 0;
    private stop = false;
    /** Whether the socket opened, or a message arrived, since the last `checkAlive`. */
    private isAlive = false;
    /** When the latest socket began to connect. */
    private connectingSince = 0;
    /** Cancels the pending reconnect. */
    private connectionTimeout?: () => void;

    private onFirstEvent?: () => void;
    /** Resolves when the latest connection gets its first event, which can be some time after the socket opens. */
    firstEvent = Promise.resolve();

    private connectingCallback?: () => void;
    private eventCallback?: (message: ServerMessage) => void;
    private firstConnectCallback?: () => void;
    private missedEventsCallback?: () => void;
    private reconnectCallback?: () => void;
    private errorCallback?: (event: unknown) => void;
    private closeCallback?: (connectFailCount: number) => void;

    constructor(
        private readonly openSocket: OpenSocket,
        private readonly startTimer: StartTimer = startBrowserTimer,
    ) {}

    setConnectingCallback(callback: () => void) {
        this.connectingCallback = callback;
    }

    setEventCallback(callback: (message: ServerMessage) => void) {
        this.eventCallback = callback;
    }

    /**
     * Called when the socket opens and no connection has closed since the token changed. Otherwise, one of the next two
     * is called.
     */
    setFirstConnectCallback(callback: () => void) {
        this.firstConnectCallback = callback;
    }

    /** Called after a reconnect when the server is about to send the missed events. */
    setMissedEventsCallback(callback: () => void) {
        this.missedEventsCallback = callback;
    }

    /** Called when events may have been missed that the server won't send again. */
    setReconnectCallback(callback: () => void) {
        this.reconnectCallback = callback;
    }

    /** Called with the errors of the socket, and with the server's error responses to messages. */
    setErrorCallback(callback: (event: unknown) => void) {
        this.errorCallback = callback;
    }

    setCloseCallback(callback: (connectFailCount: number) => void) {
        this.closeCallback = callback;
    }

    /**
     * Connects, unless there is a connection with the same token. Resolves when the socket has opened; if this attempt
     * fails, the client reconnects, but the promise stays pending. Throws without a valid URL.
     */
    async initialize(token?: string, options: Partial<ConnectionOptions> = {}): Promise<void> {
        const {connectionUrl = this.connectionUrl, isReliable = this.isReliable, forceConnection = true} = options;
        if (forceConnection) {
            this.stop = false;
        }
        if (token !== this.token) {
            this.dropSession();
        }
        const isStuck =
            this.conn?.readyState === SocketState.CONNECTING && Date.now() - this.connectingSince > MAX_CONNECTING_MS;
        if (isStuck || this.conn?.readyState === SocketState.CLOSING) {
            // On a bad network, it can take the browser half a minute to give up a connection, and seconds until the
            // server confirms a close. Don't wait for it.
            this.conn = undefined;
            this.responseSequence = 1;
        }
        if (this.conn) {
            return;
        }
        if (!connectionUrl) {
            throw new Error('websocket must have connection url');
        }
        this.connectingCallback?.();
        if (!SERVER_URL.test(connectionUrl)) {
            throw new Error(`websocket failed to parse origin from ${connectionUrl}`);
        }
        this.connectionTimeout?.();
        this.connectionUrl = connectionUrl;
        this.isReliable = isReliable;
        this.token = token;
        await new Promise<void>(resolve => this.connect(resolve));
    }

    /** Whether a reliable server knows the stream of events, and can send those that were missed. */
    canResume(): boolean {
        return this.isReliable() && this.connectionId !== '';
    }

    /** Closes the connection. Without `stop`, the client reconnects after a while. */
    close(stop = false): void {
        this.stop = stop;
        this.connectFailCount = 0;
        this.responseSequence = 1;
        if (this.conn?.readyState === SocketState.OPEN) {
            this.conn.close();
        }
    }

    /**
     * Reconnects if nothing has arrived since the last call, and requests an answer for the next one. After a change of
     * networks, it can take the browser many minutes to notice that a connection is lost.
     */
    checkAlive(): void {
        if (this.conn?.readyState !== SocketState.OPEN) {
            return;
        }
        if (this.isAlive) {
            this.isAlive = false;
            this.getStatusesByIds([]);
        } else {
            this.close(this.stop);
            // The browser waits a minute for the server to confirm the close.
            this.handleClose();
        }
    }

    /**
     * Sends a message if the socket is open, and drops it otherwise. A closed socket is opened again, even after
     * `close(true)`. Of the server's responses, only errors are passed on, to the error callback.
     */
    sendMessage(action: string, data: unknown): void {
        const message = {action, seq: this.responseSequence, data};
        this.responseSequence++;
        if (this.conn?.readyState === SocketState.OPEN) {
            this.conn.send(JSON.stringify(message));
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

    /** Closes the connection, so that another user neither uses it nor resumes its stream of events. */
    private dropSession(): void {
        this.close(this.stop);
        this.conn = undefined;
        this.connectionId = '';
        this.serverSequence = 0;
    }

    private connect(onConnected: () => void): void {
        this.connectingSince = Date.now();
        const isReliable = this.isReliable();
        const connectionId = encodeURIComponent(this.connectionId);
        const resume = isReliable ? `?connection_id=${connectionId}&sequence_number=${this.serverSequence}` : '';
        const socket = this.openSocket(this.connectionUrl + resume, {
            onOpen: () => {
                // The socket was closed or replaced while it was connecting, so it must not sign in.
                if (this.stop || this.conn !== socket) {
                    socket.close();
                } else {
                    this.handleOpen(isReliable);
                    onConnected();
                }
            },
            // Messages that arrive after closing count as missed.
            onMessage: text =>
                this.conn === socket &&
                socket.readyState === SocketState.OPEN &&
                this.handleMessage(parseServerMessage(text), isReliable),
            onError: event => this.errorCallback?.(event),
            onClose: () => this.conn === socket && this.handleClose(),
        });
        this.conn = socket;
    }

    private handleOpen(isReliable: boolean): void {
        this.isAlive = true;
        if (!isReliable) {
            this.serverSequence = 0;
        }
        if (this.token) {
            this.sendMessage('authentication_challenge', {token: this.token});
        }
        this.firstEvent = new Promise(resolve => {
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

    private handleMessage(message: ServerMessage, isReliable: boolean): void {
        this.isAlive = true;
        if (message.seq_reply && message.error) {
            this.errorCallback?.(message.error);
        }
        if (message.seq_reply || !this.eventCallback) {
            return;
        }
        if (message.seq === undefined) {
            // If the unparsable message was an event, the number of the next event shows the gap.
            this.eventCallback(message);
            return;
        }
        this.onFirstEvent?.();
        if (isReliable && message.event === 'hello') {
            this.setConnectionId(String(message.data?.connection_id));
        }
        if (message.seq !== this.serverSequence) {
            if (isReliable) {
                // The next connection resumes with the missing event.
                this.close(this.stop);
                return;
            }
            this.reconnectCallback?.();
        }
        this.serverSequence = message.seq + 1;
        this.eventCallback(message);
    }

    /** Stores the stream's id. If it differs from the last one, the server could not resume the stream. */
    private setConnectionId(connectionId: string): void {
        if (connectionId === this.connectionId) {
            return;
        }
        if (this.connectionId) {
            this.reconnectCallback?.();
        }
        this.connectionId = connectionId;
        this.serverSequence = 0;
    }

    private handleClose(): void {
        this.conn = undefined;
        this.responseSequence = 1;
        this.connectFailCount++;
        this.closeCallback?.(this.connectFailCount);

        const factor = this.connectFailCount > MAX_FAILURES_WITHOUT_BACKOFF ? this.connectFailCount : 1;
        this.connectionTimeout?.();
        this.connectionTimeout = this.startTimer(
            () => {
                if (!this.stop) {
                    this.initialize(this.token);
                }
            },
            Math.min(RECONNECT_DELAY_MS * factor, MAX_RECONNECT_DELAY_MS),
        );
    }
}
