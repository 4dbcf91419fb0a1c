import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import {General} from '@/model/general';
import type {UserStatusRecord} from '@/model/users/types';
import {perServices} from '@/services';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUserStatuses} from '@/store/selectors/users/users';
import type {AppDispatch, Thunk} from '@/store/store';
import {debounce} from '@/utils/debounce';

const BATCH_WAIT_MS = 20;

/** Loads the statuses of users. A status that has changed in the store during the request is kept. */
export const getStatusesByIds =
    (userIds: string[]): AsyncAction<UserStatusRecord[]> =>
    async (dispatch, getState) => {
        const before = getUserStatuses(getState());
        const result = await dispatch(callServer(client => client.getStatusesByIds(userIds)));
        if (result.data) {
            const current = getUserStatuses(getState());
            const data = result.data.filter(({user_id: id}) => current.get(id) === before.get(id));
            dispatch({type: 'RECEIVED_STATUSES', data});
        }
        return result;
    };

const batchOf = perServices('status batch', () => {
    const userIds = new Set<string>();
    const fetch = debounce(
        // Polls only request known statuses, and the next one is a minute away.
        (dispatch: AppDispatch) => dispatch(withRetry(getStatusesByIds([...userIds]), untilAnswered())),
        BATCH_WAIT_MS,
        false,
        () => userIds.clear(),
    );
    return {userIds, fetch};
});

/**
 * Loads a user's status, and retries until the server answers. Calls within a few milliseconds, as for the profile
 * pictures of a list, share one request.
 */
export const getStatusesByIdsBatchedDebounced =
    (userId: string): Thunk =>
    (dispatch, _getState, services) => {
        const batch = batchOf(services);
        batch.userIds.add(userId);
        batch.fetch(dispatch);
    };

/** Loads all stored statuses again. */
export const refreshStatuses = (): AsyncAction<UserStatusRecord[]> => async (dispatch, getState) => {
    const userIds = getUserStatuses(getState()).keys().filter(Boolean);
    return userIds.length ? dispatch(getStatusesByIds(userIds)) : {data: []};
};

const pollOf = perServices('status poll', () => ({timer: undefined as ReturnType<typeof setInterval> | undefined}));

/**
 * Polls all stored statuses. With `immediate`, the first request is sent at once, and repeated until it succeeds or the
 * polling ends.
 */
export const startPeriodicStatusUpdates =
    (immediate = false): AsyncAction =>
    async (dispatch, _getState, services) => {
        const poll = pollOf(services);
        clearInterval(poll.timer);
        const timer = setInterval(() => dispatch(refreshStatuses()), General.STATUS_INTERVAL);
        poll.timer = timer;
        if (immediate) {
            dispatch(
                withRetry(
                    refreshStatuses(),
                    untilAnswered(() => poll.timer === timer),
                ),
            );
        }
        return {data: true};
    };

export const stopPeriodicStatusUpdates = (): AsyncAction => async (_dispatch, _getState, services) => {
    const poll = pollOf(services);
    clearInterval(poll.timer);
    poll.timer = undefined;
    return {data: true};
};

export const setStatus =
    (status: UserStatusRecord): AsyncAction<UserStatusRecord> =>
    async dispatch => {
        const {error} = await dispatch(
            runInQueue(
                'status',
                callServer(client => client.updateStatus(status)),
            ),
        );
        if (error) {
            return {error};
        }
        dispatch({type: 'RECEIVED_STATUS', data: status});
        return {data: status};
    };

/** Shows the signed-in user as offline. Call it when the connection is lost, because the other users see the same. */
export const setCurrentUserStatusOffline = (): Thunk => (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    if (getStatusForUserId(getState(), userId) !== General.OFFLINE) {
        dispatch({type: 'RECEIVED_STATUS', data: {user_id: userId, status: General.OFFLINE}});
    }
};
