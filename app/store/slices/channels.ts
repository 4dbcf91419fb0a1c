import type {
    ChannelMemberRecord,
    ChannelNotifyProps,
    ChannelRecord,
    ChannelStatsRecord,
    CountedPost,
    GroupAssociation,
    GroupMemberCountRecord,
} from '@/model/channels/types';
import type {ChannelsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, drop, groupBy, patch, put, putAll, update} from '@/utils/records';
import type {SetsById} from '@/utils/sets';
import {addMembers, removeMembers} from '@/utils/sets';
import {combineReducers, type Reducer, slice} from '../slice';
import {countedPosts, filterRootPosts, getUncountedPosts, mergeCounts} from './channels/counted_posts';
import {membersInChannel} from './channels/members_in_channel';
import {myChannelMembers} from './channels/my_channel_members';
import {removeAssociatedGroups, setAssociatedGroups} from './group_associations';

/*
 * The channels of the store, the user's memberships, and the counts of posts. A channel's unread count is its number
 * of posts minus the number that the user has read; see counted_posts.ts.
 */

/** A channel that was archived, restored or left. */
export interface ChannelRemoval {
    id: string;
    team_id?: string;
    user_id?: string;
    type?: string;
    deleteAt?: number;
    /** Whether archived channels can be viewed. If not, the posts of the channel are removed. */
    viewArchivedChannels?: boolean;
}

/** The user's new counts in a channel after they have marked a post as unread. */
export interface UnreadPostData {
    teamId: string;
    channelId: string;
    msgCount: number;
    mentionCount: number;
    msgCountRoot: number;
    mentionCountRoot: number;
    lastViewedAt: number;
    /** Changes of the team's unread counts. */
    deltaMsgs: number;
    deltaMsgsRoot: number;
    deltaMentions: number;
    deltaMentionsRoot: number;
}

export interface ChannelTypes {
    /** The user has archived a channel. Removes its posts, unless archived channels can be viewed. */
    DELETE_CHANNEL_SUCCESS: {data: ChannelRemoval};
    /** The user has restored a channel. No slice handles this action. */
    UNARCHIVED_CHANNEL_SUCCESS: {data: ChannelRemoval};
    /** Raises the member count of the channel with this id. */
    ADD_CHANNEL_MEMBER_SUCCESS: {id: string};
    /** Lowers the member count of the channel with this id. */
    REMOVE_CHANNEL_MEMBER_SUCCESS: {id: string};
    /** Makes the channel with the id `data` the current one. With `extra`, also remembers the visit. */
    SELECT_CHANNEL: {
        data: string;
        extra?: {channel?: ChannelRecord; member?: ChannelMemberRecord; teamId?: string; collapsedThreads?: boolean};
    };
    /**
     * The user has left a channel or was removed from it. Removes its posts, and the channel itself if it is private.
     */
    LEAVE_CHANNEL: {data: ChannelRemoval};
    RECEIVED_CHANNEL: {data: ChannelRecord};
    RECEIVED_CHANNELS: {data: ChannelRecord[]; teamId?: string; currentChannelId?: string};
    RECEIVED_MY_CHANNEL_MEMBER: {data: ChannelMemberRecord};
    RECEIVED_CHANNEL_MEMBER: {data: ChannelMemberRecord};
    RECEIVED_CHANNEL_STATS: {data: ChannelStatsRecord};
    /** A message was posted that the message counts don't include, such as "Ada joined the channel". */
    RECEIVED_CHANNEL_ACTIVITY: {data: {channelId: string; time: number}};
    RECEIVED_CHANNEL_PROPS: {data: {channel_id: string; notifyProps: ChannelNotifyProps}};
    /** A channel was archived by anyone. Also changes its record. */
    RECEIVED_CHANNEL_DELETED: {data: ChannelRemoval};
    RECEIVED_CHANNEL_UNARCHIVED: {data: ChannelRemoval};
    CHANNEL_MEMBER_ADDED: {data: {channel_id: string; user_id: string}};
    CHANNEL_MEMBER_REMOVED: {data: {channel_id: string; user_id: string}};
    /** Adds new posts to the counts of their channel. Posts that are counted already are ignored. */
    POSTS_COUNTED: {data: {channelId: string; posts: CountedPost[]}};
    /** The user has read the channel, up to a time of the server's clock if one is given. */
    CHANNEL_READ: {data: {channelId: string; until?: number}};
    RECEIVED_LAST_VIEWED_AT: {data: {channel_id: string; last_viewed_at: number}};
    /**
     * Sets how many messages of the open channel are read, but still new. The line above them moves to the first one after
     * `viewedAt`, if that is given. 0 removes it.
     */
    SET_UNREAD_MSG_COUNT: {data?: {channelId: string; count: number; viewedAt?: number}};
    RECEIVED_CHANNEL_MEMBER_COUNTS_BY_GROUP: {data: {channelId: string; memberCounts: GroupMemberCountRecord[]}};
    /** The user has marked a post as unread. */
    POST_UNREAD_SUCCESS: {data: UnreadPostData};
    ADD_MANUALLY_UNREAD: {data: {channelId: string}};
    REMOVE_MANUALLY_UNREAD: {data: {channelId: string}};
    RECEIVED_MY_CHANNELS_WITH_MEMBERS: {
        data: {
            channels: ChannelRecord[];
            channelMembers: ChannelMemberRecord[];
            teamId?: string;
            /** Removes the memberships in `teamChannels` that are not received again. */
            sync?: boolean;
            teamChannels?: string[];
        };
    };
    INCREMENT_PINNED_POST_COUNT: {id: string};
    DECREMENT_PINNED_POST_COUNT: {id: string};

