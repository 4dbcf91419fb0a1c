import {type AsyncAction, bindClientFunc, insist, serverCall} from '@/actions/frame';
import {inTurn} from '@/actions/in_turn';
import {untilAnswered} from '@/actions/until_answered';
import {General} from '@/model/general';
import type {UserStatusRecord} from '@/model/users/types';
import {perServices} from '@/services';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUserStatuses} from '@/store/selectors/users/users';
import type {AppDispatch, Thunk} from '@/store/store';
import {debounce} from '@/utils/debounce';

const BATCH_WAIT = 20;

/** Leaves those alone whose status has changed while the answer was on its way. */
export const getStatusesByIds =
    (userIds: string[]): AsyncAction<UserStatusRecord[]> =>
    async (dispatch, getState) => {
        const asked = getUserStatuses(getState());
        const result = await dispatch(serverCall(client => client.getStatusesByIds(userIds)));
        if (result.data) {
            const known = getUserStatuses(getState());
            const data = result.data.filter(({user_id: id}) => known.get(id) === asked.get(id));
            dispatch({type: 'RECEIVED_STATUSES', data});
        }
        return result;
    };

export const getStatus = (userId: string) =>
    bindClientFunc<UserStatusRecord>({
        clientFunc: client => client.getStatus(userId),
        onSuccess: 'RECEIVED_STATUS',
    });

/** Nobody asks a second time for a status that is not known yet. */
const getFirstStatuses =
    (userIds: string[]): AsyncAction<UserStatusRecord[]> =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const isWanted = () => getCurrentUserId(getState()) === userId;
        return dispatch(insist(getStatusesByIds(userIds), untilAnswered(isWanted)));
    };

const batchOf = perServices(() => {
    const userIds = new Set<string>();
    const fetch = debounce(
        (dispatch: AppDispatch) => dispatch(getFirstStatuses([...userIds])),
        BATCH_WAIT,
        false,
        () => userIds.clear(),
    );
    return {userIds, fetch};
});

/** For the pictures of a list, which ask one by one: the server is asked once for all of them. */
export const getStatusesByIdsBatchedDebounced =
    (userId: string): Thunk =>
    (dispatch, _getState, services) => {
        const batch = batchOf(services);
        batch.userIds.add(userId);
        batch.fetch(dispatch);
    };

const pollOf = perServices(() => ({timer: undefined as ReturnType<typeof setInterval> | undefined}));

/** Keeps every status that the store knows up to date. */
export const startPeriodicStatusUpdates =
    (immediate = false): AsyncAction =>
    async (dispatch, getState, services) => {
        const update = () => {
            const userIds = getUserStatuses(getState()).keys().filter(Boolean);
            if (userIds.length) {
                dispatch(getStatusesByIds(userIds));
            }
        };
        const poll = pollOf(services);
        clearInterval(poll.timer);
        poll.timer = setInterval(update, General.STATUS_INTERVAL);
        if (immediate) {
            update();
        }
        return {data: true};
    };

export const stopPeriodicStatusUpdates = (): AsyncAction => async (_dispatch, _getState, services) => {
    clearInterval(pollOf(services).timer);
    return {data: true};
};

export const setStatus =
    (status: UserStatusRecord): AsyncAction<UserStatusRecord> =>
    async dispatch => {
        const {error} = await dispatch(
            inTurn(
                'status',
                serverCall(client => client.updateStatus(status)),
            ),
        );
        if (error) {
            return {error};
        }
        dispatch({type: 'RECEIVED_STATUS', data: status});
        return {data: status};
    };

/** For a lost connection: the others see the user offline too. */
export const setCurrentUserStatusOffline = (): Thunk => (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    if (getStatusForUserId(getState(), userId) !== General.OFFLINE) {
        dispatch({type: 'RECEIVED_STATUS', data: {user_id: userId, status: General.OFFLINE}});
    }
};
