import {getUserIdFromChannelName, isArchivedChannel, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {CategoryType, ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import {type ById, keep} from '@/utils/records';
import type {Lookup} from '@/utils/table';
import {CategoryTypes} from './constants';

/* Which of its channels a category of the sidebar shows. Each rule hands back the list itself when all of them stay. */

/** Who looks at the sidebar, with what they have read and opened. */
export interface Viewer {
    userId: string;
    users: Lookup<UserRecord>;
    currentChannelId: string;
    unreadIds: ReadonlySet<string>;
    /** The teammates and groups that the user wants to see conversations with. */
    wantedIds: ReadonlySet<string>;
}

const getTeammateId = ({name}: ChannelRecord, {userId}: Viewer): string => getUserIdFromChannelName(userId, name);

const isInUse = ({id}: ChannelRecord, {currentChannelId, unreadIds}: Viewer): boolean =>
    id === currentChannelId || unreadIds.has(id);

export const withoutArchived = (channels: ChannelRecord[], {currentChannelId}: Viewer): ChannelRecord[] =>
    keep(channels, channel => !isArchivedChannel(channel) || channel.id === currentChannelId);

export const withoutClosed = (channels: ChannelRecord[], viewer: Viewer): ChannelRecord[] =>
    keep(
        channels,
        channel =>
            !isConversation(channel) ||
            isInUse(channel, viewer) ||
            viewer.wantedIds.has(isDirectChannel(channel) ? getTeammateId(channel, viewer) : channel.id),
    );

export const withoutUnread = (channels: ChannelRecord[], {unreadIds}: Viewer): ChannelRecord[] =>
    keep(channels, ({id}) => !unreadIds.has(id));

/** A teammate whom the store doesn't know counts as gone for good; a group has no single teammate. */
const getDeactivatedAt = (channel: ChannelRecord, viewer: Viewer): number =>
    isDirectChannel(channel)
        ? (viewer.users.get(getTeammateId(channel, viewer))?.delete_at ?? Number.POSITIVE_INFINITY)
        : 0;

/**
 * Leaves as many conversations as the user wants to see at a time: those in use, and those looked at last. Unread ones
 * count, though they stand in a group of their own.
 */
export function withinLimit(
    channels: ChannelRecord[],
    type: CategoryType,
    limit: number,
    viewer: Viewer,
    memberships: ById<ChannelMemberRecord>,
    openedAt: ReadonlyMap<string, number>,
): ChannelRecord[] {
    if (type !== CategoryTypes.DIRECT_MESSAGES) {
        return channels;
    }
    const getViewedAt = ({id}: ChannelRecord): number | undefined =>
        memberships[id] && Math.max(memberships[id].last_viewed_at || 0, openedAt.get(id) ?? 0);
    const isDeserted = (channel: ChannelRecord) =>
        getDeactivatedAt(channel, viewer) > (getViewedAt(channel) ?? Number.MAX_VALUE);

    const open = keep(channels, channel => isInUse(channel, viewer) || !isDeserted(channel));
    const size = Math.max(limit, open.length - withoutUnread(open, viewer).length);
    if (open.length <= size) {
        return open;
    }
    const ranked = open
        .map(channel => ({
            channel,
            rank: channel.id === viewer.currentChannelId ? 0 : isInUse(channel, viewer) ? 1 : 2,
            viewedAt: getViewedAt(channel) ?? 0,
        }))
        .sort((a, b) => a.rank - b.rank || b.viewedAt - a.viewedAt);
    const shown = new Set(ranked.slice(0, size).map(({channel}) => channel));
    return open.filter(channel => shown.has(channel));
}
