import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, IF_LOST, withRetry} from '@/actions/server_call';
import {addChannelToCategory, addChannelToInitialCategory} from '@/actions/sidebar/place_channel';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import {isConversation} from '@/model/channels/channels';
import {getRoleNames} from '@/model/roles/roles';
import {isPermanentError} from '@/model/server_error';
import {batchActions} from '@/store/actions';
import type {ChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getChannel, receivedChannelWithMember} from './load_channel';

/**
 * Runs a request to join or leave a channel after earlier ones, so that a late answer doesn't undo the next choice.
 * `channel` is the id or the name; requests by id don't wait for those by name.
 */
export const queueMembershipChange = <T>(channel: string, change: AsyncAction<T>): AsyncAction<T> =>
    runInQueue(`membership in ${channel}`, change);

/** The channel is given by its id, or else by its name and team. */
interface ChannelToJoin {
    channelId?: string;
    channelName?: string;
    teamId?: string;
    /** The sidebar category to add the channel to. */
    categoryId?: string;
}

async function requestMembership(
    client: Client,
    userId: string,
    {channelId, channelName = '', teamId = ''}: ChannelToJoin,
): Promise<ChannelWithMember> {
    if (channelId) {
        const member = await client.addToChannel(userId, channelId);
        return {channel: await client.getChannel(channelId), member};
    }
    const channel = await client.getChannelByName(teamId, channelName, true);
    // The members of a direct or group channel never change.
    const member = isConversation(channel)
        ? await client.getChannelMember(channel.id, userId)
        : await client.addToChannel(userId, channel.id);
    return {channel, member};
}

/**
 * Makes the signed-in user a member of a channel, and adds it to the sidebar. Does not open it. For a direct or group
 * channel that is given by name, loads the membership instead of changing it.
 */
export const joinChannel = (userId: string, wanted: ChannelToJoin): AsyncAction<ChannelWithMember> =>
    queueMembershipChange(wanted.channelId || wanted.channelName || '', async dispatch => {
        const request = callServer(client => requestMembership(client, userId, wanted));
        const result = await dispatch(withRetry(request, IF_LOST));
        if (result.data) {
            const {channel, member} = result.data;
            const {categoryId} = wanted;
            analytics.trackAction('action_channels_join', {channel_id: wanted.channelId});
            dispatch(batchActions(receivedChannelWithMember(result.data)));
            dispatch(categoryId ? addChannelToCategory(categoryId, channel.id) : addChannelToInitialCategory(channel));
            dispatch(loadRolesIfNeeded(getRoleNames([member])));
        } else if (wanted.channelId && isPermanentError(result.error)) {
            // The channel may have been archived while the app received no events.
            dispatch(getChannel(wanted.channelId));
        }
        return result;
    });
