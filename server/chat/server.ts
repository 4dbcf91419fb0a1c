/*
 * The chat server: an HTTP API and a websocket for events, with its data in memory. `api.ts` has the order in which a
 * request is handled, `routes/` reads and answers requests, and `rules/` checks and changes the data. `hub.ts` sends
 * the events.
 */

import {createServer, type IncomingMessage} from 'node:http';
import type {AddressInfo} from 'node:net';
import type {Duplex} from 'node:stream';
import {getRequestListener} from '@hono/node-server';
import {WebSocketServer} from 'ws';
import {keepAlive} from '../keep_alive';
import {refuseUpgrade} from '../refuse_upgrade';
import {sampleChat} from '../sample/sample';
import {smallChat} from '../sample/small';
import {createApi} from './api';
import type {Chat} from './chat';
import {type Controls, createTestSupport} from './controls';
import {MAX_MESSAGE_BYTES} from './limits';

interface ServiceOptions {
    /** `sample` is for trying the app, `small` for tests. */
    content?: 'sample' | 'small';
    /** The URL at which users open the server. Its links begin with it. By default, they are relative. */
    siteUrl?: string;
    /** The URL at which browsers on this machine open the server, for links that can't be relative. */
    localUrl?: string;
    /** The IPv4 address to which browsers send the media of calls, if address translation hides it from this machine. */
    callAddress?: string;
    /** Whether tests can make the server fail, through the returned `controls` and over HTTP below "/test". */
    controls?: boolean;
    clock?: () => number;
}

export interface ChatServerOptions extends Partial<ServiceOptions> {
    /** Any free port by default. */
    port?: number;
}

/** A chat server that does not listen on a port. The host passes requests and connections to it. */
export interface ChatService {
    chat: Chat;
    controls?: Controls;
    fetch: (request: Request) => Response | Promise<Response>;
    upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => void;
    close: () => void;
}

/** A chat server that listens on a port of this machine. */
export interface ChatServer extends ChatService {
    url: string;
    port: number;
    close: () => Promise<void>;
}

const SOCKET_PATH = '/api/v4/websocket';
const HOSTNAME = '127.0.0.1';
const createChat = {sample: sampleChat, small: smallChat};

/** Creates a chat server with the given content, which starts anew each time. */
export async function createChatService({
    content = 'small',
    siteUrl = '',
    localUrl,
    callAddress,
    controls = false,
    clock,
}: ServiceOptions): Promise<ChatService> {
    const chat = await createChat[content]({siteUrl, localUrl, clock});
    chat.callAddress = callAddress;
    const testing = controls ? createTestSupport(chat) : undefined;
    const api = createApi(chat, testing);
    const sockets = new WebSocketServer({noServer: true, maxPayload: MAX_MESSAGE_BYTES});
    return {
        chat,
        controls: testing?.controls,
        fetch: request => api.fetch(request),
        upgrade(request, socket, head) {
            if (request.url?.split('?')[0] === SOCKET_PATH && !chat.hub.refusesConnections) {
                sockets.handleUpgrade(request, socket, head, opened => {
                    keepAlive(opened);
                    chat.hub.connect(opened, request);
                });
            } else {
                refuseUpgrade(socket, '404 Not Found');
            }
        },
        close() {
            for (const socket of sockets.clients) {
                socket.terminate();
            }
        },
    };
}

/** Starts a chat server on a port of its own, for tests. */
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
    const service = await createChatService({siteUrl: url, ...options});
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
