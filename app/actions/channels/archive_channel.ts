import {rescueFailedPosts} from '@/actions/drafts/save_draft';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {perServices} from '@/services';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {replaceChannel} from './switch_channel';

/** The ids of the channels that this device is archiving. The server's event does not tell who did it. */
export const channelsBeingArchivedOf = perServices('channels being archived', () => new Set<string>());

/**
 * Archives a channel. If the user can't view archived channels, moves failed posts into its draft, and opens the
 * default channel if this one is open.
 */
export const deleteChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState, services) => {
        const beingArchived = channelsBeingArchivedOf(services).add(channelId);
        const {error} = await dispatch(callServer(client => client.deleteChannel(channelId)));
        if (!error) {
            const viewArchivedChannels = canViewArchivedChannels(getState());
            if (!viewArchivedChannels) {
                dispatch(rescueFailedPosts(channelId));
                await dispatch(replaceChannel(channelId));
            }
            dispatch({type: 'DELETE_CHANNEL_SUCCESS', data: {id: channelId, viewArchivedChannels}});
        }
        beingArchived.delete(channelId);
        return error ? {error} : {data: true};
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
