import type {Duplex} from 'node:stream';

/**
 * Answers a refused websocket request, and closes its connection. A proxy in front would take a connection that closes
 * without an answer as a failure of this server: nginx logs each one, and may stop sending requests for ten seconds.
 */
export function refuseUpgrade(socket: Duplex, status: string): void {
    socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`, () => socket.destroy());
}
