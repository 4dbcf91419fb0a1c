/*
 * Races a ping against a three-second timer, so that a silent server can't hold up the answer.
 */
import {isOnline} from '@platform/network';
import type {Thunk} from '@/store/store';
import {getPing} from './ping';

const PING_TIMEOUT_MS = 3000;

export interface Connectivity {
    hasInternet: boolean;
    serverReachable: boolean;
}

/** Returns whether the device is online, and whether the server answers a ping in time. */
export const checkConnection =
    (hasInternet = isOnline()): Thunk<Promise<Connectivity>> =>
    async (dispatch, _getState, {client}) => {
        // Without a network or an HTTP base URL no ping is sent.
        if (!hasInternet || !client.getBaseRoute().startsWith('http')) {
            return {hasInternet, serverReachable: false};
        }
        const timeout = new Promise<undefined>(resolve => setTimeout(resolve, PING_TIMEOUT_MS));
        const result = await Promise.race([dispatch(getPing()), timeout]);
        // A timeout yields undefined and a failed ping yields `{error}`, so both count as
        // unreachable.
        return {hasInternet, serverReachable: result?.data !== undefined};
    };
