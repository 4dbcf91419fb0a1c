import {sortChannelsByDisplayName} from '@/model/channels/channel_order';
import {
    findChannels,
    getUserIdFromChannelName,
    isArchivedChannel,
    isDefault,
    isDirectChannel,
    isGroupChannel,
} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Permissions} from '@/model/roles/permissions';
import {isGuestUser} from '@/model/roles/roles';
import {Preferences} from '@/model/settings/preferences';
import {isPreferenceOn} from '@/model/sidebar/conversations';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {createSelector} from '@/store/selectors/create_selector';
import {
    getCurrentChannelId,
    getCurrentUser,
    getCurrentUserId,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getMyTeams} from '@/store/selectors/teams';
import {haveITeamPermission} from '@/store/selectors/users/roles';
import {isCurrentUserSystemAdmin} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';
import {isMinimumServerVersion} from '@/utils/version';
import {canViewMyChannel} from './channel_browsing';
import {getChannelsNameMapInTeam} from './channel_lists';
import {getAllChannels, getStoredChannel} from './channels';

/* The default channel of a team, which servers can make read-only or hide, and the channel to open in a team. */

type Channel = Pick<ChannelRecord, 'name'>;

const isRestricted = (state: GlobalState, channel: Channel | null | undefined, setting: string): boolean =>
    Boolean(channel && isDefault(channel)) && getConfig(state)[setting] === 'true' && !isCurrentUserSystemAdmin(state);

/**
 * Whether the channel is the default one and a server setting keeps the user from posting there. False for system
 * administrators, and on servers since version 6, which use permissions instead.
 */
export const isChannelReadOnly = (state: GlobalState, channel?: Channel | null): boolean =>
    isRestricted(state, channel, 'ExperimentalTownSquareIsReadOnly') &&
    !isMinimumServerVersion(getServerVersion(state), 6);

export const isChannelReadOnlyById = (state: GlobalState, channelId: string): boolean =>
    isChannelReadOnly(state, getStoredChannel(state, channelId));

export const isCurrentChannelReadOnly = (state: GlobalState): boolean =>
    isChannelReadOnlyById(state, getCurrentChannelId(state));

/** Whether the channel is the default one and the server hides it in the sidebar. False for system administrators. */
export const shouldHideDefaultChannel = (state: GlobalState, channel?: Channel | null): boolean =>
    isRestricted(state, channel, 'ExperimentalHideTownSquareinLHS');

/** The default channels by team id. */
export const getDefaultChannelForTeams = createSelector(
    [getAllChannels],
    (channels): ById<ChannelRecord> =>
        Object.fromEntries(
            Object.values(channels)
                .filter(isDefault)
                .map(channel => [channel.team_id, channel]),
        ),
);

const getMyLiveChannels = createSelector([getAllChannels, getMyChannelMemberships], (channels, memberships) =>
    findChannels(channels, Object.keys(memberships)).filter(channel => !isArchivedChannel(channel)),
);

/** The user's first channel in each team, sorted by name, by team id. Leaves out archived channels. */
export const getMyFirstChannelForTeams = createSelector(
    [getMyLiveChannels, getMyTeams, (state: GlobalState) => getCurrentUserLocale(state)],
    (mine, teams, locale): ById<ChannelRecord> =>
        Object.fromEntries(
            teams.flatMap(({id}) => {
                const [first] = mine
                    .filter(({team_id}) => team_id === id)
                    .sort((a, b) => sortChannelsByDisplayName(locale, a, b));
                return first ? [[id, first]] : [];
            }),
        ),
);

/**
 * The name of the channel to open in a team by default: the user's first one if the default channel is closed to them.
 */
export function getRedirectChannelNameForTeam(state: GlobalState, teamId: string): string {
    const defaultChannel = getDefaultChannelForTeams(state)[teamId];
    const isOpen =
        (defaultChannel && defaultChannel.id in getMyChannelMemberships(state)) ||
        haveITeamPermission(state, {team: teamId, permission: Permissions.JOIN_PUBLIC_CHANNELS});
    return (!isOpen && getMyFirstChannelForTeams(state)[teamId]?.name) || General.DEFAULT_CHANNEL;
}

/**
 * The channel to open in a team by default, or any other channel of the team if that one is not stored. Undefined for a
 * guest without a channel.
 */
export function getRedirectChannelForTeam(state: GlobalState, teamId: string): ChannelRecord | undefined {
    const channels = getChannelsNameMapInTeam(state, teamId);
    const channel = channels[getRedirectChannelNameForTeam(state, teamId)] ?? Object.values(channels)[0];
    const isClosed = isGuestUser(getCurrentUser(state)) && !canViewMyChannel(state, channel?.id ?? '');
    return isClosed ? undefined : channel;
}

/**
 * Whether the user can go back to the channel in a team: one of its own, or a conversation that is not hidden. False for
 * an archived channel, unless the server lets users view these.
 */
export function isChannelShownInTeam(state: GlobalState, teamId: string, channelId: string): boolean {
    const channel = getStoredChannel(state, channelId);
    if (!channel || !canViewMyChannel(state, channelId)) {
        return false;
    }
    const preferences = getMyPreferences(state);
    if (isDirectChannel(channel)) {
        const teammateId = getUserIdFromChannelName(getCurrentUserId(state), channel.name);
        return isPreferenceOn(preferences, Preferences.CATEGORY_DIRECT_CHANNEL_SHOW, teammateId);
    }
    return isGroupChannel(channel)
        ? isPreferenceOn(preferences, Preferences.CATEGORY_GROUP_CHANNEL_SHOW, channelId)
        : channel.team_id === teamId;
}

/** The channel to open in a team: the one viewed last, or the default one if the sidebar no longer shows that. */
export function lastChannelIdForTeam(state: GlobalState, teamId: string): string {
    const lastId = state.views.team.lastChannelForTeam[teamId]?.[0] ?? '';
    return isChannelShownInTeam(state, teamId, lastId) ? lastId : (getRedirectChannelForTeam(state, teamId)?.id ?? '');
}
