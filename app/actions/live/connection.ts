import {retryFailedLoads, startLoad} from '@/actions/loads';
import {channelPosts} from '@/actions/posts/loading/load_channel_posts';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {checkTeamChannels} from '@/actions/teams/load_team_channels';
import {getMyTeamMembers, getMyTeams} from '@/actions/teams/load_teams';
import {enterFirstTeam} from '@/actions/teams/select_team';
import {checkForModifiedUsers} from '@/actions/users/profiles';
import {loadCalls} from '@/calls/load_calls';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getMyTeamsCount} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {batchPosts} from './batch_posts';
import {handleEvent} from './events/handle_event';
import {doReconnect, markConnected} from './resync';
import {resyncStateOf} from './resync_state';
import type {ConnectionOptions} from './websocket_client';

/*
 * This folder keeps the store up to date while the app is connected. `keepConnected` decides when to connect, this
 * file connects, events/ handles the server's events, and resync.ts reloads data after missed events.
 */

const NOT_AUTHENTICATED = 'api.web_socket_router.not_authenticated.app_error';

/** The user may have been added to a first team before there was a connection to report it. */
const findMissedTeam = (): Thunk<Promise<void>> => async dispatch => {
    const [{data: teams}] = await Promise.all([dispatch(getMyTeams()), dispatch(getMyTeamMembers())]);
    if (teams?.length) {
        dispatch(enterFirstTeam());
    }
};

/** Loads what has changed between the first screen's requests and the first event, which no event reports. */
const loadMissedChanges =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {webSocket}) => {
        await webSocket.firstEvent;
        dispatch(loadCalls());
        const teamId = getCurrentTeamId(getState());
        const channelId = getCurrentChannelId(getState());
        if (channelId) {
            dispatch(startLoad(channelPosts(channelId)));
        }
        if (teamId) {
            dispatch(checkTeamChannels(teamId));
        }
    };

/** For a new connection after which no resync is needed. */
export const doFirstConnect =
    (now: number): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(markConnected(now, 'BATCH_WS_CONNCET'));
        dispatch(retryFailedLoads());
        if (!getMyTeamsCount(getState())) {
            dispatch(findMissedTeam());
        }
        if (getState().websocket.lastDisconnectAt) {
            await dispatch(checkForModifiedUsers());
        }
        return {data: true};
    };

/** For a reconnect after which the server sends the missed events. */
export const doMissedEvents = (): AsyncAction => async dispatch => {
    dispatch(markConnected(Date.now()));
    dispatch(retryFailedLoads());
    return {data: true};
};

interface InitOptions extends Partial<ConnectionOptions> {
    /** The base URL for sockets, if it is neither the configured one nor the server's own. */
    websocketUrl?: string;
    /** Called whenever the socket closes, with the number of closes since the last successful connection. */
    onClose?: (failures: number) => void;
}

/** Connects to the server's events, and reconnects until `close`. */
export const init =
    ({websocketUrl, onClose, ...options}: InitOptions = {}): Thunk<Promise<void>> =>
    (dispatch, getState, services) => {
        const {client, webSocket} = services;
        const isReliable = () => getConfig(getState()).EnableReliableWebSockets === 'true';

        webSocket.setFirstConnectCallback(() => {
            const resync = resyncStateOf(services);
            if (resync.isDue && !isReliable()) {
                resync.isDue = false;
                dispatch(doReconnect(Date.now()));
                return;
            }
            dispatch(doFirstConnect(Date.now()));
            if (!resync.isDue) {
                // On later connections, the server sends the missed events.
                dispatch(loadMissedChanges());
            }
        });
        webSocket.setEventCallback(batchPosts(messages => dispatch(handleEvent(...messages))));
        webSocket.setMissedEventsCallback(() => dispatch(doMissedEvents()));
        webSocket.setReconnectCallback(() => dispatch(doReconnect(Date.now())));
        webSocket.setErrorCallback(error => {
            if ((error as {id?: string}).id === NOT_AUTHENTICATED) {
                // If the session has ended, this request signs out.
                dispatch(callServer(api => api.getMe()));
            }
        });
        webSocket.setCloseCallback(failures => {
            // Later requests ask for the changes since this time.
            const timestamp = client.getEarliestTime(client.now());
            dispatch({type: 'WEBSOCKET_FAILURE', timestamp, error: failures});
            onClose?.(failures);
        });

        const server = websocketUrl || getConfig(getState()).WebsocketURL || client.getUrl();
        const connectionUrl = `${server}${client.getUrlVersion()}/websocket`;
        return webSocket.initialize(client.getAuthorizationToken(), {connectionUrl, isReliable, ...options});
    };
