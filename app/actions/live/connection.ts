import {checkTeamChannels} from '@/actions/channels/load_team_channels';
import {readVisibleChannel} from '@/actions/channels/mark_channel_read';
import {getLoads, retryFailedLoads, startLoad} from '@/actions/loads';
import {channelPosts} from '@/actions/posts/loading/load_channel_posts';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {getMyTeamMembers, getMyTeams} from '@/actions/teams/load_teams';
import {teamChannels} from '@/actions/teams/open_team';
import {recountTeams} from '@/actions/teams/recount_teams';
import {enterFirstTeam} from '@/actions/teams/switch_team';
import {refreshThreadsOfAllTeams} from '@/actions/threads/load_threads';
import {checkForModifiedUsers} from '@/actions/users/profiles';
import {loadCalls} from '@/calls/load_calls';
import type {ServerMessage} from '@/client/server_message';
import type {ConnectionOptions} from '@/client/websocket_client';
import {perServices} from '@/services';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getMyTeamsCount} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {batchPosts} from './batch_posts';
import {handleEvent} from './events/handle_event';
import {doReconnect, markConnected} from './resync_after_reconnect';
import {getResyncState, retryUntilNextResync} from './resync_state';

/*
 * This folder keeps the store up to date with the server's websocket events. Start here: this file connects.
 * keep_connected.ts decides when to connect, events/ handles the events, and resync_after_reconnect.ts loads what has
 * changed while events were missed.
 */

const NOT_AUTHENTICATED = 'api.web_socket_router.not_authenticated.app_error';

/**
 * All connections share one batch: the first event of a new connection flushes the posts of the last one. If these were
 * handled after the resync, the user's own post would mark missed posts as read. `handle` is replaced for each
 * connection, because a thunk can't dispatch any more after its user has signed out.
 */
const getEventBatch = perServices('event batch', () => {
    const batch = {
        handle: (_messages: ServerMessage[]): unknown => undefined,
        add: batchPosts(messages => batch.handle(messages)),
    };
    return batch;
});

/**
 * Loads the user's teams. The user may have been added to a first team before the first event, which no event reports.
 */
const findMissedTeam =
    (): Thunk<Promise<void>> =>
    async (dispatch, _getState, {webSocket}) => {
        await webSocket.firstEvent;
        const [{data: teams}] = await Promise.all([dispatch(getMyTeams()), dispatch(getMyTeamMembers())]);
        if (teams?.length) {
            dispatch(enterFirstTeam());
        }
    };

/** Loads what has changed between the requests at the start of the app and the first event. No event reports it. */
const loadMissedChanges =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {webSocket}) => {
        await webSocket.firstEvent;
        dispatch(withRetry(loadCalls(), dispatch(retryUntilNextResync())));
        const teamId = getCurrentTeamId(getState());
        const channelId = getCurrentChannelId(getState());
        const threadId = getState().entities.posts.selectedPostId;
        if (channelId) {
            dispatch(startLoad(channelPosts(channelId)));
        }
        if (threadId) {
            dispatch(startLoad(threadPosts(threadId)));
        }
        if (getMyTeamsCount(getState()) > 1) {
            dispatch(recountTeams());
        }
        if (teamId) {
            dispatch(refreshThreadsOfAllTeams());
            // If the start stored its response during the check, each changed channel would be loaded again on its own.
            await dispatch(getLoads()).entries.get(teamChannels(teamId).key)?.running;
            dispatch(checkTeamChannels(teamId));
        }
    };

/**
 * Called when the app has connected and needs no resync. Marks the app as connected, retries failed loads, and loads
 * the users who have changed since the last connection. Looks for a first team if the user has none.
 */
export const doFirstConnect =
    (now: number): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(markConnected(now, 'BATCH_WS_CONNCET'));
        dispatch(readVisibleChannel());
        dispatch(retryFailedLoads());
        if (!getMyTeamsCount(getState())) {
            dispatch(findMissedTeam());
        }
        if (getState().websocket.lastDisconnectAt) {
            await dispatch(checkForModifiedUsers());
        }
        return {data: true};
    };

/**
 * Called after a reconnect if the server sends the missed events again. Marks the app as connected and retries failed
 * loads. Unlike `doReconnect`, starts no resync.
 */
export const doMissedEvents = (): AsyncAction => async dispatch => {
    dispatch(markConnected(Date.now()));
    dispatch(readVisibleChannel());
    dispatch(retryFailedLoads());
    return {data: true};
};

interface InitOptions extends Partial<ConnectionOptions> {
    /** The base URL for sockets, if it is neither the configured one nor the server's own. */
    websocketUrl?: string;
    /** Called whenever the socket closes, with the number of closes since the last successful connection. */
    onClose?: (failures: number) => void;
}

/**
 * Opens the websocket connection, and handles its events. The client reconnects after failures until `close`, and loads
 * what has changed in the meantime. The promise stays pending if the first attempt fails, so don't wait for it.
 */
export const init =
    ({websocketUrl, onClose, ...options}: InitOptions = {}): Thunk<Promise<void>> =>
    (dispatch, getState, services) => {
        const {client, webSocket} = services;
        const isReliable = () => getConfig(getState()).EnableReliableWebSockets === 'true';

        webSocket.setFirstConnectCallback(() => {
            const resync = getResyncState(services);
            if (resync.isDue && !webSocket.canResume()) {
                resync.isDue = false;
                dispatch(doReconnect(Date.now()));
                return;
            }
            dispatch(doFirstConnect(Date.now()));
            if (!resync.isDue) {
                // After later connections, the server sends the missed events.
                dispatch(loadMissedChanges());
            }
        });
        const batch = getEventBatch(services);
        batch.handle = messages => dispatch(handleEvent(...messages));
        webSocket.setEventCallback(batch.add);
        webSocket.setMissedEventsCallback(() => dispatch(doMissedEvents()));
        webSocket.setReconnectCallback(() => dispatch(doReconnect(Date.now())));
        webSocket.setErrorCallback(error => {
            if ((error as {id?: string}).id === NOT_AUTHENTICATED) {
                // If the session has expired, this request signs the user out.
                dispatch(callServer(api => api.getMe()));
            }
        });
        webSocket.setCloseCallback(failures => {
            // Later requests ask for the changes since this time.
            const timestamp = client.getEarliestTime(client.now());
            dispatch({type: 'WEBSOCKET_FAILURE', timestamp, error: failures});
            onClose?.(failures);
        });

        // The page's host passes sockets on to the server, which may refuse a direct connection from this page.
        const isOwnOrigin = client.getUrl() === globalThis.location?.origin;
        const configuredUrl = isOwnOrigin ? '' : getConfig(getState()).WebsocketURL;
        const server = websocketUrl || configuredUrl || client.getUrl();
        const connectionUrl = `${server}${client.getUrlVersion()}/websocket`;
        return webSocket.initialize(client.getAuthorizationToken(), {connectionUrl, isReliable, ...options});
    };
