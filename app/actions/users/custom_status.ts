import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {UserCustomStatus, UserRecord} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';

function withStatus(user: UserRecord, customStatus?: string): UserRecord {
    const {customStatus: _previous, ...others} = user.props ?? {};
    return {...user, props: customStatus === undefined ? others : {...others, customStatus}};
}

/** Runs a change of the status after earlier ones, so that a slow one doesn't undo the next. */
const queueStatusRequest = <T>(call: (client: Client) => Promise<T>): AsyncAction<T> =>
    runInQueue('custom status', callServer(call));

/** Sets the custom status optimistically, and restores the previous one when the request fails. */
export const setCustomStatus =
    (status: UserCustomStatus): AsyncAction =>
    async (dispatch, getState) => {
        const user = getCurrentUser(getState());
        const customStatus = JSON.stringify(status);
        if (user) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(user, customStatus)});
        }
        const {expires_at, ...withoutExpiry} = status;
        const {error} = await dispatch(
            queueStatusRequest(client => client.updateCustomStatus(expires_at ? status : withoutExpiry)),
        );
        if (!error) {
            return {data: true};
        }
        const current = getCurrentUser(getState());
        if (current?.props?.customStatus === customStatus) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(current, user?.props?.customStatus)});
        }
        return {error};
    };

/** Removes the custom status on the server. The event that follows updates the store. */
export const unsetCustomStatus = (): AsyncAction => async dispatch => {
    const {error} = await dispatch(queueStatusRequest(client => client.unsetCustomStatus()));
    return error ? {error} : {data: true};
};

/** Removes a status from the recently used ones on the server. The event that follows updates the store. */
export const removeRecentCustomStatus =
    (status: UserCustomStatus): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(callServer(client => client.removeRecentCustomStatus(status)));
        return error ? {error} : {data: true};
    };
