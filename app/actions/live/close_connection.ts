import type {Thunk} from '@/store/store';
import {getResyncState} from './resync_state';

/**
 * Closes the websocket connection until the next `init`. With `resyncLater`, the next connection loads everything that
 * may have changed.
 */
export const close =
    (resyncLater = false): Thunk =>
    (dispatch, _getState, services) => {
        const {client, webSocket} = services;
        getResyncState(services).isDue = resyncLater;
        webSocket.close(true);
        dispatch({type: 'WEBSOCKET_CLOSED', timestamp: client.getEarliestTime(client.now())});
    };
