import {randomUUID} from 'node:crypto';
import type {Credentials, Vault} from '@platform/credentials';
import {openSocket} from '@platform/websocket';
import {WebSocket} from 'ws';
import {CredentialsStore} from '@/actions/session/credentials_store';
import {loadMe} from '@/actions/session/load_me';
import {login} from '@/actions/session/login';
import {createClient} from '@/client/client';
import {WebSocketClient} from '@/client/websocket_client';
import type {AppEvents} from '@/model/events';
import type {ScreenId} from '@/navigation/screens';
import type {Message, Services} from '@/services';
import {createKeyValueStorageAdapter} from '@/store/persistence/storage_adapter';
import type {GlobalState} from '@/store/state';
import {configureStore, waitForHydration} from '@/store/store';
import {Emitter} from '@/utils/emitter';
import {PASSWORD} from '../../server/sample/small';
import './local_storage';

/** Node.js 20 has no `WebSocket`. */
Reflect.set(globalThis, 'WebSocket', WebSocket);

const openSockets = new Set<WebSocketClient>();

/** Keeps the apps of finished tests from reconnecting. */
export function disconnectApps(): void {
    for (const webSocket of openSockets) {
        webSocket.close(true);
    }
    openSockets.clear();
}

/** Creates a websocket client that reconnects a hundred times faster than in the app. */
function createWebSocket() {
    const webSocket = new WebSocketClient(openSocket, (callback, milliseconds) => {
        const timer = setTimeout(callback, milliseconds / 100);
        return () => clearTimeout(timer);
    });
    openSockets.add(webSocket);
    return webSocket;
}

/** Stores credentials in memory. */
function createMemoryVault(): Vault {
    const entries = new Map<string, Credentials>();
    return {
        get: async server => entries.get(server),
        set: async (server, credentials) => {
            entries.set(server, credentials);
        },
        remove: async server => {
            entries.delete(server);
        },
    };
}

export type TestApp = Awaited<ReturnType<typeof openApp>>;

/**
 * Opens an app without screens for the server at the URL. `device` names the storage: an app starts with the data that
 * earlier ones on the same device have stored. Questions to the user are answered with yes.
 */
export async function openApp(url: string, device: string = randomUUID()) {
    const events = new Emitter<AppEvents>();
    const opened: Array<[name: ScreenId, passProps: object]> = [];
    const told: Message[] = [];
    const client = createClient({
        onServerVersionChanged: version => events.emit('server_version_changed', version),
    });
    client.setUrl(url);
    const vault = createMemoryVault();
    const services: Services = {
        client,
        events,
        webSocket: createWebSocket(),
        credentials: new CredentialsStore(client, vault),
        openScreen: (name, passProps) => void opened.push([name, passProps]),
        expectMainScreen: () => () => {},
        leaveTeamsPage: () => {},
        ask: async () => true,
        tell: message => void told.push(message),
    };
    const storage = await createKeyValueStorageAdapter(device);
    const {store, persistor} = configureStore(storage, services);
    await new Promise<void>(resolve => waitForHydration(store, resolve));

    return {
        ...store,
        ...services,
        services,
        device,
        /** The screens that actions have opened, and the messages that they have shown. */
        opened,
        told,
        vault,
        /** Waits until the state, drafts and unsent messages are stored. */
        finishWrites: () => Promise.all([persistor.flush(), storage.documents?.merge('', new Map())]),
        /** Waits until the condition is true. Throws after 25 seconds. */
        until: (condition: (state: GlobalState) => unknown) =>
            new Promise<void>((resolve, reject) => {
                const fail = () => reject(new Error(`The store did not come to the state that ${condition} tells.`));
                const timer = setTimeout(fail, 25_000);
                const check = () => {
                    if (condition(store.getState())) {
                        clearTimeout(timer);
                        unsubscribe();
                        resolve();
                    }
                };
                const unsubscribe = store.subscribe(check);
                check();
            }),
    };
}

/** Opens an app on a new device, and signs in a user of the small chat. */
export async function signIn(url: string, username: string): Promise<TestApp> {
    const app = await openApp(url);
    const {error} = await app.dispatch(login(username, PASSWORD));
    if (error) {
        throw error;
    }
    return app;
}

/** Opens a second window of an app, with the same session and the stored state. */
export async function openWindow(url: string, {client, device, finishWrites}: TestApp): Promise<TestApp> {
    await finishWrites();
    const app = await openApp(url, device);
    app.client.setToken(client.getToken());
    await app.dispatch(loadMe());
    return app;
}
