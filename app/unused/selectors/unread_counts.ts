/*
 * Counts what the user has not read, once for everything but the current channel and once for that
 * channel alone. The first selector drops the current channel and those that `isActiveChannel`
 * rejects, turns each remaining one into a pair of counts and adds these up. The second returns a
 * plain number of messages. They differ in how they treat threads: the first always passes false
 * for collapsed threads, the second passes the user's setting.
 */
import {isDirectChannel} from '@/model/channels/channels';
import {getMsgCountInChannel, getUnread} from '@/model/channels/unread_counts';
import {getMyChannelsWithMembers, getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {isActiveChannel, sumUnreads} from '@/store/selectors/channels/unread_counts';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

/**
 * The unread counts of the current team and of conversations, without the current channel. Each post in a direct
 * channel is a mention. Replies count even if threads are collapsed.
 */
export const getUnreadsInCurrentTeam = createIdsSelector(
    [getMyChannelsWithMembers, getUsers, getCurrentUserId, getCurrentChannelId],
    (mine, users, currentUserId, currentChannelId) =>
        sumUnreads(
            mine
                .filter(
                    ({channel}) => channel.id !== currentChannelId && isActiveChannel(channel, users, currentUserId),
                )
                .map(({channel, member}) => {
                    const {messages, mentions} = getUnread(channel, member, false);
                    // Each channel adds at most 1, however many posts are unread: channels with 3
                    // and 2 unread posts give 2, not 5.
                    return {
                        messageCount: Number(messages > 0),
                        mentionCount: isDirectChannel(channel)
                            ? getMsgCountInChannel(false, channel, member)
                            : mentions,
                    };
                }),
        ),
);

export function countCurrentChannelUnreadMessages(state: GlobalState): number {
    const mine = getMyChannelWithMember(state, getCurrentChannelId(state));
    // 0 also covers the case that no channel with a membership is found for the current id.
    return mine ? getMsgCountInChannel(isCollapsedThreadsEnabled(state), mine.channel, mine.member) : 0;
}