    /* Unused: only app/unused dispatches these, if anything. */
    REMOVE_MEMBER_FROM_CHANNEL: {data: {id: string; user_id: string}};
    /** Stores channels, but doesn't add them to the lists of their teams. */
    RECEIVED_ALL_CHANNELS: {data: ChannelRecord[]};
    RECEIVED_TOTAL_CHANNEL_COUNT: {data: number};
    RECEIVED_MY_CHANNEL_MEMBERS: {
        data: ChannelMemberRecord[];
        /** Channels whose stored memberships are removed first. */
        remove?: string[];
        currentUserId?: string;
        currentChannelId?: string;
    };
    RECEIVED_CHANNEL_MEMBERS: {data: ChannelMemberRecord[]; remove?: string[]; currentUserId?: string};
    SET_CHANNEL_MUTED: {data: {channelId: string; muted: boolean}};
    UPDATE_CHANNEL_HEADER: {data: {channelId: string; header: string}};
    UPDATE_CHANNEL_PURPOSE: {data: {channelId: string; purpose: string}};
}

type Channels = ById<ChannelRecord>;

/** Keeps the stored fields if the received record is older. Its counts are already merged. */
function mergeChannel(stored: ChannelRecord, received: ChannelRecord): ChannelRecord {
    const {last_post_at, total_msg_count, total_msg_count_root} = received;
    const channel =
        stored.update_at > received.update_at
            ? {...stored, last_post_at, total_msg_count, total_msg_count_root}
            : {...received};
    if (channel.type === 'D') {
        // The server sends direct channels without a display name.
        channel.display_name ||= stored.display_name;
    }
    return channel;
}

function storeChannels(channels: Channels, received: ChannelRecord[], before?: ChannelsState): Channels {
    const current = received.map(channel => {
        const stored = channels[channel.id];
        return stored ? mergeChannel(stored, mergeCounts(before, channel)) : channel;
    });
    return putAll(channels, current, byId);
}

const addToTeams = (teams: SetsById, channels: ChannelRecord[]): SetsById =>
    [...groupBy(channels, ({team_id}) => team_id)].reduce(
        (next, [teamId, received]) => addMembers(next, teamId, received.map(byId)),
        teams,
    );

const updateStats =
    (change: (stored: ChannelStatsRecord) => Partial<ChannelStatsRecord>) =>
    (stats: ById<ChannelStatsRecord>, {id}: {id: string}) =>
        update(stats, id, change);

const markUnread = (marked: ById<true>, {data}: {data: {channelId: string}}) => put(marked, data.channelId, true);

