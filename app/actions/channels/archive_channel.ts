import {rescueFailedPosts} from '@/actions/drafts/save_draft';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {replaceChannel} from './switch_channel';

/**
 * Archives a channel. If the user can't view archived channels, moves failed posts into its draft, and opens the
 * default channel if this one is open.
 */
export const deleteChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(callServer(client => client.deleteChannel(channelId)));
        if (error) {
            return {error};
        }
        const viewArchivedChannels = canViewArchivedChannels(getState());
        if (!viewArchivedChannels) {
            dispatch(rescueFailedPosts(channelId));
            await dispatch(replaceChannel(channelId));
        }
        dispatch({type: 'DELETE_CHANNEL_SUCCESS', data: {id: channelId, viewArchivedChannels}});
        return {data: true};
    };

/** Restores an archived channel. The store follows with the event that the server sends to everyone. */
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
