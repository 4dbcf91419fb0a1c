import {closeNotifications} from '@platform/local_notifications';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {isUnreadChannel} from '@/model/channels/unread_counts';
import type {UserThreadRecord} from '@/model/threads';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';

/**
 * Removes the device's notifications of a channel, or of one of its threads. With collapsed threads, a channel's
 * notifications don't include those of its threads.
 */
export const clearChannelNotifications =
    (channelId: string, rootId = ''): Thunk<Promise<void>> =>
    (_dispatch, getState) => {
        const includesThreads = !rootId && !isCollapsedThreadsEnabled(getState());
        return closeNotifications(
            ({channel_id, root_id = ''}) => channel_id === channelId && (includesThreads || root_id === rootId),
        );
    };

/** Removes the notifications of channels that the user has lost: no reading would remove them any more. */
export const clearLostNotifications = (channelIds: readonly string[]): Promise<void> =>
    closeNotifications(({channel_id = ''}) => channelIds.includes(channel_id));

/** Removes the notifications of a deleted post and its replies, because they show the text. */
export const clearPostNotifications = (postId: string): Promise<void> =>
    closeNotifications(({post_id, root_id}) => post_id === postId || root_id === postId);

/**
 * Removes the notifications of those channels that have no unread posts, without those of threads if threads are
 * collapsed. The user may have read them on another device, and some devices get no push message about that. Keeps
 * notifications from after `requestedAt`, because the memberships may be older.
 */
export const clearReadNotifications =
    (channels: ChannelRecord[], members: ChannelMemberRecord[], requestedAt: number): Thunk<Promise<void>> =>
    (_dispatch, getState) => {
        const collapsedThreads = isCollapsedThreadsEnabled(getState());
        const memberships = Object.fromEntries(members.map(member => [member.channel_id, member]));
        const read = channels.filter(channel => !isUnreadChannel(memberships, channel, collapsedThreads));
        const readIds = new Set(read.map(({id}) => id));
        return closeNotifications(
            ({channel_id = '', root_id, shown_at = 0}) =>
                readIds.has(channel_id) && !(collapsedThreads && root_id) && shown_at < requestedAt,
        );
    };

/**
 * Removes the notifications of those threads that have no unread replies, for the same reasons as
 * `clearReadNotifications`.
 */
export const clearReadThreadNotifications = (threads: UserThreadRecord[], requestedAt: number): Promise<void> => {
    const readIds = new Set(threads.filter(({unread_replies}) => !unread_replies).map(byId));
    return closeNotifications(({root_id = '', shown_at = 0}) => readIds.has(root_id) && shown_at < requestedAt);
};
