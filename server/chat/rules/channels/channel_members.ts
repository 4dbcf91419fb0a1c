import type {ChannelMemberRecord, ChannelNotifyProps, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {Chat} from '../../chat';
import {getInnerMap, type UserRow} from '../../db';
import {removeFromCall} from '../calls';
import {isGuest} from '../permissions';
import {forgetLeftChannel} from './categories';
import {getMember} from './channel_access';
import {addedMessage, joinedMessage, leftMessage, postSystemMessage, removedMessage} from './system_messages';

const DEFAULT_NOTIFY_PROPS: ChannelNotifyProps = {
    desktop: 'default',
    email: 'default',
    push: 'default',
    mark_unread: 'all',
    ignore_channel_mentions: 'default',
};

/** Adds a user to the channel without a system message or event. All posts count as unread. */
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
        notify_props: {...DEFAULT_NOTIFY_PROPS},
        last_update_at: chat.now(),
    };
    getInnerMap(chat.db.channelMembers, channel.id).set(user.id, member);
    return member;
}

export interface JoinOptions {
    /** The user who adds the new member. Undefined if the new member joins. */
    by?: UserRow;
    /** The thread that gets the system message, because the user was mentioned there. */
    rootId?: string;
}

/** Adds a user to the channel, with a system message and an event. Does nothing for members. */
export function joinChannel(
    chat: Chat,
    user: UserRow,
    channel: ChannelRecord,
    {by, rootId}: JoinOptions = {},
): ChannelMemberRecord {
    const earlier = chat.db.channelMembers.get(channel.id)?.get(user.id);
    if (earlier) {
        return earlier;
    }
    const member = addMember(chat, user, channel);
    postSystemMessage(chat, by ?? user, channel, by ? addedMessage(user, by) : joinedMessage(user, channel), rootId);
    chat.hub.publish('user_added', {user_id: user.id, team_id: channel.team_id}, {channel_id: channel.id});
    return member;
}

/**
 * Removes a user from the channel and its call, with events and, unless the channel is archived, a system message.
 * Throws if the user is no member. `by` is the one who removes the user. By default, the user leaves.
 */
export function leaveChannel(chat: Chat, user: UserRow, channel: ChannelRecord, by: UserRow = user): void {
    getMember(chat, channel.id, user.id);
    removeFromCall(chat, channel.id, user.id);
    chat.db.channelMembers.get(channel.id)?.delete(user.id);
    forgetLeftChannel(chat, user.id, channel.id);
    if (!channel.delete_at) {
        postSystemMessage(chat, by, channel, by === user ? leftMessage(user, channel) : removedMessage(user));
    }
    chat.hub.publish('user_removed', {user_id: user.id}, {channel_id: channel.id});
    chat.hub.publish('user_removed', {channel_id: channel.id, remover_id: by.id}, {user_id: user.id});
}
