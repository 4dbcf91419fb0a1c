import type {ClientConfig} from '@/model/server';
import type {ActionOf} from '@/store/actions';
import {getStateForReset} from '@/store/cleanup';
import {initialState} from '@/store/initial_state';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';
import {sameContent} from '@/utils/records';

/** A configuration that did not change leaves the store alone, with all that is derived from it. */
export const loadConfig =
    (): Thunk<Promise<{config: ClientConfig; error?: undefined} | {config?: undefined; error: unknown}>> =>
    async (dispatch, getState, {client}) => {
        try {
            const config = await client.getClientConfigOld();
            if (!sameContent(config, getConfig(getState()))) {
                dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: config});
            }
            return {config};
        } catch (error) {
            return {error};
        }
    };

/** Keeps no more than who is signed in, and lets the app begin anew in place. */
export const purgeOfflineStore =
    (): Thunk<{data: true}> =>
    (dispatch, getState, {events}) => {
        dispatch({type: 'offline_store_purge', data: getStateForReset(initialState, getState())});
        events.emit('RESTART_APP');
        return {data: true};
    };

export const startDataCleanup = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    dispatch({type: 'DATA_CLEANUP', payload: getState()});
};

export const setDeepLinkURL = (url: string): ActionOf<'SET_DEEP_LINK_URL'> => ({type: 'SET_DEEP_LINK_URL', url});
