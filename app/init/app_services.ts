import {deviceVault} from '@platform/credentials';
import {openSocket} from '@platform/websocket';
import {WebSocketClient} from '@/actions/websocket/websocket_client';
import {Client4} from '@/client/client4';
import {AppEventEmitter} from '@/events';
import {confirm} from '@/navigation/alert';
import type {Services} from '@/services';
import {CredentialsStore} from './credentials_store';

/** What the app's own store works with. */
export const appServices: Services = {
    client: Client4,
    events: AppEventEmitter,
    webSocket: new WebSocketClient(openSocket),
    credentials: new CredentialsStore(Client4, deviceVault),
    confirm,
};