const parts = combineReducers<ChannelsState, [before?: ChannelsState]>({
    currentChannelId: slice('', {SELECT_CHANNEL: (_, {data}) => data}),
    channels: slice<Channels, [before?: ChannelsState]>(
        {},
        {
            RECEIVED_CHANNEL: (stored, {data}, before) => storeChannels(stored, [data], before),
            RECEIVED_CHANNELS: (stored, {data}, before) => storeChannels(stored, data, before),
            RECEIVED_ALL_CHANNELS: (stored, {data}, before) => storeChannels(stored, data, before),
            RECEIVED_MY_CHANNELS_WITH_MEMBERS: (stored, {data}, before) => storeChannels(stored, data.channels, before),
            // Because of the new `update_at`, an older response can't restore the channel.
            RECEIVED_CHANNEL_DELETED: (stored, {data: {id, deleteAt}}) =>
                patch(stored, id, {delete_at: deleteAt, update_at: deleteAt}),
            RECEIVED_CHANNEL_UNARCHIVED: (stored, {data}) => patch(stored, data.id, {delete_at: 0}),
            UPDATE_CHANNEL_HEADER: (stored, {data: {channelId, header}}) => patch(stored, channelId, {header}),
            UPDATE_CHANNEL_PURPOSE: (stored, {data: {channelId, purpose}}) => patch(stored, channelId, {purpose}),
            // Other channels can be read and joined again.
            LEAVE_CHANNEL: (stored, {data}) => (data.type === 'P' ? drop(stored, data.id) : stored),
            RECEIVED_CHANNEL_ACTIVITY: (stored, {data: {channelId, time}}) =>
                update(stored, channelId, ({last_post_at}) => ({last_post_at: Math.max(last_post_at, time)})),
            POSTS_COUNTED: (stored, {data: {channelId, posts}}, before) => {
                const added = getUncountedPosts(before, channelId, posts);
                return update(stored, channelId, ({last_post_at, total_msg_count, total_msg_count_root}) => ({
                    last_post_at: Math.max(last_post_at, ...added.map(({time}) => time)),
                    total_msg_count: total_msg_count + added.length,
                    total_msg_count_root: total_msg_count_root + filterRootPosts(added).length,
                }));
            },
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
    countedPosts,
    myMembers: myChannelMembers,
    membersInChannel,
    stats: slice<ById<ChannelStatsRecord>>(
        {},
        {
            RECEIVED_CHANNEL_STATS: (stats, {data}) => putAll(stats, [data], ({channel_id}) => channel_id),
            ADD_CHANNEL_MEMBER_SUCCESS: updateStats(({member_count}) => ({member_count: member_count + 1})),
            REMOVE_CHANNEL_MEMBER_SUCCESS: updateStats(({member_count}) => ({
                member_count: Math.max(member_count - 1, 1),
            })),
            INCREMENT_PINNED_POST_COUNT: updateStats(({pinnedpost_count}) => ({
                pinnedpost_count: pinnedpost_count + 1,
            })),
            DECREMENT_PINNED_POST_COUNT: updateStats(({pinnedpost_count}) => ({
                pinnedpost_count: pinnedpost_count - 1,
            })),
        },
    ),
    groupsAssociatedToChannel: slice<ById<GroupAssociation>>(
        {},
        {
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM: (stored, {data}) =>
                Object.entries(data.groupsByChannelId).reduce(
                    (next, [id, groups]) => (groups ? setAssociatedGroups(next, id, groups) : next),
                    stored,
                ),
            RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: (stored, {data: {channelID, groups, totalGroupCount}}) =>
                setAssociatedGroups(stored, channelID, groups, totalGroupCount),
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: (stored, {data: {channelID, groups}}) =>
                setAssociatedGroups(stored, channelID, groups),
            RECEIVED_GROUPS_NOT_ASSOCIATED_TO_CHANNEL: (stored, {data: {channelID, groups}}) =>
                removeAssociatedGroups(stored, channelID, groups),
        },
    ),
    totalCount: slice(0, {RECEIVED_TOTAL_CHANNEL_COUNT: (_, {data}) => data}),
    manuallyUnread: slice<ById<true>>(
        {},
        {
            ADD_MANUALLY_UNREAD: markUnread,
            POST_UNREAD_SUCCESS: markUnread,
            REMOVE_MANUALLY_UNREAD: (marked, {data}) => drop(marked, data.channelId),
            CHANNEL_READ: (marked, {data}) => drop(marked, data.channelId),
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

/**
 * The reducer of the channels, memberships and counts. It passes the previous state to its parts, because counting a
 * post depends on the posts counted before.
 */
export const channels: Reducer<ChannelsState> = (state, action) => parts(state, action, state);
