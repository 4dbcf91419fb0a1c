/*
 * Works out what the user has not read, from the channels, memberships, teams and thread counts in
 * the store. One selector lists the ids of unread channels, another adds everything up into a
 * message and a mention count, and the badge number is derived from those two. Channels of the
 * current team and conversations are counted one by one, while the other teams contribute the
 * totals kept in their team memberships.
 */
import {getUserIdFromChannelName, isDirectChannel, isRead, isUnread, unreadOf} from '@/model/channels/channels';
import type {ChannelRecord, KeptUnreadChannel} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import {getCurrentTeamId, getCurrentUserId, getMyChannelMemberships, getUsers} from '@/store/selectors/current';
import {createListsSelector, createTableSelector} from '@/store/selectors/memoize/create';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getTeamMemberships, getTeams} from '@/store/selectors/teams';
import {getThreadCounts} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import {withItem} from '@/utils/records';
import type {Lookup} from '@/utils/table';
import {getMyChannelsWithMembers} from './channel_lists';
import {getAllChannels} from './channels';

/**
 * The key alone decides, whatever value is stored under it, so an entry must be removed to end the
 * mark.
 */
export const isManuallyUnread = (state: GlobalState, channelId = ''): boolean =>
    channelId in state.entities.channels.manuallyUnread;

/** A channel that stays among the unread ones while the user reads it. */
export type KeptChannel = Pick<KeptUnreadChannel, 'id'> | null;

/**
 * Only the id is taken from `kept`, so a new object with the same id is still an equal input.
 */
export const getUnreadChannelIds = createListsSelector(
    [getMyChannelsWithMembers, isCollapsedThreadsEnabled, (_state: GlobalState, kept?: KeptChannel) => kept?.id],
    (mine, collapsedThreads, keptId) => {
        const unread = mine
            .filter(({channel, member}) => isUnread(unreadOf(channel, member, collapsedThreads)))
            .map(({channel}) => channel.id);
        // A channel that has just been read drops out of `unread`, and the kept id brings it back
        // into the list.
        return keptId ? withItem(unread, keptId) : unread;
    },
);

/**
 * The message count mixes units: 2 unread channels here and 4 unread posts in another team give 6.
 * It tells that something is unread, not how many posts are.
 */
export interface UnreadCounts {
    /** Channels with unread posts in the current team, single posts in the others. */
    messageCount: number;
    mentionCount: number;
}

/** Nothing waits to be read in an archived channel, or from a teammate who is gone. */
function isLive(channel: ChannelRecord, users: Lookup<UserRecord>, currentUserId: string): boolean {
    // A teammate who is not in the store gives undefined, and the direct channel then doesn't
    // count.
    const party = isDirectChannel(channel) ? users.get(getUserIdFromChannelName(currentUserId, channel.name)) : channel;
    return party !== undefined && !party.delete_at;
}

/** What is unread anywhere. It runs with each post, over all channels, so it only looks closer at those that are not read. */
export const getUnreads = createTableSelector(
    [
        getAllChannels,
        getMyChannelMemberships,
        getUsers,
        getCurrentUserId,
        getTeams,
        getTeamMemberships,
        getCurrentTeamId,
        getThreadCounts,
        isCollapsedThreadsEnabled,
    ],
    (
        channels,
        memberships,
        users: Lookup<UserRecord>,
        currentUserId,
        teams,
        teamMemberships,
        currentTeamId,
        threadCounts,
        collapsedThreads,
    ) => {
        // A new object for each run, so adding to it can't change a result that was returned
        // earlier.
        const counts: UnreadCounts = {messageCount: 0, mentionCount: 0};
        // The defaults turn a count that is undefined into 0. Otherwise the sum would become NaN.
        const add = (messages = 0, mentions = 0) => {
            counts.messageCount += messages;
            counts.mentionCount += mentions;
        };
        for (const id of Object.keys(memberships)) {
            const channel = channels[id];
            const member = memberships[id];
            // Direct and group channels have no team and count as here in every team. Channels of
            // other teams are skipped, because the totals of those teams are added below and would
            // count them twice.
            const isHere = !channel?.team_id || channel.team_id === currentTeamId;
            if (channel && member && isHere && !isRead(channel, member, collapsedThreads)) {
                const unread = unreadOf(channel, member, collapsedThreads);
                if (isUnread(unread) && isLive(channel, users, currentUserId)) {
                    // A channel with 3 unread posts and 2 mentions adds 1 message but 2 mentions.
                    add(Number(unread.messages > 0), unread.mentions);
                }
            }
        }
        for (const {id, delete_at} of Object.values(teams)) {
            const member = teamMemberships[id];
            // Skips teams that the user is not a member of, archived ones, and the current one,
            // whose channels are already counted above.
            if (member && !delete_at && id !== currentTeamId) {
                const {msg_count, msg_count_root, mention_count, mention_count_root} = member;
                // With collapsed threads the root counts are used, which leave out replies.
                add(
                    collapsedThreads ? msg_count_root : msg_count,
                    collapsedThreads ? mention_count_root : mention_count,
                );
            }
        }
        for (const threads of collapsedThreads ? Object.values(threadCounts) : []) {
            add(threads.total_unread_threads, threads.total_unread_mentions);
        }
        return counts;
    },
);

/** How many mentions wait; -1 for unread messages without a mention. */
export function getBadgeCount(state: GlobalState): number {
    const {mentionCount, messageCount} = getUnreads(state);
    // A mention count of 0 falls through to the messages: 3 mentions give 3, no mentions but 2
    // messages give -1, and neither gives 0.
    return mentionCount || (messageCount ? -1 : 0);
}
