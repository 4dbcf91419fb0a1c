import type {Load} from '@/actions/loads';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {AppBindingRecord} from '@/model/apps/types';
import {perServices} from '@/services';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';

const requestBindings =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    (dispatch, getState) => {
        const teamId = getAllChannels(getState())[channelId]?.team_id ?? '';
        return dispatch(callServer(client => client.getAppsBindings(userId, channelId, teamId)));
    };

/**
 * Fetches the app bindings of a channel. The store keeps those of the current channel only, and none after a failure.
 */
export const fetchAppBindings =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    async (dispatch, getState) => {
        const result = await dispatch(requestBindings(userId, channelId));
        if (channelId === getCurrentChannelId(getState())) {
            dispatch(result.error ? {type: 'CLEAR_APP_BINDINGS'} : {type: 'RECEIVED_APP_BINDINGS', data: result.data});
        }
        return result;
    };

/** Describes the load of a channel's app bindings. Use it with `useLoad`. */
export const appBindings = (userId: string, channelId: string): Load<AppBindingRecord[]> => ({
    key: `app bindings of channel ${channelId}`,
    run: fetchAppBindings(userId, channelId),
});

const getLatestThread = perServices('latest thread of bindings', latestOnly);

/** Fetches the app bindings for the open thread of another channel. Stores them unless the thread has been closed. */
export const fetchThreadAppBindings =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    async (dispatch, _getState, services) => {
        dispatch({type: 'CLEAR_THREAD_APP_BINDINGS'});
        const isOpen = getLatestThread(services)();
        const result = await dispatch(requestBindings(userId, channelId));
        if (result.data && isOpen()) {
            dispatch({
                type: 'RECEIVED_THREAD_APP_BINDINGS',
                data: {bindings: result.data, channelID: channelId},
            });
        }
        return result;
    };

export const clearThreadAppBindings = (): Thunk => (dispatch, _getState, services) => {
    getLatestThread(services)();
    dispatch({type: 'CLEAR_THREAD_APP_BINDINGS'});
};
