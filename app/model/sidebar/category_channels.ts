import {getUserIdFromChannelName, isArchivedChannel, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import type {Lookup} from '@/utils/immutable_map';
import {keep} from '@/utils/records';

/* Filters for the channels of a sidebar category. Each returns the given list itself when it drops nothing. */

/** The user who looks at the sidebar, with unread and open channels. */
export interface Viewer {
    userId: string;
    users: Lookup<UserRecord>;
    currentChannelId: string;
    unreadIds: ReadonlySet<string>;
    /** Teammates and group channels whose conversations the user has opened and not closed. */
    wantedIds: ReadonlySet<string>;
}

const getTeammateId = ({name}: ChannelRecord, {userId}: Viewer): string => getUserIdFromChannelName(userId, name);

const isInUse = ({id}: ChannelRecord, {currentChannelId, unreadIds}: Viewer): boolean =>
    id === currentChannelId || unreadIds.has(id);

/** Drops archived channels, except for the current one. */
export const removeArchived = (channels: ChannelRecord[], {currentChannelId}: Viewer): ChannelRecord[] =>
    keep(channels, channel => !isArchivedChannel(channel) || channel.id === currentChannelId);

/** Drops conversations that the user has closed, unless they are unread or current. */
export const removeClosed = (channels: ChannelRecord[], viewer: Viewer): ChannelRecord[] =>
    keep(
        channels,
        channel =>
            !isConversation(channel) ||
            isInUse(channel, viewer) ||
            viewer.wantedIds.has(isDirectChannel(channel) ? getTeammateId(channel, viewer) : channel.id),
    );

export const removeUnread = (channels: ChannelRecord[], {unreadIds}: Viewer): ChannelRecord[] =>
    keep(channels, ({id}) => !unreadIds.has(id));

/**
 * When the other user of a direct channel was deactivated; infinite for one that the store doesn't hold. Some servers
 * leave out a `delete_at` of 0.
 */
export function getDeactivatedAt(channel: ChannelRecord, viewer: Viewer): number {
    const teammate = isDirectChannel(channel) ? viewer.users.get(getTeammateId(channel, viewer)) : {delete_at: 0};
    return teammate ? (teammate.delete_at ?? 0) : Number.POSITIVE_INFINITY;
}

/** Returns when the user last viewed a channel, or undefined without a membership. */
export type GetViewedAt = (channelId: string) => number | undefined;

/**
 * Keeps at most `limit` conversations: the current one, then the unread ones, then the last viewed. If more are unread,
 * their number is the limit. Of those that are neither current nor unread, drops the ones whose teammate is unknown or
 * was deactivated after the user's last view.
 */
export function limitConversations(
    channels: ChannelRecord[],
    limit: number,
    viewer: Viewer,
    getViewedAt: GetViewedAt,
): ChannelRecord[] {
    const isDeserted = (channel: ChannelRecord) =>
        getDeactivatedAt(channel, viewer) > (getViewedAt(channel.id) ?? Number.MAX_VALUE);

    const open = keep(channels, channel => isInUse(channel, viewer) || !isDeserted(channel));
    const size = Math.max(limit, open.length - removeUnread(open, viewer).length);
    if (open.length <= size) {
        return open;
    }
    const ranked = open
        .map(channel => ({
            channel,
            rank: channel.id === viewer.currentChannelId ? 0 : isInUse(channel, viewer) ? 1 : 2,
            viewedAt: getViewedAt(channel.id) ?? 0,
        }))
        .sort((a, b) => a.rank - b.rank || b.viewedAt - a.viewedAt);
    const shown = new Set(ranked.slice(0, size).map(({channel}) => channel));
    return open.filter(channel => shown.has(channel));
}
