import {encode} from '@msgpack/msgpack';
import {type OpenSocket, openSocket, type Socket, SocketState} from '@platform/websocket';
import {Emitter} from '@/utils/emitter';
import {parseJson} from '@/utils/json';

interface SignalingEvents {
    /** The server's greeting has arrived. */
    open: undefined;
    /** The server has added the user to the call. */
    join: undefined;
    /** The connection failed, or the server has ended the user's part in the call. */
    error: unknown;
    /** A WebRTC signal of the server. */
    message: {type?: string; sdp?: string};
    close: undefined;
}

interface Frame {
    event?: string;
    data?: {connection_id?: string; connID?: string; data?: string};
}

/** The websocket that carries the WebRTC signals of one call. Connects when it is created, and never reconnects. */
export class CallsSignalingSocket extends Emitter<SignalingEvents> {
    private readonly eventPrefix = 'custom_com.halvane.calls';
    private ws?: Socket;
    /** The number of the next message. */
    private seqNo = 0;
    /** The id that the server has given the connection. */
    private connID = '';

    /** The token is needed only if the browser sends no session cookie. */
    constructor(url: string, token = '', open: OpenSocket = openSocket) {
        super();
        this.ws = open(url, {
            onOpen: () =>
                token && this.ws?.send(JSON.stringify({action: 'authentication_challenge', seq: 1, data: {token}})),
            onMessage: text => this.receive(parseJson<Frame>(text) ?? {}),
            onError: error => {
                this.emit('error', error);
                this.close();
            },
            onClose: () => this.close(),
        });
    }

    /** Sends a message, or drops it unless the socket is open. Binary messages are encoded with MessagePack. */
    send(action: string, data?: object, isBinary = false): void {
        const message = {action: `${this.eventPrefix}_${action}`, seq: this.seqNo, data};
        this.seqNo++;
        if (this.state() === SocketState.OPEN) {
            this.ws?.send(isBinary ? encode(message) : JSON.stringify(message));
        }
    }

    close(): void {
        const {ws} = this;
        if (ws) {
            this.ws = undefined;
            ws.close();
            this.emit('close');
        }
    }

    state(): number {
        return this.ws?.readyState ?? SocketState.CLOSED;
    }

    private receive({event, data}: Frame): void {
        if (event === 'hello' && data) {
            this.connID = data.connection_id ?? '';
            this.emit('open');
        }
        // The user's other connections get such events, too.
        if (!this.connID || data?.connID !== this.connID) {
            return;
        }
        if (event === `${this.eventPrefix}_join`) {
            this.emit('join');
        } else if (event === `${this.eventPrefix}_error`) {
            this.emit('error', data);
        } else if (event === `${this.eventPrefix}_signal`) {
            this.emit('message', parseJson<SignalingEvents['message']>(data.data ?? '') ?? {});
        }
    }
}
