import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {forbidden, notFound} from '../../errors';
import {assertPermission, hasPermission} from '../permissions';

/** Returns a channel without checking who may read it. Throws if there is none. */
export function getChannel({db}: Chat, channelId: string): ChannelRecord {
    const channel = db.channels.get(channelId);
    if (!channel) {
        throw notFound('channel');
    }
    return channel;
}

/** Returns a user's membership in a channel. Throws if the user is no member. */
export function getMember({db}: Chat, channelId: string, userId: string): ChannelMemberRecord {
    const member = db.channelMembers.get(channelId)?.get(userId);
    if (!member) {
        throw notFound('channel_member');
    }
    return member;
}

/**
 * Whether the user may read the channel: as a member, as a system administrator or, if the channel is public, as a
 * member of the team who is no guest.
 */
export const canRead = (chat: Chat, user: UserRow, {id, type, team_id}: ChannelRecord): boolean =>
    hasPermission(chat, user, 'read_channel', {channelId: id}) ||
    (type === General.OPEN_CHANNEL && hasPermission(chat, user, 'read_public_channel', {teamId: team_id}));

/** Returns a channel. Throws unless the user may read it. */
export function getReadableChannel(chat: Chat, user: UserRow, channelId: string): ChannelRecord {
    const channel = getChannel(chat, channelId);
    if (!canRead(chat, user, channel)) {
        throw forbidden();
    }
    return channel;
}

/** Returns a post. Throws if it was deleted, or unless the user may read its channel. */
export function getReadablePost(chat: Chat, user: UserRow, postId: string): PostRecord {
    const post = chat.db.posts.get(postId);
    if (!post || post.delete_at) {
        throw notFound('post');
    }
    getReadableChannel(chat, user, post.channel_id);
    return post;
}

const MANAGE_PERMISSIONS = {
    O: {
        properties: 'manage_public_channel_properties',
        members: 'manage_public_channel_members',
        deletion: 'delete_public_channel',
    },
    P: {
        properties: 'manage_private_channel_properties',
        members: 'manage_private_channel_members',
        deletion: 'delete_private_channel',
    },
} as const;

/**
 * Throws unless the user may change the channel's texts or members, or archive it. In direct and group channels,
 * everybody may change the texts and nothing else, so check before that the user may read the channel.
 */
export function assertCanManage(
    chat: Chat,
    user: UserRow,
    channel: ChannelRecord,
    aspect: keyof typeof MANAGE_PERMISSIONS.O,
): void {
    if (channel.type === 'O' || channel.type === 'P') {
        assertPermission(chat, user, MANAGE_PERMISSIONS[channel.type][aspect], {channelId: channel.id});
    } else if (aspect !== 'properties') {
        throw forbidden();
    }
}
