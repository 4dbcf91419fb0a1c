/*
 * Turns each membership operation into one request with the shape of its answer. Changes to
 * memberships and notification settings first call `track`, whose result then sends the request,
 * so the event and the request stay in one chain. The parameter order differs between operations,
 * and as all ids are strings, the compiler doesn't notice swapped ones.
 */
import type {ChannelMemberRecord, ChannelNotifyProps} from '@/model/channels/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {channelMemberShape, noData} from './response_shapes';
import {list} from './shape';

/**
 * The two ids build the path in `updateChannelNotifyProps`, and are sent in the body together with
 * the settings.
 */
type ChannelNotifyPropsPatch = ChannelNotifyProps & Pick<ChannelMemberRecord, 'channel_id' | 'user_id'>;

/** Operations for memberships in channels, with their notification settings. `viewMyChannel` marks channels as read. */
export const ChannelMembersMixin = (api: ClientCore) => ({
    getMyChannelMember: (channelId: string) => api.get(channelMemberShape, path`/channels/${channelId}/members/me`),
    getMyChannelMembers: (teamId: string) =>
        api.get(list(channelMemberShape), path`/users/me/teams/${teamId}/channels/members`),
    getChannelMember: (channelId: string, userId: string) =>
        api.get(channelMemberShape, path`/channels/${channelId}/members/${userId}`),
    getChannelMembers: (channelId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(channelMemberShape), path`/channels/${channelId}/members`, {page, per_page}),
    // Uses POST although it only reads, because the list of ids travels in the body.
    getChannelMembersByIds: (channelId: string, userIds: string[]) =>
        api.post(list(channelMemberShape), path`/channels/${channelId}/members/ids`, userIds),
    // Takes the user first, as `removeFromChannel` does, while `getChannelMember` takes the
    // channel first. The parameter names are also the keys of the body, so renaming one changes
    // the request.
    addToChannel: (user_id: string, channel_id: string, post_root_id = '') =>
        api
            .track('api_channels_add_member', {channel_id})
            .post(channelMemberShape, path`/channels/${channel_id}/members`, {user_id, channel_id, post_root_id}),
    removeFromChannel: (userId: string, channel_id: string) =>
        api
            .track('api_channels_remove_member', {channel_id})
            .delete(noData, path`/channels/${channel_id}/members/${userId}`),
    updateChannelNotifyProps: (props: ChannelNotifyPropsPatch) =>
        api
            .track('api_users_update_channel_notifications', {channel_id: props.channel_id})
            .put(noData, path`/channels/${props.channel_id}/members/${props.user_id}/notify_props`, props),
    // The path contains no channel; both the viewed and the previous one are named in the body.
    viewMyChannel: (channel_id: string, prev_channel_id: string) =>
        api.post(noData, path`/channels/members/me/view`, {
            channel_id,
            prev_channel_id,
            collapsed_threads_supported: true,
        }),
});
