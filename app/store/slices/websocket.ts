import type {WebsocketConnectionState} from '@/store/state';
import {type NoData, slice} from '../slice';

export interface WebsocketActions {
    WEBSOCKET_SUCCESS: {timestamp: number};
    WEBSOCKET_FAILURE: {timestamp: number; error: unknown};
    WEBSOCKET_CLOSED: {timestamp: number};

    /* Unused: only app/unused dispatches these, if anything. */
    WEBSOCKET_REQUEST: NoData;
}

const disconnected = (state: WebsocketConnectionState, lastDisconnectAt: number): WebsocketConnectionState =>
    state.connected ? {...state, connected: false, lastDisconnectAt} : state;

/** Whether the websocket is connected, and when it was last connected and disconnected. */
export const websocket = slice<WebsocketConnectionState>(
    {connected: false, lastConnectAt: 0, lastDisconnectAt: 0},
    {
        WEBSOCKET_SUCCESS: (state, {timestamp}) =>
            state.connected ? state : {...state, connected: true, lastConnectAt: timestamp},
        WEBSOCKET_FAILURE: (state, {timestamp}) => disconnected(state, timestamp),
        WEBSOCKET_CLOSED: (state, {timestamp}) => disconnected(state, timestamp),
        // The time when the last connection closed is unknown, so everything since its start is loaded again.
        'persist/RESTORE': state => disconnected(state, state.lastConnectAt),
    },
);
