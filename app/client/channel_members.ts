import type {ChannelMemberRecord, ChannelNotifyProps} from '@/model/channels/types';
import * as a from './answers';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';

export type ChannelNotifyPropsPatch = ChannelNotifyProps & Pick<ChannelMemberRecord, 'channel_id' | 'user_id'>;

export const channelMembers = (api: ClientCore) => ({
    getMyChannelMember: (channelId: string) => api.get(a.channelMember, path`/channels/${channelId}/members/me`),
    getMyChannelMembers: (teamId: string) =>
        api.get(a.list(a.channelMember), path`/users/me/teams/${teamId}/channels/members`),
    getChannelMember: (channelId: string, userId: string) =>
        api.get(a.channelMember, path`/channels/${channelId}/members/${userId}`),
    getChannelMembers: (channelId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(a.list(a.channelMember), path`/channels/${channelId}/members`, {page, per_page}),
    getChannelMembersByIds: (channelId: string, userIds: string[]) =>
        api.post(a.list(a.channelMember), path`/channels/${channelId}/members/ids`, userIds),
    addToChannel: (user_id: string, channel_id: string, post_root_id = '') =>
        api
            .track('api_channels_add_member', {channel_id})
            .post(a.channelMember, path`/channels/${channel_id}/members`, {user_id, channel_id, post_root_id}),
    removeFromChannel: (userId: string, channel_id: string) =>
        api
            .track('api_channels_remove_member', {channel_id})
            .delete(a.done, path`/channels/${channel_id}/members/${userId}`),
    updateChannelNotifyProps: (props: ChannelNotifyPropsPatch) =>
        api
            .track('api_users_update_channel_notifications', {channel_id: props.channel_id})
            .put(a.done, path`/channels/${props.channel_id}/members/${props.user_id}/notify_props`, props),
    viewMyChannel: (channel_id: string, prev_channel_id: string) =>
        api.post(a.done, path`/channels/members/me/view`, {
            channel_id,
            prev_channel_id,
            collapsed_threads_supported: true,
        }),
});
