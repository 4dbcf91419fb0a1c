import type {ChannelMemberRecord, ChannelNotifyProps, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {Chat} from '../../chat';
import {inner, type UserRow} from '../../db';
import {removeFromCall} from '../calls';
import {getMember} from './channel_access';
import {added, isGuest, joined, left, postNotice, removed} from './notices';

const NOTIFY_PROPS: ChannelNotifyProps = {
    desktop: 'default',
    email: 'default',
    push: 'default',
    mark_unread: 'all',
    ignore_channel_mentions: 'default',
};

/** Makes the user a member without a word to anyone; nothing in the channel was read yet. */
export function addMember(chat: Chat, user: UserRow, channel: ChannelRecord, isAdmin = false): ChannelMemberRecord {
    const role = isGuest(user) ? General.CHANNEL_GUEST_ROLE : General.CHANNEL_USER_ROLE;
    const member: ChannelMemberRecord = {
        channel_id: channel.id,
        user_id: user.id,
        roles: isAdmin ? `${role} ${General.CHANNEL_ADMIN_ROLE}` : role,
        scheme_user: !isGuest(user),
        scheme_admin: isAdmin,
        last_viewed_at: 0,
        msg_count: 0,
        msg_count_root: 0,
        mention_count: 0,
        mention_count_root: 0,
        notify_props: {...NOTIFY_PROPS},
        last_update_at: chat.now(),
    };
    inner(chat.db.channelMembers, channel.id).set(user.id, member);
    return member;
}

export interface Joining {
    /** Who brought the user in; without it the user came. */
    by?: UserRow;
    /** The thread in which the user was mentioned, and which tells of the arrival. */
    rootId?: string;
}

export function joinChannel(
    chat: Chat,
    user: UserRow,
    channel: ChannelRecord,
    {by, rootId}: Joining = {},
): ChannelMemberRecord {
    const earlier = chat.db.channelMembers.get(channel.id)?.get(user.id);
    if (earlier) {
        return earlier;
    }
    const member = addMember(chat, user, channel);
    postNotice(chat, by ?? user, channel, by ? added(user, by) : joined(user, channel), rootId);
    chat.hub.publish('user_added', {user_id: user.id, team_id: channel.team_id}, {channel_id: channel.id});
    return member;
}

/** The user leaves, or is removed by someone else. */
export function leaveChannel(chat: Chat, user: UserRow, channel: ChannelRecord, by: UserRow = user): void {
    getMember(chat, channel.id, user.id);
    removeFromCall(chat, channel.id, user.id);
    chat.db.channelMembers.get(channel.id)?.delete(user.id);
    if (!channel.delete_at) {
        postNotice(chat, by, channel, by === user ? left(user, channel) : removed(user));
    }
    chat.hub.publish('user_removed', {user_id: user.id}, {channel_id: channel.id});
    chat.hub.publish('user_removed', {channel_id: channel.id}, {user_id: user.id});
}

export function setNotifyProps(chat: Chat, member: ChannelMemberRecord, props: ChannelNotifyProps): void {
    member.notify_props = {...member.notify_props, ...props};
    member.last_update_at = chat.now();
    chat.hub.publish('channel_member_updated', {channelMember: JSON.stringify(member)}, {user_id: member.user_id});
}
