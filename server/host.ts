import {createServer} from 'node:http';
import {type AddressInfo, isIPv6, type Socket} from 'node:net';
import {type AppSource, builtApp} from './app_source';
import {ChatServerProxy} from './proxy';

export interface HostOptions {
    /** The chat server's address. */
    server: string;
    /** Any free port when it is left out. */
    port?: number;
    hostname?: string;
    app?: AppSource;
}

export interface Host {
    url: string;
    close: () => Promise<void>;
}

/** The rest belongs to the app. The last three are pages of single sign-on. */
const CHAT_SERVER_PATHS = /^\/(api|plugins|oauth|login|signup)(\/|\?|$)/;

const isForServer = (url = '') => CHAT_SERVER_PATHS.test(url);

/** What to type into a browser on this machine. */
export function urlOf(hostname: string, port: number): string {
    const isAnyAddress = hostname === '0.0.0.0' || hostname === '::';
    const name = isIPv6(hostname) ? `[${hostname}]` : hostname;
    return `http://${isAnyAddress ? 'localhost' : name}:${port}`;
}

/** One origin for the app and its chat server, since pictures and cookies know no other. */
export async function startHost({
    server,
    port = 0,
    hostname = 'localhost',
    app = builtApp(),
}: HostOptions): Promise<Host> {
    const proxy = new ChatServerProxy(server);
    const host = createServer();
    const connections = new Set<Socket>();
    host.on('connection', socket => {
        connections.add(socket);
        socket.once('close', () => connections.delete(socket));
    });
    await new Promise<void>((resolve, reject) => {
        host.once('error', reject);
        host.listen(port, hostname, resolve);
    });

    const answerWithApp = app(host);
    host.on('request', async (request, response) => {
        if (isForServer(request.url)) {
            proxy.forward(request, response);
        } else {
            (await answerWithApp)(request, response);
        }
    });
    host.on('upgrade', (request, socket, head) => {
        if (isForServer(request.url)) {
            proxy.upgrade(request, socket, head);
        }
    });
    await answerWithApp;

    return {
        url: urlOf(hostname, (host.address() as AddressInfo).port),
        close: () =>
            new Promise(resolve => {
                host.close(() => resolve());
                for (const socket of connections) {
                    socket.destroy();
                }
                proxy.close();
            }),
    };
}
