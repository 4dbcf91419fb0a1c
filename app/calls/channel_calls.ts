/*
 * Builds the actions that allow or forbid calls in a channel: each asks the server first and
 * reports the channel's id on success.
 */
import {type AsyncAction, bindClientFunc} from '@/actions/server_call';

type Operation = 'enableChannelCalls' | 'disableChannelCalls';
type Result = 'RECEIVED_CHANNEL_CALL_ENABLED' | 'RECEIVED_CHANNEL_CALL_DISABLED';

const switchChannelCalls =
    (operation: Operation, onSuccess: Result) =>
    (channelId: string): AsyncAction<string> =>
        bindClientFunc({
            // Returns the id in place of the server's reply, the same data that the matching
            // websocket events store.
            clientFunc: async client => {
                await client[operation](channelId);
                return channelId;
            },
            onSuccess,
        });

/** Allows calls in a channel. Does not start one. */
export const enableChannelCalls = switchChannelCalls('enableChannelCalls', 'RECEIVED_CHANNEL_CALL_ENABLED');
export const disableChannelCalls = switchChannelCalls('disableChannelCalls', 'RECEIVED_CHANNEL_CALL_DISABLED');
