import {type AsyncAction, serverCall} from '@/actions/frame';
import type {AppBindingRecord} from '@/model/apps/types';
import {getAllChannels} from '@/store/selectors/channels';
import {getCurrentChannelId} from '@/store/selectors/current';

const ask =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    (dispatch, getState) => {
        const teamId = getAllChannels(getState())[channelId]?.team_id ?? '';
        return dispatch(serverCall(client => client.getAppsBindings(userId, channelId, teamId)));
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

/** Learns what apps add to a thread of another channel than the current one. */
export const fetchThreadAppBindings =
    (userId: string, channelId: string): AsyncAction<AppBindingRecord[]> =>
    async dispatch => {
        dispatch({type: 'CLEAR_THREAD_APP_BINDINGS'});
        const result = await dispatch(ask(userId, channelId));
        if (result.data) {
            dispatch({
                type: 'RECEIVED_THREAD_APP_BINDINGS',
                data: {bindings: result.data, channelID: channelId},
            });
        }
        return result;
    };
