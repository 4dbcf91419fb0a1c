import type {WebSocket} from 'ws';
import {keepAlive} from '../keep_alive';
import {MAX_UNSENT_BYTES} from './limits';

const MAX_KEPT_EVENTS = 1000;
/** Short, so that participants whose phone has vanished leave the call soon. */
const CALL_PING_INTERVAL_MS = 5000;

const addNumber = (event: string, number: number): string => `${event.slice(0, -1)},"seq":${number}}`;

/**
 * The events for one client, numbered from 0. The stream keeps recent events when its socket closes. A client that
 * reconnects can resume the stream and gets the events that it missed.
 */
export class EventStream {
    /** The time when the socket closed. Undefined while the client is connected. */
    closedAt?: number;
    /** For tests: whether the next event is numbered, but not sent. */
    skipsNextEvent = false;
    /**
     * Whether the connection serves a call. It then gets only events that are addressed to it, and can't be resumed.
     */
    isForCall = false;
    /** The address of this machine that the client has connected to. */
    localAddress = '';

    /** The JSON of each event. Sequence numbers are added on sending, so that all streams share the texts in memory. */
    private readonly events: string[] = [];
    private firstKeptNumber = 0;
    private socket?: WebSocket;

    constructor(
        readonly id: string,
        readonly userId: string,
        readonly sessionId: string,
    ) {}

    /** Adds the sequence number to an event, given as the JSON text of an object, and sends it. */
    push(event: string): void {
        const frame = addNumber(event, this.firstKeptNumber + this.events.length);
        this.events.push(event);
        if (this.events.length > MAX_KEPT_EVENTS) {
            this.events.shift();
            this.firstKeptNumber++;
        }
        if (!this.skipsNextEvent) {
            this.socket?.send(frame);
        }
        if (this.socket && this.socket.bufferedAmount > MAX_UNSENT_BYTES) {
            this.disconnect();
        }
        this.skipsNextEvent = false;
    }

    canResumeFrom(sequence: number): boolean {
        return (
            !this.isForCall && sequence >= this.firstKeptNumber && sequence <= this.firstKeptNumber + this.events.length
        );
    }

    /** Replaces the socket, and sends the kept events from the given number on over the new one. */
    attach(socket: WebSocket, sequence: number): void {
        this.socket?.terminate();
        this.socket = socket;
        this.closedAt = undefined;
        for (const [index, event] of this.events.slice(sequence - this.firstKeptNumber).entries()) {
            socket.send(addNumber(event, sequence + index));
        }
    }

    /** Marks the stream as disconnected. Returns false if it has already moved to another socket. */
    detach(socket: WebSocket, now: number): boolean {
        if (this.socket !== socket) {
            return false;
        }
        this.socket = undefined;
        this.closedAt = now;
        return true;
    }

    /** Closes the socket. The client can reconnect and resume the stream. */
    disconnect(): void {
        this.socket?.terminate();
    }

    /** Reserves the connection for a voice call, and closes it when the client stops answering pings. */
    beginCall(): void {
        if (!this.isForCall && this.socket) {
            this.isForCall = true;
            keepAlive(this.socket, CALL_PING_INTERVAL_MS);
        }
    }
}
