import {getUserIdFromChannelName, isDirectChannel, isUnread, unreadOf} from '@/model/channels/channels';
import type {ChannelRecord, KeptUnreadChannel} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import {getCurrentTeamId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {createListsSelector, createTableSelector} from '@/store/selectors/memoize/create';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getMyTeams, getTeamMemberships} from '@/store/selectors/teams';
import {getThreadCounts} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import {withItem} from '@/utils/records';
import type {Lookup} from '@/utils/table';
import {getMyChannelsWithMembers} from './channel_lists';

export const isManuallyUnread = (state: GlobalState, channelId = ''): boolean =>
    channelId in state.entities.channels.manuallyUnread;

/** A channel that stays among the unread ones while the user reads it. */
export type KeptChannel = Pick<KeptUnreadChannel, 'id'> | null;

export const getUnreadChannelIds = createListsSelector(
    [getMyChannelsWithMembers, isCollapsedThreadsEnabled, (_state: GlobalState, kept?: KeptChannel) => kept?.id],
    (mine, collapsedThreads, keptId) => {
        const unread = mine
            .filter(({channel, member}) => isUnread(unreadOf(channel, member, collapsedThreads)))
            .map(({channel}) => channel.id);
        return keptId ? withItem(unread, keptId) : unread;
    },
);

export interface UnreadCounts {
    /** Channels with unread posts in the current team, single posts in the others. */
    messageCount: number;
    mentionCount: number;
}

const total = (counts: UnreadCounts[]): UnreadCounts => ({
    messageCount: counts.reduce((sum, {messageCount}) => sum + messageCount, 0),
    mentionCount: counts.reduce((sum, {mentionCount}) => sum + mentionCount, 0),
});

/** Nothing waits to be read in an archived channel, or from a teammate who is gone. */
function isLive(channel: ChannelRecord, users: Lookup<UserRecord>, currentUserId: string): boolean {
    const party = isDirectChannel(channel) ? users.get(getUserIdFromChannelName(currentUserId, channel.name)) : channel;
    return party !== undefined && !party.delete_at;
}

/** Runs with each post, over all channels, so it looks for the teammates of unread ones alone. */
const getUnreadsInChannels = createTableSelector(
    [getMyChannelsWithMembers, getUsers, getCurrentUserId, isCollapsedThreadsEnabled],
    (mine, users: Lookup<UserRecord>, currentUserId, collapsedThreads) => {
        const counts: UnreadCounts = {messageCount: 0, mentionCount: 0};
        for (const {channel, member} of mine) {
            const unread = unreadOf(channel, member, collapsedThreads);
            if (isUnread(unread) && isLive(channel, users, currentUserId)) {
                counts.messageCount += Number(unread.messages > 0);
                counts.mentionCount += unread.mentions;
            }
        }
        return counts;
    },
);

const getUnreadsInOtherTeams = createTableSelector(
    [getMyTeams, getTeamMemberships, getCurrentTeamId, isCollapsedThreadsEnabled],
    (teams, memberships, currentTeamId, collapsedThreads) =>
        total(
            teams
                .filter(({id}) => id !== currentTeamId)
                .map(({id}) => {
                    const {
                        msg_count = 0,
                        msg_count_root = 0,
                        mention_count = 0,
                        mention_count_root = 0,
                    } = memberships[id] ?? {};
                    return collapsedThreads
                        ? {messageCount: msg_count_root, mentionCount: mention_count_root}
                        : {messageCount: msg_count, mentionCount: mention_count};
                }),
        ),
);

const getUnreadThreads = createTableSelector([getThreadCounts, isCollapsedThreadsEnabled], (counts, collapsedThreads) =>
    total(
        Object.values(collapsedThreads ? counts : {}).map(count => ({
            messageCount: count.total_unread_threads,
            mentionCount: count.total_unread_mentions,
        })),
    ),
);

/** What is unread anywhere. */
export const getUnreads = createTableSelector(
    [getUnreadsInChannels, getUnreadsInOtherTeams, getUnreadThreads],
    (...counts) => total(counts),
);

/** How many mentions wait; -1 for unread messages without a mention. */
export function getBadgeCount(state: GlobalState): number {
    const {mentionCount, messageCount} = getUnreads(state);
    return mentionCount || (messageCount ? -1 : 0);
}
