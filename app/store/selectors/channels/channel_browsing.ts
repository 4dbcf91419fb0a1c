import {getUserIdFromChannelName, isArchivedChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import {getConfig} from '@/store/selectors/config';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeamByName} from '@/store/selectors/teams';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {getChannelsInCurrentTeam, getChannelsNameMapInTeam, getOtherChannels} from './channel_lists';
import {getMyChannelMember, getStoredChannel} from './channels';

/** The loaded public channels of the current team that the user is not a member of, without archived ones. */
export const joinablePublicChannels = (state: GlobalState): ChannelRecord[] => getOtherChannels(state, false);

/** Those of `joinablePublicChannels` that are shared with other servers. */
export const joinableSharedChannels = createIdsSelector([joinablePublicChannels], channels =>
    channels.filter(({shared}) => shared),
);

/** The loaded archived channels of the current team, also those that the user is not a member of. */
export const teamArchivedChannels = createIdsSelector([getChannelsInCurrentTeam], channels =>
    channels.filter(isArchivedChannel),
);

/** Whether the server lets users view archived channels. */
export const canViewArchivedChannels = (state: GlobalState): boolean =>
    getConfig(state).ExperimentalViewArchivedChannels === 'true';

/** Whether the user is a member of the channel and can view it, which some servers refuse for archived ones. */
export function canViewMyChannel(state: GlobalState, channelId: string): boolean {
    const channel = getStoredChannel(state, channelId);
    return (
        channel !== undefined &&
        getMyChannelMember(state, channelId) !== undefined &&
        (!isArchivedChannel(channel) || canViewArchivedChannels(state))
    );
}

/**
 * Whether the user can view the channel with this name in URLs: one of the team, or a conversation. False if the team
 * or channel is not stored.
 */
export function getChannelReachable(state: GlobalState, channelName: string, teamName: string): boolean {
    const team = getTeamByName(state, teamName);
    const channel =
        team &&
        (getChannelsNameMapInTeam(state, team.id)[channelName] ?? getChannelsNameMapInTeam(state, '')[channelName]);
    return channel !== undefined && (!isArchivedChannel(channel) || canViewArchivedChannels(state));
}

/** A list with the other user of a direct channel, or an empty list. */
export const getChannelMembersForDm = createSelector(
    [
        (state: GlobalState, channel?: Pick<ChannelRecord, 'name'>) =>
            channel && getUser(state, getUserIdFromChannelName(getCurrentUserId(state), channel.name)),
    ],
    (teammate): UserRecord[] => (teammate ? [teammate] : []),
);
