export interface SocketHandlers {
    onOpen: () => void;
    onMessage: (text: string) => void;
    onError: (event: unknown) => void;
    /** Called when the connection is closed, or could not be opened. */
    onClose: () => void;
}

export interface Socket {
    readonly readyState: number;
    send(message: string | Uint8Array<ArrayBuffer>): void;
    close: () => void;
}

export const SocketState = {CONNECTING: 0, OPEN: 1, CLOSING: 2, CLOSED: 3} as const;

export type OpenSocket = (url: string, handlers: SocketHandlers) => Socket;

/** Opens a websocket. Its URL may begin with "http" instead of "ws". Does not reconnect. */
export const openSocket: OpenSocket = (url, {onOpen, onMessage, onError, onClose}) => {
    // Some browsers accept only "ws:" URLs.
    const socket = new WebSocket(url.replace(/^http/, 'ws'));
    socket.onopen = onOpen;
    socket.onmessage = ({data}) => onMessage(data);
    socket.onerror = onError;
    socket.onclose = onClose;
    return socket;
};
