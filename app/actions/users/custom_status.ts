/*
 * Sets and clears the user's own custom status, which the store keeps as a JSON string in the
 * user's props. Both go through `changeStatus`, which stores the new string before the server has
 * answered. Removing a recent status changes nothing in the store itself.
 */
import {updateOptimistically} from '@/actions/optimistic_update';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {UserCustomStatus, UserRecord} from '@/model/users/types';
import type {ActionOf} from '@/store/actions';
import {getCurrentUser} from '@/store/selectors/current';

const withStatus = (user: UserRecord, customStatus = ''): ActionOf<'RECEIVED_ME'> => ({
    type: 'RECEIVED_ME',
    data: {...user, props: {...user.props, customStatus}},
});

/** Optimistic update: changes the custom status at once, and restores the former one if the request fails. */
const changeStatus =
    (customStatus: string, call: (client: Client) => Promise<unknown>): AsyncAction =>
    async (dispatch, getState) => {
        // Read before the change, since the undo step needs the former status.
        const user = getCurrentUser(getState());
        if (!user) {
            return {error: new Error('Nobody is signed in.')};
        }
        return dispatch(
            updateOptimistically(
                withStatus(user, customStatus),
                callServer(client => call(client).then(() => true as const)),
                () => (undo, getState) => {
                    // The user is read again, so that other fields that changed during the request
                    // are kept.
                    const current = getCurrentUser(getState());
                    // Restores the status only if it is still the one set here. If "A" became "B"
                    // and then "C", a failure of "B" leaves "C".
                    if (current?.props?.customStatus === customStatus) {
                        undo(withStatus(current, user.props?.customStatus));
                    }
                },
                'custom status',
            ),
        );
    };

export function setCustomStatus(status: UserCustomStatus): AsyncAction {
    // An empty `expires_at` is left out of the request, but stays in the stored string.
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
