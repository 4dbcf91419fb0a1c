import {completeDirectChannelInfo} from '@/model/channels/channel_names';
import * as channels from '@/model/channels/channels';
import type {
    ChannelMemberRecord,
    ChannelRecord,
    ChannelStatsRecord,
    ChannelView,
    GroupMemberCountRecord,
} from '@/model/channels/types';
import {findPost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentChannelId, getMyChannelMemberships, getMyCurrentChannelMembership} from '@/store/selectors/current';
import {createIdsSelector, createTableSelector} from '@/store/selectors/memoize/create';
import {getAllPosts} from '@/store/selectors/posts/posts';
import {getMyPreferences, getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {Types} from '@/utils/empty_function';
import type {ById} from '@/utils/records';
import {byId} from '@/utils/records';
import type {SetsById} from '@/utils/sets';
import type {Lookup} from '@/utils/table';

export const getAllChannels = (state: GlobalState): ById<ChannelRecord> => state.entities.channels.channels;
export const getAllChannelStats = (state: GlobalState): ById<ChannelStatsRecord> => state.entities.channels.stats;
export const getChannelsInTeam = (state: GlobalState): SetsById => state.entities.channels.channelsInTeam;
export const getChannelMembersInChannels = (state: GlobalState): ById<ById<ChannelMemberRecord>> =>
    state.entities.channels.membersInChannel;

export const getChannelMemberCountsByGroup = (state: GlobalState, channelId: string): ById<GroupMemberCountRecord> =>
    state.entities.channels.channelMemberCountsByGroup[channelId] ?? Types.EMTPY_OBJECT;

export const getMyChannelMember = (state: GlobalState, channelId: string): ChannelMemberRecord | undefined =>
    getMyChannelMemberships(state)[channelId];

export const getChannelStats = (state: GlobalState, channelId: string): ChannelStatsRecord | undefined =>
    getAllChannelStats(state)[channelId];

/** The same object as long as neither the channel nor what is shown of its members changes. */
export function getChannel(state: GlobalState, channelId: string): ChannelView | undefined {
    const channel = getAllChannels(state)[channelId];
    return channel && completeDirectChannelInfo(state.entities.users, getTeammateNameDisplaySetting(state), channel);
}

export const makeGetChannel =
    () =>
    (state: GlobalState, {id}: {id: string}) =>
        getChannel(state, id);

export const makeGetChannelsForIds = () =>
    createIdsSelector(
        [getAllChannels, (_state: GlobalState, ids?: string[]) => ids],
        (stored, ids = []): Array<ChannelRecord | undefined> => ids.map(id => stored[id]),
    );

export const getChannelByName = (state: GlobalState, name: string): ChannelRecord | undefined =>
    channels.getChannelByName(getAllChannels(state), name);

export const getChannelsIdForTeam = (state: GlobalState, teamId: string): string[] =>
    Object.values(getAllChannels(state))
        .filter(channel => channel.team_id === teamId)
        .map(byId);

export const getCurrentChannel = (state: GlobalState): ChannelView | undefined =>
    getChannel(state, getCurrentChannelId(state));
export const getCurrentChannelStats = (state: GlobalState): ChannelStatsRecord | undefined =>
    getChannelStats(state, getCurrentChannelId(state));
export const getMembersInCurrentChannel = (state: GlobalState): ById<ChannelMemberRecord> | undefined =>
    getChannelMembersInChannels(state)[getCurrentChannelId(state)];

export const isCurrentChannelFavorite = (state: GlobalState): boolean =>
    channels.isFavoriteChannel(getMyPreferences(state), getCurrentChannelId(state));
export const isCurrentChannelMuted = (state: GlobalState): boolean =>
    channels.isChannelMuted(getMyCurrentChannelMembership(state));

const isCurrentChannel = (test: (channel: ChannelRecord) => boolean) => (state: GlobalState) => {
    const channel = getAllChannels(state)[getCurrentChannelId(state)];
    return channel !== undefined && test(channel);
};

export const isCurrentChannelArchived = isCurrentChannel(channels.isArchivedChannel);
export const isCurrentChannelDefault = isCurrentChannel(channels.isDefault);

/** Keeps the ids of the posts that pass, as far as the store has them and their channel. */
export function filterPostIds(predicate: (channel: ChannelRecord, post: PostRecord) => boolean) {
    if (typeof predicate !== 'function') {
        throw new TypeError(`${predicate} is not a function`);
    }
    return createTableSelector(
        [getAllPosts, getAllChannels, (_state: GlobalState, postIds: string[]) => postIds],
        (posts: Lookup<PostRecord>, stored, postIds) =>
            postIds.filter(id => {
                const post = findPost(posts, id);
                const channel = stored[post?.channel_id ?? ''];
                return post !== undefined && channel !== undefined && predicate(channel, post);
            }),
    );
}
