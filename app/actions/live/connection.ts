import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import type {AsyncAction} from '@/actions/server_call';
import {checkTeamChannels} from '@/actions/teams/load_team_channels';
import {getMyTeamMembers, getMyTeams} from '@/actions/teams/load_teams';
import {enterFirstTeam} from '@/actions/teams/select_team';
import {checkForModifiedUsers} from '@/actions/users/profiles';
import {batchActions} from '@/store/actions';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getMyTeamsCount} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {resyncsOf} from './close';
import {gatherFrames} from './gather_frames';
import {handleEvent} from './handle_event';
import {doReconnect} from './resync';
import type {ConnectionOptions} from './websocket_client';

const connected = (timestamp = Date.now()) => ({type: 'WEBSOCKET_SUCCESS', timestamp}) as const;

/** Somebody may have brought a user without a team into one before there was a connection to tell of it. */
const findMissedTeam = (): Thunk<Promise<void>> => async dispatch => {
    const [{data: teams}] = await Promise.all([dispatch(getMyTeams()), dispatch(getMyTeamMembers())]);
    if (teams?.length) {
        dispatch(enterFirstTeam());
    }
};

/** What happened between the first answers and the first event, nobody would tell. */
const lookAgain =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {webSocket}) => {
        await webSocket.listening;
        const teamId = getCurrentTeamId(getState());
        const channelId = getCurrentChannelId(getState());
        if (channelId) {
            dispatch(loadPostsIfNecessaryWithRetry(channelId));
        }
        if (teamId) {
            dispatch(checkTeamChannels(teamId));
        }
    };

/** A new connection, with as good as nothing missed. */
export const doFirstConnect =
    (now: number): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(batchActions([connected(now)], 'BATCH_WS_CONNCET'));
        if (!getMyTeamsCount(getState())) {
            dispatch(findMissedTeam());
        }
        if (getState().websocket.lastDisconnectAt) {
            await dispatch(checkForModifiedUsers());
        }
        return {data: true};
    };

/** The server sends after what was missed. */
export const doMissedEvents = (): AsyncAction => async dispatch => {
    dispatch(connected());
    return {data: true};
};

interface InitOptions extends Partial<ConnectionOptions> {
    /** The server's address for sockets, when it is not the one that the server tells. */
    websocketUrl?: string;
}

/** Connects to the server's events, and stays connected until `close`. */
export const init =
    ({websocketUrl, ...options}: InitOptions = {}): Thunk<Promise<void>> =>
    (dispatch, getState, services) => {
        const {client, webSocket} = services;
        const isReliable = () => getConfig(getState()).EnableReliableWebSockets === 'true';

        webSocket.setFirstConnectCallback(() => {
            const resync = resyncsOf(services);
            if (resync.isDue && !isReliable()) {
                resync.isDue = false;
                dispatch(doReconnect(Date.now()));
                return;
            }
            dispatch(doFirstConnect(Date.now()));
            if (!resync.isDue) {
                // To later connections, the server sends after what was missed.
                dispatch(lookAgain());
            }
        });
        webSocket.setEventCallback(gatherFrames(frames => dispatch(handleEvent(...frames))));
        webSocket.setMissedEventsCallback(() => dispatch(doMissedEvents()));
        webSocket.setReconnectCallback(() => dispatch(doReconnect(Date.now())));
        webSocket.setCloseCallback(error => {
            // The server is asked later what has changed since.
            const timestamp = client.getEarliestTime(client.now());
            dispatch({type: 'WEBSOCKET_FAILURE', timestamp, error});
        });

        const server = websocketUrl || getConfig(getState()).WebsocketURL || client.getUrl();
        const connectionUrl = `${server}${client.getUrlVersion()}/websocket`;
        return webSocket.initialize(client.getToldToken(), {connectionUrl, isReliable, ...options});
    };
