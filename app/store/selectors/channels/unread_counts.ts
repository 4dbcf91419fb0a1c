import {getUserIdFromChannelName, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord, KeptUnreadChannel} from '@/model/channels/types';
import {getMsgCountInChannel, getUnread, isUnread, type Unread} from '@/model/channels/unread_counts';
import type {UserRecord} from '@/model/users/types';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentTeamId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getMyTeams, getTeamMemberships} from '@/store/selectors/teams';
import {getThreadCountsInCurrentTeam, getThreads, getThreadsInTeam} from '@/store/selectors/threads';
import {sumUnreadCounts} from '@/store/slices/teams/my_team_members';
import type {GlobalState} from '@/store/state';
import type {Lookup} from '@/utils/immutable_map';
import {withItem} from '@/utils/records';
import {getMyChannelsWithMembers, getMyChannelWithMember} from './channel_lists';
import {getAllChannels, getMyChannelMember} from './channels';

/** Whether the user has marked the channel as unread, and not viewed it since. */
export const isManuallyUnread = (state: GlobalState, channelId = ''): boolean =>
    channelId in state.entities.channels.manuallyUnread;

/** Counts the posts and mentions that the user has not seen, also in a muted channel. */
export function countUnseen(state: GlobalState, channelId: string): Unread {
    const mine = getMyChannelWithMember(state, channelId);
    const hasCollapsedThreads = isCollapsedThreadsEnabled(state);
    return {
        messages: mine ? getMsgCountInChannel(hasCollapsedThreads, mine.channel, mine.member) : 0,
        mentions: mine ? getUnread(mine.channel, mine.member, hasCollapsedThreads).mentions : 0,
    };
}

interface NewMessages {
    /** The line "New Messages" stands above the first post of another user after this time. There is none if it is 0. */
    viewedAt: number;
    /** Includes those that are read already, until the user has also seen the line above them. */
    count: number;
}

/** Returns the new messages of the open channel. Once the user has seen them all, the next unread one moves the line. */
export function getNewMessages(state: GlobalState, channelId: string): NewMessages {
    const {lastChannelViewTime, unreadMessageCount} = state.views.channel;
    const {messages: unseen} = countUnseen(state, channelId);
    const read = unreadMessageCount[channelId] ?? 0;
    const viewedAt =
        unseen && !read ? getMyChannelMember(state, channelId)?.last_viewed_at : lastChannelViewTime[channelId];
    return {viewedAt: viewedAt ?? 0, count: read + unseen};
}

/** Whether the user had marked a channel as unread at an earlier state, and has read it on another device since. */
export const isReadSinceMarked = (before: GlobalState, state: GlobalState, channelId: string): boolean => {
    const getViewTime = (of: GlobalState) => getMyChannelMember(of, channelId)?.last_viewed_at ?? 0;
    return isManuallyUnread(before, channelId) && getViewTime(state) > getViewTime(before);
};

/** The unread channels of the current team, and the unread direct and group channels. */
const getMyUnreadChannels = createSelector(
    [getMyChannelsWithMembers, isCollapsedThreadsEnabled],
    (mine, collapsedThreads) =>
        mine.filter(({channel, member}) => isUnread(getUnread(channel, member, collapsedThreads))),
);

/** A channel that stays in the list of unread channels while the user reads it. */
export type KeptChannel = (Pick<KeptUnreadChannel, 'id'> & Partial<KeptUnreadChannel>) | null;

/** The ids of the unread channels of the current team, of unread conversations, and of the `kept` channel. */
export const getUnreadChannelIds = createIdsSelector(
    [getMyUnreadChannels, (_state: GlobalState, kept?: KeptChannel) => kept?.id],
    (unread, keptId) => {
        const ids = unread.map(({channel}) => channel.id);
        return keptId ? withItem(ids, keptId) : ids;
    },
);

/** Archived channels and direct channels with deactivated users don't count. */
export interface UnreadCounts {
    /** Adds up unread channels in the current team, unread posts in the others, and unread threads. */
    messageCount: number;
    mentionCount: number;
}

export function sumUnreads(counts: UnreadCounts[]): UnreadCounts {
    const sum = {messageCount: 0, mentionCount: 0};
    for (const {messageCount, mentionCount} of counts) {
        sum.messageCount += messageCount;
        sum.mentionCount += mentionCount;
    }
    return sum;
}

/** False for an archived channel, and for a direct channel with a deactivated user. */
export function isActiveChannel(channel: ChannelRecord, users: Lookup<UserRecord>, currentUserId: string): boolean {
    const owner = isDirectChannel(channel) ? users.get(getUserIdFromChannelName(currentUserId, channel.name)) : channel;
    return owner !== undefined && !owner.delete_at;
}

const getUnreadsInChannels = createIdsSelector(
    [getMyUnreadChannels, getUsers, getCurrentUserId, isCollapsedThreadsEnabled],
    (unread, users, currentUserId, collapsedThreads) =>
        sumUnreads(
            unread
                .filter(({channel}) => isActiveChannel(channel, users, currentUserId))
                .map(({channel, member}) => {
                    const {messages, mentions} = getUnread(channel, member, collapsedThreads);
                    return {messageCount: Number(messages > 0), mentionCount: mentions};
                }),
        ),
);

const getUnreadsInOtherTeams = createSelector(
    [getMyTeams, getTeamMemberships, getCurrentTeamId, isCollapsedThreadsEnabled],
    (teams, memberships, currentTeamId, collapsedThreads) =>
        sumUnreads(
            teams
                .filter(({id}) => id !== currentTeamId)
                .map(({id}) => {
                    const {msg_count, msg_count_root, mention_count, mention_count_root} = sumUnreadCounts(
                        memberships[id],
                    );
                    return collapsedThreads
                        ? {messageCount: msg_count_root, mentionCount: mention_count_root}
                        : {messageCount: msg_count, mentionCount: mention_count};
                }),
        ),
);

/**
 * The unread threads of the current team, as counted by the server, and the stored ones of other teams. The server counts
 * the threads of direct and group channels in every team, so only the current team's count includes them.
 */
const getUnreadThreads = createIdsSelector(
    [getThreadCountsInCurrentTeam, getThreadsInTeam, getThreads, getAllChannels, getCurrentTeamId],
    (current, threadsInTeam, threads, channels, currentTeamId) =>
        sumUnreads([
            {messageCount: current?.total_unread_threads ?? 0, mentionCount: current?.total_unread_mentions ?? 0},
            ...Object.keys(threadsInTeam)
                .filter(teamId => teamId !== currentTeamId)
                .flatMap(teamId => threadsInTeam[teamId] ?? [])
                .flatMap(id => threads[id] ?? [])
                .filter(({is_following, post}) => is_following && channels[post?.channel_id ?? '']?.team_id !== '')
                .map(({unread_replies = 0, unread_mentions = 0}) => ({
                    messageCount: Number(unread_replies > 0),
                    mentionCount: unread_mentions,
                })),
        ]),
);

/** The unread counts of all teams, conversations and followed threads. */
export const getUnreads = createSelector(
    [getUnreadsInChannels, getUnreadsInOtherTeams, getUnreadThreads, isCollapsedThreadsEnabled],
    (channels, otherTeams, threads, collapsedThreads) =>
        sumUnreads([channels, otherTeams, ...(collapsedThreads ? [threads] : [])]),
);

/** The number of unread mentions, or -1 if there are unread messages without a mention. */
export function getBadgeCount(state: GlobalState): number {
    const {mentionCount, messageCount} = getUnreads(state);
    return mentionCount || (messageCount ? -1 : 0);
}
