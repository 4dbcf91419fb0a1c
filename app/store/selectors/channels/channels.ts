import {completeDirectChannelInfo} from '@/model/channels/channel_names';
import * as channels from '@/model/channels/channels';
import type {
    ChannelMemberRecord,
    ChannelRecord,
    ChannelStatsRecord,
    ChannelView,
    GroupMemberCountRecord,
} from '@/model/channels/types';
import {PERMALINK_GENERIC_TEAM_NAME_REDIRECT} from '@/model/deep_links';
import type {PostRecord} from '@/model/posts/types';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getMyChannelMemberships,
    getMyCurrentChannelMembership,
} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getTeam, getTeamUrl} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import {Types} from '@/utils/empty_function';
import {type ById, byId} from '@/utils/records';
import type {SetsById} from '@/utils/sets';

export const getAllChannels = (state: GlobalState): ById<ChannelRecord> => state.entities.channels.channels;

/** The channel as the server sent it. `getChannel` also names direct and group channels after their members. */
export const getStoredChannel = (state: GlobalState, channelId: string): ChannelRecord | undefined =>
    state.entities.channels.channels[channelId];
/** The stored channels of the user in all teams, with direct and group channels. */
export const getChannelsOfAllMyTeams = (state: GlobalState): ChannelRecord[] =>
    channels.findChannels(getAllChannels(state), Object.keys(getMyChannelMemberships(state)));
/** The team of a channel. Direct and group channels belong to the current team. */
export const getTeamIdOfChannel = (state: GlobalState, channelId: string): string =>
    getStoredChannel(state, channelId)?.team_id || getCurrentTeamId(state);

/**
 * The link to a post. A link with a team is refused to users who are not in that team. So it has the team of the channel,
 * and none for direct and group messages.
 */
export function getPostUrl(state: GlobalState, {id, channel_id}: Pick<PostRecord, 'id' | 'channel_id'>): string {
    const team = getTeam(state, getStoredChannel(state, channel_id)?.team_id ?? '');
    return `${getTeamUrl(state, '')}/${team?.name ?? PERMALINK_GENERIC_TEAM_NAME_REDIRECT}/pl/${id}`;
}

/**
 * The name of a channel, with that of its team if another team is open. Several teams can have a channel "Design". For
 * texts that can appear beside other channels.
 */
export function getChannelNameWithTeam(state: GlobalState, channelId: string): string {
    const name = getChannel(state, channelId)?.display_name ?? '';
    const team = getTeam(state, getTeamIdOfChannel(state, channelId));
    return !team || team.id === getCurrentTeamId(state) ? name : `${name} (${team.display_name})`;
}

export const getAllChannelStats = (state: GlobalState): ById<ChannelStatsRecord> => state.entities.channels.stats;
/** The ids of the stored channels by team id. Direct and group channels are under the empty id. */
export const getChannelsInTeam = (state: GlobalState): SetsById => state.entities.channels.channelsInTeam;

export const getChannelMemberCountsByGroup = (state: GlobalState, channelId: string): ById<GroupMemberCountRecord> =>
    state.entities.channels.channelMemberCountsByGroup[channelId] ?? Types.EMTPY_OBJECT;

export const getMyChannelMember = (state: GlobalState, channelId: string): ChannelMemberRecord | undefined =>
    state.entities.channels.myMembers[channelId];

export const getChannelStats = (state: GlobalState, channelId: string): ChannelStatsRecord | undefined =>
    getAllChannelStats(state)[channelId];

/** The channel with its display name. Stays the same object until the channel or its members change. */
export function getChannel(state: GlobalState, channelId: string): ChannelView | undefined {
    const channel = getStoredChannel(state, channelId);
    return channel && completeDirectChannelInfo(state.entities.users, getTeammateNameDisplaySetting(state), channel);
}

/** Finds a channel by its name in URLs. If several teams have one of that name, returns the first. */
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

export const isCurrentChannelMuted = (state: GlobalState): boolean =>
    channels.isChannelMuted(getMyCurrentChannelMembership(state));
