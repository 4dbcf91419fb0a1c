import {type AsyncAction, callServer} from '@/actions/server_call';
import type {AppBindingRecord} from '@/model/apps/types';
import {perServices} from '@/services';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';

const ask =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    (dispatch, getState) => {
        const teamId = getAllChannels(getState())[channelId]?.team_id ?? '';
        return dispatch(callServer(client => client.getAppsBindings(userId, channelId, teamId)));
    };

/** Learns what apps add to a channel. The store keeps this for the current channel alone. */
export const fetchAppBindings =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    async (dispatch, getState) => {
        const result = await dispatch(ask(userId, channelId));
        if (channelId === getCurrentChannelId(getState())) {
            dispatch(result.error ? {type: 'CLEAR_APP_BINDINGS'} : {type: 'RECEIVED_APP_BINDINGS', data: result.data});
        }
        return result;
    };

const threadOf = perServices(latestOnly);

/** Learns what apps add to a thread of another channel than the current one, unless it is closed meanwhile. */
export const fetchThreadAppBindings =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    async (dispatch, _getState, services) => {
        dispatch({type: 'CLEAR_THREAD_APP_BINDINGS'});
        const isOpen = threadOf(services)();
        const result = await dispatch(ask(userId, channelId));
        if (result.data && isOpen()) {
            dispatch({
                type: 'RECEIVED_THREAD_APP_BINDINGS',
                data: {bindings: result.data, channelID: channelId},
            });
        }
        return result;
    };

/** For a thread that is closed. */
export const clearThreadAppBindings = (): Thunk => (dispatch, _getState, services) => {
    threadOf(services)();
    dispatch({type: 'CLEAR_THREAD_APP_BINDINGS'});
};
