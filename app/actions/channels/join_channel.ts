import {inTurn} from '@/actions/in_turn';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {addChannelToCategory, addChannelToInitialCategory} from '@/actions/sidebar/place_channel';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import {isConversation} from '@/model/channels/channels';
import {roleNamesOf} from '@/model/roles/roles';
import {batchActions} from '@/store/actions';
import type {MyChannel} from '@/store/selectors/channels/channel_lists';
import {myChannelRecords} from './reading_records';

/** Lets joining and leaving a channel wait for each other: a late answer to the one must not undo the other. */
export const comeOrGo = <T>(channel: string, step: AsyncAction<T>): AsyncAction<T> =>
    inTurn(`membership in ${channel}`, step);

/** Goes by the channel's id or else by its name. Nobody joins a conversation: who is in it is in it from its start. */
async function enter(
    client: Client,
    userId: string,
    teamId: string,
    channelId: string,
    channelName: string,
): Promise<MyChannel> {
    if (channelId) {
        const member = await client.addToChannel(userId, channelId);
        return {channel: await client.getChannel(channelId), member};
    }
    const channel = await client.getChannelByName(teamId, channelName, true);
    const member = isConversation(channel)
        ? await client.getChannelMember(channel.id, userId)
        : await client.addToChannel(userId, channel.id);
    return {channel, member};
}

export const joinChannel = (
    userId: string,
    teamId: string,
    channelId: string,
    channelName: string,
    categoryId = '',
): AsyncAction<MyChannel> =>
    comeOrGo(channelId || channelName, async (dispatch, getState) => {
        const result = await dispatch(callServer(client => enter(client, userId, teamId, channelId, channelName)));
        if (result.data) {
            const {channel, member} = result.data;
            analytics.trackAction('action_channels_join', {channel_id: channelId});
            dispatch(batchActions(myChannelRecords(getState(), result.data)));
            dispatch(categoryId ? addChannelToCategory(categoryId, channel.id) : addChannelToInitialCategory(channel));
            dispatch(loadRolesIfNeeded(roleNamesOf([member])));
        }
        return result;
    });
