import type {WebSocket} from 'ws';

/** Proxies commonly close connections that were silent for 60 s. */
const PING_INTERVAL_MS = 25_000;

/** Pings the other side of an open websocket, and closes the connection when the answer to the last ping is missing. */
export function keepAlive(socket: WebSocket, intervalMs = PING_INTERVAL_MS): void {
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
    }, intervalMs);
    socket.once('close', () => clearInterval(timer));
}
