import {bindClientFunc} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';

/* These actions change the channel on the server, and then store the server's answer. */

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
