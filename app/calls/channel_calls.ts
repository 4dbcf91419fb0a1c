import {type AsyncAction, bindClientFunc} from '@/actions/server_call';

export const enableChannelCalls = (channelId: string): AsyncAction<string> =>
    bindClientFunc({
        clientFunc: async client => {
            await client.enableChannelCalls(channelId);
            return channelId;
        },
        onSuccess: 'RECEIVED_CHANNEL_CALL_ENABLED',
    });

export const disableChannelCalls = (channelId: string): AsyncAction<string> =>
    bindClientFunc({
        clientFunc: async client => {
            await client.disableChannelCalls(channelId);
            return channelId;
        },
        onSuccess: 'RECEIVED_CHANNEL_CALL_DISABLED',
    });
