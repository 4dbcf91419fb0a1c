import {sortChannelsByDisplayName} from '@/model/channels/channel_order';
import {findChannels, isDefault} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Permissions} from '@/model/roles/permissions';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {getCurrentChannelId, getMyChannelMemberships} from '@/store/selectors/current';
import {createSelector} from '@/store/selectors/memoize/create';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {getMyTeams} from '@/store/selectors/teams';
import {haveITeamPermission} from '@/store/selectors/users/roles';
import {isCurrentUserSystemAdmin} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';
import {isMinimumServerVersion} from '@/utils/version';
import {getChannelsNameMapInTeam} from './channel_lists';
import {getAllChannels, getChannelsInTeam, getStoredChannel} from './channels';

/* The channel that a team begins with, which servers can lock or hide, and the one to open in its place. */

type Channel = Pick<ChannelRecord, 'name'>;

const isRestricted = (state: GlobalState, channel: Channel | null | undefined, setting: string): boolean =>
    Boolean(channel && isDefault(channel)) && getConfig(state)[setting] === 'true' && !isCurrentUserSystemAdmin(state);

/** Later servers say so with permissions. */
export const isChannelReadOnly = (state: GlobalState, channel?: Channel | null): boolean =>
    isRestricted(state, channel, 'ExperimentalTownSquareIsReadOnly') &&
    !isMinimumServerVersion(getServerVersion(state), 6);

export const isChannelReadOnlyById = (state: GlobalState, channelId: string): boolean =>
    isChannelReadOnly(state, getStoredChannel(state, channelId));

export const isCurrentChannelReadOnly = (state: GlobalState): boolean =>
    isChannelReadOnlyById(state, getCurrentChannelId(state));

export const shouldHideDefaultChannel = (state: GlobalState, channel?: Channel | null): boolean =>
    isRestricted(state, channel, 'ExperimentalHideTownSquareinLHS');

/** By team id. */
export const getDefaultChannelForTeams = createSelector(
    [getAllChannels],
    (channels): ById<ChannelRecord> =>
        Object.fromEntries(
            Object.values(channels)
                .filter(isDefault)
                .map(channel => [channel.team_id, channel]),
        ),
);

/** By team id, the first of the user's channels by name. */
export const getMyFirstChannelForTeams = createSelector(
    [
        getAllChannels,
        getChannelsInTeam,
        getMyChannelMemberships,
        getMyTeams,
        (state: GlobalState) => getCurrentUserLocale(state),
    ],
    (channels, channelsInTeam, memberships, teams, locale): ById<ChannelRecord> =>
        Object.fromEntries(
            teams.flatMap(({id}) => {
                const [first] = findChannels(channels, channelsInTeam[id] ?? [])
                    .filter(channel => channel.id in memberships)
                    .sort((a, b) => sortChannelsByDisplayName(locale, a, b));
                return first ? [[id, first]] : [];
            }),
        ),
);

/** The name of the channel to open in a team when none is asked for. */
export function getRedirectChannelNameForTeam(state: GlobalState, teamId: string): string {
    const defaultChannel = getDefaultChannelForTeams(state)[teamId];
    const isOpen =
        (defaultChannel && defaultChannel.id in getMyChannelMemberships(state)) ||
        haveITeamPermission(state, {team: teamId, permission: Permissions.JOIN_PUBLIC_CHANNELS});
    return (!isOpen && getMyFirstChannelForTeams(state)[teamId]?.name) || General.DEFAULT_CHANNEL;
}

/** That channel, or any of the team when the store lacks it. */
export function getRedirectChannelForTeam(state: GlobalState, teamId: string): ChannelRecord | undefined {
    const channels = getChannelsNameMapInTeam(state, teamId);
    return channels[getRedirectChannelNameForTeam(state, teamId)] ?? Object.values(channels)[0];
}
