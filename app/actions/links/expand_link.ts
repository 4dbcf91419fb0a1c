import type {AsyncAction} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import {isNetworkError} from '@/model/server_error';

/**
 * Loads and stores the target of a shortened link. A link that the server can't resolve is stored as its own target.
 */
export const getRedirectLocation =
    (url: string): AsyncAction<{location: string} | undefined> =>
    async (dispatch, _getState, {client}) => {
        try {
            const data = await client.getRedirectLocation(url);
            if (data) {
                dispatch({type: 'REDIRECT_LOCATION_SUCCESS', data: {url, location: data.location || url}});
            }
            return {data};
        } catch (error) {
            dispatch(forceLogoutIfNecessary(error));
            if (!isNetworkError(error)) {
                dispatch({type: 'REDIRECT_LOCATION_FAILURE', data: {url}, error});
            }
            return {error};
        }
    };
