import {deviceVault} from '@platform/credentials';
import {openSocket} from '@platform/websocket';
import {CredentialsStore} from '@/actions/session/credentials_store';
import {ask, tell} from '@/alerts/alerts';
import {Client4} from '@/client/client4';
import {WebSocketClient} from '@/client/websocket_client';
import {AppEventEmitter} from '@/model/events';
import {expectMainScreen} from '@/navigation/helpers';
import {openScreen} from '@/navigation/open/open_screen';
import {leaveTeamsPage} from '@/navigation/team_pages';
import type {Services} from '@/services';

/** The services that actions use in the running app. Tests have their own. */
export const appServices: Services = {
    client: Client4,
    events: AppEventEmitter,
    webSocket: new WebSocketClient(openSocket),
    credentials: new CredentialsStore(Client4, deviceVault),
    openScreen,
    expectMainScreen,
    leaveTeamsPage,
    ask,
    tell,
};
