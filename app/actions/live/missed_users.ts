import {withRetry} from '@/actions/server_call';
import {checkForModifiedUsers} from '@/actions/users/profiles';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';
import {getResyncState} from './resync_state';

/** Loads the users who have changed since a time. If that fails, the next resync loads them. */
export const loadMissedUsers =
    (since: number, policy: RetryPolicy): Thunk<Promise<void>> =>
    async (dispatch, _getState, services) => {
        const {data} = await dispatch(withRetry(checkForModifiedUsers(since), policy));
        if (data) {
            getResyncState(services).usersMissedSince = 0;
        }
    };
