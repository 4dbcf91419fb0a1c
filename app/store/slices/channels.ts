import type {ChannelRecord, ChannelStatsRecord, GroupAssociation, GroupMemberCountRecord} from '@/model/channels/types';
import type {ChannelsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, drop, groupBy, patch, put, putAll, update} from '@/utils/records';
import type {SetsById} from '@/utils/sets';
import {addMembers, removeMembers} from '@/utils/sets';
import {combine, slice} from '../slice';
import {membersInChannel} from './channels/members_in_channel';
import {myMembers} from './channels/my_members';
import {removeGroups, setGroups} from './group_associations';

type Channels = ById<ChannelRecord>;

/** An answer may have left before the channel's last change, or before its last post, which the store has counted. */
function newest(stored: ChannelRecord, received: ChannelRecord): ChannelRecord {
    const channel = {...(stored.update_at > received.update_at ? stored : received)};
    if (stored.last_post_at > received.last_post_at) {
        channel.last_post_at = stored.last_post_at;
        channel.total_msg_count = stored.total_msg_count;
        channel.total_msg_count_root = stored.total_msg_count_root;
    }
    if (channel.type === 'D') {
        // The server sends direct channels without the name that they are shown by.
        channel.display_name ||= stored.display_name;
    }
    return channel;
}

function storeChannels(channels: Channels, received: ChannelRecord[]): Channels {
    const current = received.map(channel => {
        const stored = channels[channel.id];
        return stored ? newest(stored, channel) : channel;
    });
    return putAll(channels, current, byId);
}

const addToTeams = (teams: SetsById, channels: ChannelRecord[]): SetsById =>
    [...groupBy(channels, ({team_id}) => team_id)].reduce(
        (next, [teamId, received]) => addMembers(next, teamId, received.map(byId)),
        teams,
    );

const count =
    (change: (stored: ChannelStatsRecord) => Partial<ChannelStatsRecord>) =>
    (stats: ById<ChannelStatsRecord>, {id}: {id: string}) =>
        update(stats, id, change);

const markUnread = (marked: ById<true>, {data}: {data: {channelId: string}}) => put(marked, data.channelId, true);

export const channels = combine<ChannelsState>({
    currentChannelId: slice('', {SELECT_CHANNEL: (_, {data}) => data}),
    channels: slice<Channels>(
        {},
        {
            RECEIVED_CHANNEL: (stored, {data}) => storeChannels(stored, [data]),
            RECEIVED_CHANNELS: (stored, {data}) => storeChannels(stored, data),
            RECEIVED_ALL_CHANNELS: (stored, {data}) => storeChannels(stored, data),
            RECEIVED_MY_CHANNELS_WITH_MEMBERS: (stored, {data}) => putAll(stored, data.channels, byId),
            // A change like any other, which an answer from before it must not undo.
            RECEIVED_CHANNEL_DELETED: (stored, {data: {id, deleteAt}}) =>
                patch(stored, id, {delete_at: deleteAt, update_at: deleteAt}),
            RECEIVED_CHANNEL_UNARCHIVED: (stored, {data}) => patch(stored, data.id, {delete_at: 0}),
            UPDATE_CHANNEL_HEADER: (stored, {data: {channelId, header}}) => patch(stored, channelId, {header}),
            UPDATE_CHANNEL_PURPOSE: (stored, {data: {channelId, purpose}}) => patch(stored, channelId, {purpose}),
            // Others can still be read, and joined again, after they were left.
            LEAVE_CHANNEL: (stored, {data}) => (data.type === 'P' ? drop(stored, data.id) : stored),
            // Half a millisecond early, as the next post may bear the same time: by this, posts are known to be counted.
            RECEIVED_CHANNEL_ACTIVITY: (stored, {data: {channelId, time}}) =>
                update(stored, channelId, ({last_post_at}) => ({last_post_at: Math.max(last_post_at, time - 0.5)})),
            INCREMENT_TOTAL_MSG_COUNT: (stored, {data: {channelId, amount, amountRoot}}) =>
                update(stored, channelId, ({total_msg_count, total_msg_count_root}) => ({
                    total_msg_count: total_msg_count + amount,
                    total_msg_count_root: total_msg_count_root + amountRoot,
                })),
        },
    ),
    channelsInTeam: slice<SetsById>(
        {},
        {
            RECEIVED_CHANNEL: (teams, {data}) => addToTeams(teams, [data]),
            RECEIVED_CHANNELS: (teams, {data}) => addToTeams(teams, data),
            RECEIVED_MY_CHANNELS_WITH_MEMBERS: (teams, {data}) => addToTeams(teams, data.channels),
            LEAVE_CHANNEL: (teams, {data: {id, team_id = '', type}}) =>
                type === 'P' ? removeMembers(teams, team_id, [id]) : teams,
        },
    ),
    myMembers,
    membersInChannel,
    stats: slice<ById<ChannelStatsRecord>>(
        {},
        {
            RECEIVED_CHANNEL_STATS: (stats, {data}) => putAll(stats, [data], ({channel_id}) => channel_id),
            ADD_CHANNEL_MEMBER_SUCCESS: count(({member_count}) => ({member_count: member_count + 1})),
            REMOVE_CHANNEL_MEMBER_SUCCESS: count(({member_count}) => ({member_count: Math.max(member_count - 1, 1)})),
            INCREMENT_PINNED_POST_COUNT: count(({pinnedpost_count}) => ({pinnedpost_count: pinnedpost_count + 1})),
            DECREMENT_PINNED_POST_COUNT: count(({pinnedpost_count}) => ({pinnedpost_count: pinnedpost_count - 1})),
        },
    ),
    groupsAssociatedToChannel: slice<ById<GroupAssociation>>(
        {},
        {
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM: (stored, {data}) =>
                Object.entries(data.groupsByChannelId).reduce(
                    (next, [id, groups]) => (groups ? setGroups(next, id, groups) : next),
                    stored,
                ),
            RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: (stored, {data: {channelID, groups, totalGroupCount}}) =>
                setGroups(stored, channelID, groups, totalGroupCount),
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: (stored, {data: {channelID, groups}}) =>
                setGroups(stored, channelID, groups),
            RECEIVED_GROUPS_NOT_ASSOCIATED_TO_CHANNEL: (stored, {data: {channelID, groups}}) =>
                removeGroups(stored, channelID, groups),
        },
    ),
    totalCount: slice(0, {RECEIVED_TOTAL_CHANNEL_COUNT: (_, {data}) => data}),
    manuallyUnread: slice<ById<true>>(
        {},
        {
            ADD_MANUALLY_UNREAD: markUnread,
            POST_UNREAD_SUCCESS: markUnread,
            REMOVE_MANUALLY_UNREAD: (marked, {data}) => drop(marked, data.channelId),
        },
    ),
    channelMemberCountsByGroup: slice<ChannelsState['channelMemberCountsByGroup']>(
        {},
        {
            RECEIVED_CHANNEL_MEMBER_COUNTS_BY_GROUP: (stored, {data: {channelId, memberCounts}}) =>
                put(
                    stored,
                    channelId,
                    putAll<GroupMemberCountRecord>(stored[channelId] ?? {}, memberCounts, ({group_id}) => group_id),
                ),
        },
    ),
});
