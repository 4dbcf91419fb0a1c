import {type AsyncAction, quietCall} from '@/actions/frame';
import type {ClientConfig} from '@/model/server';
import type {ActionOf} from '@/store/actions';
import {getConfig} from '@/store/selectors/config';
import {sameContent} from '@/utils/records';

/** A configuration that did not change leaves the store alone, with all that is derived from it. */
export const loadConfig = (): AsyncAction<ClientConfig> => async (dispatch, getState) => {
    const result = await dispatch(quietCall(client => client.getClientConfigOld()));
    if (result.data && !sameContent(result.data, getConfig(getState()))) {
        dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: result.data});
    }
    return result;
};

export const setServerVersion = (data: string): ActionOf<'RECEIVED_SERVER_VERSION'> => ({
    type: 'RECEIVED_SERVER_VERSION',
    data,
});
