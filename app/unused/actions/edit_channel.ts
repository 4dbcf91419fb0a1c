/*
 * Changes a channel by two routes. The whole record and the privacy go to the server, as client
 * calls handed to `changeChannel`. The header and the purpose are dispatched straight to the
 * store, so these two have no request that could fail and resolve to `{data: true}`.
 */
import {changeChannel} from '@/actions/channels/edit_channel';
import type {AsyncAction} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';

export const updateChannel = (channel: ChannelRecord) => changeChannel(client => client.updateChannel(channel));

export const updateChannelPrivacy = (channelId: string, privacy: ChannelType) =>
    changeChannel(client => client.updateChannelPrivacy(channelId, privacy));

/** Changes the header in the store only. */
export const updateChannelHeader =
    (channelId: string, header: string): AsyncAction =>
    async dispatch => {
        // The event carries the channel's id, but not the new text.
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
