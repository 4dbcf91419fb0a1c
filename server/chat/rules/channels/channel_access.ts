import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {forbidden, notFound} from '../../errors';
import {can, demand} from '../users/permissions';

export function getChannel({db}: Chat, channelId: string): ChannelRecord {
    const channel = db.channels.get(channelId);
    if (!channel) {
        throw notFound('channel');
    }
    return channel;
}

export function getMember({db}: Chat, channelId: string, userId: string): ChannelMemberRecord {
    const member = db.channelMembers.get(channelId)?.get(userId);
    if (!member) {
        throw notFound('channel_member');
    }
    return member;
}

/** Members read their channel; a public one is open to its whole team. */
export const canRead = (chat: Chat, user: UserRow, {id, type, team_id}: ChannelRecord): boolean =>
    can(chat, user, 'read_channel', {channelId: id}) ||
    (type === General.OPEN_CHANNEL && can(chat, user, 'read_public_channel', {teamId: team_id}));

/** The channel of that id, for someone who may read it. */
export function readableChannel(chat: Chat, user: UserRow, channelId: string): ChannelRecord {
    const channel = getChannel(chat, channelId);
    if (!canRead(chat, user, channel)) {
        throw forbidden();
    }
    return channel;
}

/** The post of that id, for someone who may read its channel; what was deleted is gone. */
export function readablePost(chat: Chat, user: UserRow, postId: string): PostRecord {
    const post = chat.db.posts.get(postId);
    if (!post || post.delete_at) {
        throw notFound('post');
    }
    readableChannel(chat, user, post.channel_id);
    return post;
}

const MANAGING = {
    O: {
        properties: 'manage_public_channel_properties',
        members: 'manage_public_channel_members',
        life: 'delete_public_channel',
    },
    P: {
        properties: 'manage_private_channel_properties',
        members: 'manage_private_channel_members',
        life: 'delete_private_channel',
    },
} as const;

/** Whoever takes part in a conversation may describe it, but nobody changes who does, or ends it. */
export function demandManaging(chat: Chat, user: UserRow, channel: ChannelRecord, what: keyof typeof MANAGING.O): void {
    if (channel.type === 'O' || channel.type === 'P') {
        demand(chat, user, MANAGING[channel.type][what], {channelId: channel.id});
    } else if (what !== 'properties') {
        throw forbidden();
    }
}
