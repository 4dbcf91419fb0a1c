import type {Thunk} from '@/store/store';
import {getResyncState} from './resync_state';

/**
 * Closes the websocket connection until the next `init`. With `resyncLater`, the app then loads everything that may
 * have changed, unless the server sends the missed events.
 */
export const close =
    (resyncLater = false): Thunk =>
    (dispatch, _getState, services) => {
        const {client, webSocket} = services;
        getResyncState(services).isDue = resyncLater;
        webSocket.close(true);
        dispatch({type: 'WEBSOCKET_CLOSED', timestamp: client.getEarliestTime(client.now())});
    };
