import {type AsyncAction, callServer} from '@/actions/server_call';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getRedirectChannelForTeam} from '@/store/selectors/channels/default_channel';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';

/** Archives a channel. One that can no longer be read gives way to another on the screen. */
export const deleteChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(callServer(client => client.deleteChannel(channelId)));
        if (error) {
            return {error};
        }
        const state = getState();
        const viewArchivedChannels = canViewArchivedChannels(state);
        if (channelId === getCurrentChannelId(state) && !viewArchivedChannels) {
            const next = getRedirectChannelForTeam(state, getCurrentTeamId(state));
            if (next) {
                dispatch({type: 'SELECT_CHANNEL', data: next.id});
            }
        }
        dispatch({type: 'DELETE_CHANNEL_SUCCESS', data: {id: channelId, viewArchivedChannels}});
        return {data: true};
    };

/** The store has the channel back as soon as the server tells everyone of it. */
export const unarchiveChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(callServer(client => client.unarchiveChannel(channelId)));
        if (error) {
            return {error};
        }
        const viewArchivedChannels = canViewArchivedChannels(getState());
        dispatch({type: 'UNARCHIVED_CHANNEL_SUCCESS', data: {id: channelId, viewArchivedChannels}});
        return {data: true};
    };
