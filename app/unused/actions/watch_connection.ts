import {onNetworkChange} from '@platform/network';
import {type Connectivity, checkConnection} from '@/actions/server/check_connection';
import type {Thunk} from '@/store/store';

/** Checks the connection whenever the device goes online or offline, and passes on the result. */
export const addConnectivityListener =
    (handler: (connectivity: Connectivity) => void): Thunk<{removeEventListener: () => void}> =>
    dispatch => ({
        removeEventListener: onNetworkChange(async hasInternet =>
            handler(await dispatch(checkConnection(hasInternet))),
        ),
    });
