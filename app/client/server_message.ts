/** A message that the server sends over the socket: an event, or the reply to a message of the client. */
export interface ServerMessage {
    /** The event's name. */
    event?: string;
    /** The event's content. Most records in it are JSON text. */
    data?: Record<string, unknown>;
    broadcast?: Broadcast;
    /** The event's number on this connection. */
    seq?: number;
    /** Set on replies only. */
    seq_reply?: number;
    /** Why the server refused a message of the client, or why this message can't be parsed. */
    error?: unknown;
}

/** The user, channel or team that an event was sent to. */
export interface Broadcast {
    user_id?: string;
    channel_id?: string;
    team_id?: string;
}

/** Parses the text of a websocket message. An invalid one becomes a message with an `error`. */
export function parseServerMessage(text: string): ServerMessage {
    try {
        return Object(JSON.parse(text));
    } catch (error) {
        return {error};
    }
}
