import {createServer} from 'node:http';
import type {AddressInfo} from 'node:net';
import {getRequestListener} from '@hono/node-server';
import {WebSocketServer} from 'ws';
import {sampleChat} from '../sample/sample';
import {smallChat} from '../sample/small';
import {createApi} from './api';
import type {Chat} from './chat';
import {type Controls, createTesting} from './controls';

export interface ChatServerOptions {
    /** Any free port when it is left out. */
    port?: number;
    content?: 'sample' | 'small';
    /** Where people open the server, when that is not its own address. */
    siteUrl?: string;
    /** Lets tests disturb the server, through the result and over HTTP below "/test". */
    controls?: boolean;
    clock?: () => number;
}

export interface ChatServer {
    url: string;
    port: number;
    chat: Chat;
    close: () => Promise<void>;
}

const SOCKET_PATH = '/api/v4/websocket';
const HOSTNAME = '127.0.0.1';
const CONTENTS = {sample: sampleChat, small: smallChat};

export function startChatServer(
    options: ChatServerOptions & {controls: true},
): Promise<ChatServer & {controls: Controls}>;
export function startChatServer(options?: ChatServerOptions): Promise<ChatServer>;
export async function startChatServer({
    port: wantedPort = 0,
    content = 'small',
    siteUrl,
    controls = false,
    clock,
}: ChatServerOptions = {}): Promise<ChatServer & {controls?: Controls}> {
    const server = createServer();
    await new Promise<void>((resolve, reject) => {
        server.once('error', reject);
        server.listen(wantedPort, HOSTNAME, resolve);
    });
    const {port} = server.address() as AddressInfo;
    const url = `http://${HOSTNAME}:${port}`;

    const chat = CONTENTS[content]({siteUrl: siteUrl ?? url, clock});
    const testing = controls ? createTesting(chat) : undefined;
    const sockets = new WebSocketServer({noServer: true});
    server.on('request', getRequestListener(createApi(chat, testing).fetch));
    server.on('upgrade', (request, socket, head) => {
        if (request.url?.split('?')[0] === SOCKET_PATH && !chat.hub.refusesConnections) {
            sockets.handleUpgrade(request, socket, head, opened => chat.hub.connect(opened, request));
        } else {
            socket.destroy();
        }
    });

    return {
        url,
        port,
        chat,
        controls: testing?.controls,
        close: () =>
            new Promise(resolve => {
                server.close(() => resolve());
                for (const socket of sockets.clients) {
                    socket.terminate();
                }
                server.closeAllConnections();
            }),
    };
}
