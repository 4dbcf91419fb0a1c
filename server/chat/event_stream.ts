import type {WebSocket} from 'ws';

const KEPT_EVENTS = 1000;
const PING_INTERVAL = 5000;

/**
 * One client's events, numbered from 0. The stream outlives its socket, so that a client that lost the connection can
 * come back for what it missed.
 */
export class EventStream {
    /** Set while no socket carries the stream. */
    closedAt?: number;
    /** Makes the next event one that the client never sees arrive. */
    losesNext = false;
    /** Whether the connection serves a call. It then gets only events about itself, and can't be resumed. */
    isForCall = false;
    /** The address of this machine that the client has connected to. */
    localAddress = '';

    private readonly frames: string[] = [];
    private firstKept = 0;
    private socket?: WebSocket;

    constructor(
        readonly id: string,
        readonly userId: string,
        readonly sessionId: string,
    ) {}

    /** Takes the event as the JSON text of an object, which gets its number as a last member. */
    push(event: string): void {
        const frame = `${event.slice(0, -1)},"seq":${this.firstKept + this.frames.length}}`;
        this.frames.push(frame);
        if (this.frames.length > KEPT_EVENTS) {
            this.frames.shift();
            this.firstKept++;
        }
        if (!this.losesNext) {
            this.socket?.send(frame);
        }
        this.losesNext = false;
    }

    canResumeFrom(sequence: number): boolean {
        return sequence >= this.firstKept && sequence <= this.firstKept + this.frames.length;
    }

    /** Lets the socket carry the stream, beginning with the kept events from that number on. */
    carry(socket: WebSocket, sequence: number): void {
        this.socket?.terminate();
        this.socket = socket;
        this.closedAt = undefined;
        for (const frame of this.frames.slice(sequence - this.firstKept)) {
            socket.send(frame);
        }
    }

    /** False when another socket has taken over meanwhile. */
    release(socket: WebSocket, now: number): boolean {
        if (this.socket !== socket) {
            return false;
        }
        this.socket = undefined;
        this.closedAt = now;
        return true;
    }

    drop(): void {
        this.socket?.terminate();
    }

    /** Reserves the connection for a call, and closes it when the client stops answering pings. */
    beginCall(): void {
        const {socket} = this;
        if (this.isForCall || !socket) {
            return;
        }
        this.isForCall = true;
        let isAnswered = true;
        socket.on('pong', () => {
            isAnswered = true;
        });
        const timer = setInterval(() => {
            if (!isAnswered) {
                socket.terminate();
            }
            isAnswered = false;
            socket.ping();
        }, PING_INTERVAL);
        socket.once('close', () => clearInterval(timer));
    }
}
