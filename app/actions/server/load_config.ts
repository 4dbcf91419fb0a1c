import {type AsyncAction, callServer} from '@/actions/server_call';
import type {ClientConfig} from '@/model/server';
import type {ActionOf} from '@/store/actions';
import {getConfig} from '@/store/selectors/config';
import {sameContent} from '@/utils/records';

/*
 * This folder handles the server as such, independent of its content: configuration, connectivity, errors, and the
 * registration of this device.
 */

/** Loads the server's configuration. Stores it only if it has changed, so that selectors keep their results. */
export const loadConfig = (): AsyncAction<ClientConfig> => async (dispatch, getState) => {
    const result = await dispatch(callServer(client => client.getClientConfigOld(), {report: false}));
    if (result.data && !sameContent(result.data, getConfig(getState()))) {
        dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: result.data});
    }
    return result;
};

export const setServerVersion = (data: string): ActionOf<'RECEIVED_SERVER_VERSION'> => ({
    type: 'RECEIVED_SERVER_VERSION',
    data,
});
