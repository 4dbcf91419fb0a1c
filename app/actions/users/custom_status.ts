import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {UserCustomStatus, UserRecord} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';

const withStatus = (user: UserRecord, customStatus = ''): UserRecord => ({
    ...user,
    props: {...user.props, customStatus},
});

/**
 * Changes the custom status optimistically, and restores the previous one when the request fails. The request waits for
 * earlier ones, so that a slow one doesn't undo the next.
 */
const changeStatus =
    (customStatus: string, call: (client: Client) => Promise<unknown>): AsyncAction =>
    async (dispatch, getState) => {
        const user = getCurrentUser(getState());
        if (user) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(user, customStatus)});
        }
        const {error} = await dispatch(runInQueue('custom status', callServer(call)));
        if (!error) {
            return {data: true};
        }
        const current = getCurrentUser(getState());
        if (current?.props?.customStatus === customStatus) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(current, user?.props?.customStatus)});
        }
        return {error};
    };

export function setCustomStatus(status: UserCustomStatus): AsyncAction {
    const {expires_at, ...withoutExpiry} = status;
    return changeStatus(JSON.stringify(status), client =>
        client.updateCustomStatus(expires_at ? status : withoutExpiry),
    );
}

export const unsetCustomStatus = (): AsyncAction => changeStatus('', client => client.unsetCustomStatus());

/** Removes a status from the recently used ones on the server. The event that follows updates the store. */
export const removeRecentCustomStatus =
    (status: UserCustomStatus): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(callServer(client => client.removeRecentCustomStatus(status)));
        return error ? {error} : {data: true};
    };
