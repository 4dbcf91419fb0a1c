import {perServices} from '@/services';
import type {Thunk} from '@/store/store';

/** Whether the next connection has to bring everything up to date, as nobody listened before it. */
export const resyncsOf = perServices(() => ({isDue: false}));

/** Disconnects for good. With `resyncLater`, the next connection brings everything up to date. */
export const close =
    (resyncLater = false): Thunk =>
    (dispatch, _getState, services) => {
        const {client, webSocket} = services;
        resyncsOf(services).isDue = resyncLater;
        webSocket.close(true);
        dispatch({type: 'WEBSOCKET_CLOSED', timestamp: client.getEarliestTime(client.now())});
    };
