import {type AsyncAction, serverCall} from '@/actions/frame';
import type {UserCustomStatus, UserRecord} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';

function withStatus(user: UserRecord, customStatus?: string): UserRecord {
    const {customStatus: _previous, ...others} = user.props ?? {};
    return {...user, props: customStatus === undefined ? others : {...others, customStatus}};
}

/** Shows the status at once, and the previous one again when the server refuses. */
export const setCustomStatus =
    (status: UserCustomStatus): AsyncAction =>
    async (dispatch, getState) => {
        const user = getCurrentUser(getState());
        const told = JSON.stringify(status);
        if (user) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(user, told)});
        }
        const {expires_at, ...lasting} = status;
        const {error} = await dispatch(
            serverCall(client => client.updateCustomStatus(expires_at ? status : (lasting as UserCustomStatus))),
        );
        if (!error) {
            return {data: true};
        }
        const current = getCurrentUser(getState());
        if (current?.props?.customStatus === told) {
            dispatch({type: 'RECEIVED_ME', data: withStatus(current, user?.props?.customStatus)});
        }
        return {error};
    };

/** The status goes when the server tells everybody so. */
export const unsetCustomStatus = (): AsyncAction => async dispatch => {
    const {error} = await dispatch(serverCall(client => client.unsetCustomStatus()));
    return error ? {error} : {data: true};
};

export const removeRecentCustomStatus =
    (status: UserCustomStatus): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(serverCall(client => client.removeRecentCustomStatus(status)));
        return error ? {error} : {data: true};
    };
