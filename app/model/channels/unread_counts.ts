import type {ById} from '@/utils/records';
import {isChannelMuted} from './channels';
import type {ChannelMemberRecord, ChannelRecord} from './types';

/** Counts the unread posts. With collapsed threads, replies count in their thread and not in the channel. */
export const getMsgCountInChannel = (
    collapsedThreads: boolean,
    channel: ChannelRecord,
    member: ChannelMemberRecord,
): number =>
    Math.max(
        collapsedThreads
            ? channel.total_msg_count_root - member.msg_count_root
            : channel.total_msg_count - member.msg_count,
        0,
    ) || 0;

export interface Unread {
    messages: number;
    mentions: number;
}

/**
 * Counts the unread posts and mentions. In a muted channel, and in one whose membership lacks `notify_props`, only
 * mentions count. Other missing fields count as 0.
 */
export function getUnread(channel: ChannelRecord, member: ChannelMemberRecord, collapsedThreads: boolean): Unread {
    const messages = getMsgCountInChannel(collapsedThreads, channel, member);
    return {
        messages: messages && member.notify_props && !isChannelMuted(member) ? messages : 0,
        mentions: (collapsedThreads ? member.mention_count_root : member.mention_count) || 0,
    };
}

export const isUnread = ({messages, mentions}: Unread): boolean => messages > 0 || mentions > 0;

/** Whether the channel has unread posts or, if it is muted, mentions. False without a membership. */
export function isUnreadChannel(
    memberships: ById<ChannelMemberRecord>,
    channel: ChannelRecord,
    collapsedThreads: boolean,
): boolean {
    const member = memberships[channel.id];
    return member !== undefined && isUnread(getUnread(channel, member, collapsedThreads));
}
