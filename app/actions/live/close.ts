import type {Thunk} from '@/store/store';
import {resyncStateOf} from './resync_state';

/** Closes the connection until the next `init`. With `resyncLater`, that connection starts with a resync. */
export const close =
    (resyncLater = false): Thunk =>
    (dispatch, _getState, services) => {
        const {client, webSocket} = services;
        resyncStateOf(services).isDue = resyncLater;
        webSocket.close(true);
        dispatch({type: 'WEBSOCKET_CLOSED', timestamp: client.getEarliestTime(client.now())});
    };
