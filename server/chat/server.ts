import {createServer, type IncomingMessage} from 'node:http';
import type {AddressInfo} from 'node:net';
import type {Duplex} from 'node:stream';
import {getRequestListener} from '@hono/node-server';
import {WebSocketServer} from 'ws';
import {sampleChat} from '../sample/sample';
import {smallChat} from '../sample/small';
import {createApi} from './api';
import type {Chat} from './chat';
import {type Controls, createTesting} from './controls';

interface ServiceOptions {
    content?: 'sample' | 'small';
    /** Where people open the server. */
    siteUrl: string;
    /** Lets tests disturb the server, through the result and over HTTP below "/test". */
    controls?: boolean;
    clock?: () => number;
}

export interface ChatServerOptions extends Partial<ServiceOptions> {
    /** Any free port when it is left out. */
    port?: number;
}

/** A chat server without a port of its own: whoever listens hands it requests and connections. */
export interface ChatService {
    chat: Chat;
    controls?: Controls;
    fetch: (request: Request) => Response | Promise<Response>;
    upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => void;
    close: () => void;
}

export interface ChatServer extends ChatService {
    url: string;
    port: number;
    close: () => Promise<void>;
}

const SOCKET_PATH = '/api/v4/websocket';
const HOSTNAME = '127.0.0.1';
/** Clients send short commands. */
const MAX_MESSAGE_BYTES = 1024 * 1024;
const CONTENTS = {sample: sampleChat, small: smallChat};

export async function openChat({
    content = 'small',
    siteUrl,
    controls = false,
    clock,
}: ServiceOptions): Promise<ChatService> {
    const chat = await CONTENTS[content]({siteUrl, clock});
    const testing = controls ? createTesting(chat) : undefined;
    const api = createApi(chat, testing);
    const sockets = new WebSocketServer({noServer: true, maxPayload: MAX_MESSAGE_BYTES});
    return {
        chat,
        controls: testing?.controls,
        fetch: request => api.fetch(request),
        upgrade(request, socket, head) {
            if (request.url?.split('?')[0] === SOCKET_PATH && !chat.hub.refusesConnections) {
                sockets.handleUpgrade(request, socket, head, opened => chat.hub.connect(opened, request));
            } else {
                socket.destroy();
            }
        },
        close() {
            for (const socket of sockets.clients) {
                socket.terminate();
            }
        },
    };
}

export function startChatServer(
    options: ChatServerOptions & {controls: true},
): Promise<ChatServer & {controls: Controls}>;
export function startChatServer(options?: ChatServerOptions): Promise<ChatServer>;
export async function startChatServer({port: wantedPort = 0, ...options}: ChatServerOptions = {}): Promise<ChatServer> {
    const server = createServer();
    await new Promise<void>((resolve, reject) => {
        server.once('error', reject);
        server.listen(wantedPort, HOSTNAME, resolve);
    });
    const {port} = server.address() as AddressInfo;
    const url = `http://${HOSTNAME}:${port}`;
    const service = await openChat({siteUrl: url, ...options});
    server.on('request', getRequestListener(service.fetch));
    server.on('upgrade', service.upgrade);

    return {
        ...service,
        url,
        port,
        close: () =>
            new Promise(resolve => {
                server.close(() => resolve());
                service.close();
                server.closeAllConnections();
            }),
    };
}
