/** What the server sends over the socket: an event, or the answer to a frame of the client's. */
export interface Frame {
    event?: string;
    /** What comes with the event; records are JSON text. */
    data?: Record<string, unknown>;
    broadcast?: Broadcast;
    /** The event's number on this connection. */
    seq?: number;
    /** Set on answers alone. */
    seq_reply?: number;
    /** Why the server refused, or the frame can't be read. */
    error?: unknown;
}

/** Whom an event is for. */
export interface Broadcast {
    user_id?: string;
    channel_id?: string;
    team_id?: string;
}

export function readFrame(text: string): Frame {
    try {
        return Object(JSON.parse(text));
    } catch (error) {
        return {error};
    }
}
