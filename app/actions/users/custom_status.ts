import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {UserCustomStatus, UserRecord} from '@/model/users/types';
import {perServices} from '@/services';
import {getCurrentUser} from '@/store/selectors/current';

/** The status that the server has while changes are being sent. */
const savedOf = perServices('saved custom status', () => ({changeCount: 0, customStatus: ''}));

const withStatus = (user: UserRecord, customStatus: string): UserRecord => ({
    ...user,
    props: {...user.props, customStatus},
});

/**
 * Changes the custom status optimistically, and restores the saved one when the request fails. The request waits for
 * earlier ones, so that a slow one doesn't undo the next.
 */
const changeStatus =
    (customStatus: string, call: (client: Client) => Promise<unknown>): AsyncAction =>
    async (dispatch, getState, services) => {
        const user = getCurrentUser(getState());
        const saved = savedOf(services);
        if (!saved.changeCount) {
            saved.customStatus = user?.props?.customStatus ?? '';
        }
        saved.changeCount += 1;
        if (user) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(user, customStatus)});
        }
        const {error} = await dispatch(runInQueue('custom status', callServer(call)));
        saved.changeCount -= 1;
        if (!error) {
            saved.customStatus = customStatus;
            return {data: true};
        }
        const current = getCurrentUser(getState());
        if (current?.props?.customStatus === customStatus) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(current, saved.customStatus)});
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
