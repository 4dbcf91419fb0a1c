import {loadConfig} from '@/actions/server/load_config';
import type {AsyncAction} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import type {ClientConfig} from '@/model/server';

/** Loads the configuration for a signed-in user. Signs the user out if the session has expired. */
export const getClientConfig = (): AsyncAction<ClientConfig> => async dispatch => {
    const result = await dispatch(loadConfig());
    if (result.error) {
        dispatch(forceLogoutIfNecessary(result.error));
    }
    return result;
};
