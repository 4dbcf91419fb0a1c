/*
 * Gives the requests that change a channel the same request, success and failure actions, by
 * passing them through `changeChannel`. Callers supply just the client call.
 */
import {bindClientFunc} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {ChannelRecord} from '@/model/channels/types';

/* These actions change the channel on the server, and then store the server's answer. */

export const changeChannel = (clientFunc: (client: Client) => Promise<ChannelRecord>) =>
    bindClientFunc<ChannelRecord>({
        clientFunc,
        onRequest: 'UPDATE_CHANNEL_REQUEST',
        onSuccess: ['RECEIVED_CHANNEL', 'UPDATE_CHANNEL_SUCCESS'],
        onFailure: 'UPDATE_CHANNEL_FAILURE',
    });

/**
 * A patch such as `{display_name: 'Orchard'}` is enough, because the store takes the channel from
 * the answer.
 */
export const patchChannel = (channelId: string, patch: Partial<ChannelRecord>) =>
    changeChannel(client => client.patchChannel(channelId, patch));

export const convertChannelToPrivate = (channelId: string) =>
    changeChannel(client => client.convertChannelToPrivate(channelId));
