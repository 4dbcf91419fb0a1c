import type {ChannelRecord, ChannelStatsRecord, GroupMemberCountRecord} from '@/model/channels/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {isGuest} from '../permissions';

const getActiveMembers = ({db}: Chat, {id}: ChannelRecord): UserRow[] =>
    [...(db.channelMembers.get(id)?.keys() ?? [])].flatMap(userId => {
        const user = db.users.get(userId);
        return user && !user.delete_at ? [user] : [];
    });

/** Counts the members, the guests among them, and the pinned posts. Deactivated users are left out. */
export function getChannelStats(chat: Chat, channel: ChannelRecord): ChannelStatsRecord {
    const members = getActiveMembers(chat, channel);
    const posts = chat.db.channelPosts.get(channel.id) ?? [];
    return {
        channel_id: channel.id,
        member_count: members.length,
        guest_count: members.filter(isGuest).length,
        pinnedpost_count: posts.filter(post => post.is_pinned && !post.delete_at).length,
    };
}

const getTimezones = (users: readonly UserRow[]): string[] => {
    const zones = users.map(({timezone}) =>
        String(timezone?.useAutomaticTimezone) === 'true' ? timezone?.automaticTimezone : timezone?.manualTimezone,
    );
    return [...new Set(zones.flatMap(zone => zone || []))];
};

/** Returns the distinct time zones of the members who are not deactivated. */
export const getChannelTimezones = (chat: Chat, channel: ChannelRecord): string[] =>
    getTimezones(getActiveMembers(chat, channel));

/**
 * Returns how many channel members a mention of each group would notify and, if `withTimezones`, in how many time zones
 * they are. Leaves out groups without members in the channel.
 */
export function countMembersByGroup(
    chat: Chat,
    channel: ChannelRecord,
    withTimezones: boolean,
): GroupMemberCountRecord[] {
    const members = getActiveMembers(chat, channel);
    return [...chat.db.groupMembers].flatMap(([group_id, ids]) => {
        const reached = members.filter(({id}) => ids.has(id));
        const count = {
            group_id,
            channel_member_count: reached.length,
            channel_member_timezones_count: withTimezones ? getTimezones(reached).length : 0,
        };
        return reached.length > 0 ? [count] : [];
    });
}
