import type {ClientCore} from './core';
import {path} from './path';
import {noData} from './response_shapes';
import {list, record} from './shape';

/** The state of a channel in the server's calls plugin. */
export interface CallsChannelState {
    channel_id: string;
    enabled: boolean;
    /** Missing while there is no call. */
    call?: {
        users: string[];
        /** The state of each user in `users`, in the same order. */
        states: Array<{unmuted: boolean}>;
        start_at: number;
        /** The user who is sharing a screen, or empty. */
        screen_sharing_id: string;
        thread_id: string;
    };
}

export interface CallsConfig {
    ICEServers: RTCIceServer[] | null;
}

/**
 * Operations that load the state of calls in each of the user's channels, and allow or forbid calls in a channel. Users
 * join over the websocket.
 */
export function CallsMixin(api: ClientCore) {
    const getCallsRoute = () => `${api.url}/plugins/com.halvane.calls`;
    const enable = (channelId: string, enabled: boolean) =>
        api.send(noData, 'post', getCallsRoute() + path`/${channelId}`, {enabled});
    return {
        getCallsRoute,
        getCalls: () => api.send(list(record<CallsChannelState>()), 'get', `${getCallsRoute()}/channels`),
        getCallsConfig: () => api.send(record<CallsConfig>(), 'get', `${getCallsRoute()}/config`),
        enableChannelCalls: (channelId: string) => enable(channelId, true),
        disableChannelCalls: (channelId: string) => enable(channelId, false),
    };
}
