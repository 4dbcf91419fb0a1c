import {type AsyncAction, bindClientFunc} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';

/* Most of these actions change the channel on the server, and then store the server's answer. */

const storeChange = (clientFunc: (client: Client) => Promise<ChannelRecord>) =>
    bindClientFunc<ChannelRecord>({
        clientFunc,
        onRequest: 'UPDATE_CHANNEL_REQUEST',
        onSuccess: ['RECEIVED_CHANNEL', 'UPDATE_CHANNEL_SUCCESS'],
        onFailure: 'UPDATE_CHANNEL_FAILURE',
    });

export const updateChannel = (channel: ChannelRecord) => storeChange(client => client.updateChannel(channel));

export const patchChannel = (channelId: string, patch: Partial<ChannelRecord>) =>
    storeChange(client => client.patchChannel(channelId, patch));

export const convertChannelToPrivate = (channelId: string) =>
    storeChange(client => client.convertChannelToPrivate(channelId));

export const updateChannelPrivacy = (channelId: string, privacy: ChannelType) =>
    storeChange(client => client.updateChannelPrivacy(channelId, privacy));

/** Changes the header in the store only. */
export const updateChannelHeader =
    (channelId: string, header: string): AsyncAction =>
    async dispatch => {
        analytics.trackAction('action_channels_update_header', {channel_id: channelId});
        dispatch({type: 'UPDATE_CHANNEL_HEADER', data: {channelId, header}});
        return {data: true};
    };

/** Changes the purpose in the store only. */
export const updateChannelPurpose =
    (channelId: string, purpose: string): AsyncAction =>
    async dispatch => {
        analytics.trackAction('action_channels_update_purpose', {channel_id: channelId});
        dispatch({type: 'UPDATE_CHANNEL_PURPOSE', data: {channelId, purpose}});
        return {data: true};
    };
