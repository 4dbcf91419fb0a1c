import http, {
    type IncomingHttpHeaders,
    type IncomingMessage,
    type OutgoingHttpHeaders,
    type ServerResponse,
} from 'node:http';
import https from 'node:https';
import type {Duplex} from 'node:stream';
import {pipeline} from 'node:stream';

/** Meant for one connection alone, which is why they do not travel on. */
const HOP_BY_HOP = ['connection', 'keep-alive', 'proxy-connection', 'te', 'trailer', 'transfer-encoding', 'upgrade'];

/** Shorter than servers keep idle connections, so that no request meets one that is just being closed. */
const IDLE_MILLISECONDS = 4000;

/** A stream that breaks off takes the other end with it; nobody is left to tell. */
const ignore = () => undefined;

/** Hands requests of the app's own origin on to a chat server elsewhere, and its answers back. */
export class ChatServerProxy {
    private readonly base: string;
    private readonly origin: string;
    private readonly client: typeof http | typeof https;
    private readonly agent: http.Agent;

    constructor(target: string) {
        const url = new URL(target);
        this.origin = url.origin;
        this.base = url.pathname.replace(/\/+$/, '');
        this.client = url.protocol === 'https:' ? https : http;
        this.agent = new this.client.Agent({keepAlive: true, timeout: IDLE_MILLISECONDS});
    }

    forward(request: IncomingMessage, response: ServerResponse): void {
        const upstream = this.open(request, withoutHops(request.headers));
        upstream.on('response', answer => {
            response.writeHead(answer.statusCode ?? 502, answer.statusMessage, this.answerHeaders(request, answer));
            pipeline(answer, response, ignore);
        });
        upstream.on('error', error => {
            if (response.headersSent) {
                response.destroy(error);
                return;
            }
            const message = 'The chat server cannot be reached.';
            response.writeHead(502, {'Content-Type': 'application/json'});
            response.end(JSON.stringify({id: 'host.server_unreachable', message, status_code: 502}));
        });
        response.on('close', () => response.writableFinished || upstream.destroy());
        request.pipe(upstream);
    }

    /** Joins the browser's socket with one to the chat server. */
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
        const upstream = this.open(request, request.headers);
        upstream.on('upgrade', (answer, other, otherHead) => {
            const headers = Object.entries(answer.headers).map(([name, value]) => `${name}: ${value}\r\n`);
            socket.write(`HTTP/1.1 101 Switching Protocols\r\n${headers.join('')}\r\n`);
            other.unshift(otherHead);
            other.write(head);
            pipeline(socket, other, ignore);
            pipeline(other, socket, ignore);
        });
        upstream.on('response', ({statusCode, statusMessage}) =>
            socket.end(`HTTP/1.1 ${statusCode} ${statusMessage}\r\n\r\n`),
        );
        upstream.on('error', () => socket.end('HTTP/1.1 502 Bad Gateway\r\n\r\n'));
        socket.on('error', () => upstream.destroy());
        upstream.end();
    }

    close(): void {
        this.agent.destroy();
    }

    /** A chat server takes requests only from its own pages. The app's pages pass for those, other sites' do not. */
    private open(request: IncomingMessage, headers: IncomingHttpHeaders): http.ClientRequest {
        const {host, origin, ...others} = headers;
        const isOwn = origin?.split('://')[1] === (headers['x-forwarded-host'] ?? host);
        return this.client.request(`${this.origin}${this.base}${request.url}`, {
            method: request.method,
            headers: {...others, ...(origin && {origin: isOwn ? this.origin : origin})},
            agent: this.agent,
        });
    }

    private answerHeaders(request: IncomingMessage, answer: IncomingMessage): OutgoingHttpHeaders {
        const {location, 'set-cookie': cookies, ...others} = withoutHops(answer.headers);
        const isSecure = request.headers['x-forwarded-proto'] === 'https';
        return {
            ...others,
            ...(location && {location: this.ownLocation(location)}),
            ...(cookies && {'set-cookie': cookies.map(cookie => this.ownCookie(cookie, isSecure))}),
        };
    }

    private ownLocation(location: string): string {
        const server = `${this.origin}${this.base}/`;
        const {href} = new URL(location, server);
        return href.startsWith(server) ? href.slice(server.length - 1) : location;
    }

    /** The cookie as if this origin had set it, which browsers refuse as "Secure" over plain http. */
    private ownCookie(cookie: string, isSecure: boolean): string {
        const [pair, ...attributes] = cookie.split(/;\s*/);
        const kept = attributes.filter(attribute => !/^(domain|path)=/i.test(attribute));
        const plain = kept
            .filter(attribute => !/^secure$/i.test(attribute))
            .map(attribute => attribute.replace(/^samesite=none$/i, 'SameSite=Lax'));
        return [pair, 'Path=/', ...(isSecure ? kept : plain)].join('; ');
    }
}

const withoutHops = (headers: IncomingHttpHeaders): IncomingHttpHeaders =>
    Object.fromEntries(Object.entries(headers).filter(([name]) => !HOP_BY_HOP.includes(name)));
