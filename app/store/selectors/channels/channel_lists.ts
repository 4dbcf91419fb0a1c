import {completeDirectChannelInfo, type KnownUsers} from '@/model/channels/channel_names';
import {getSortKeys, sortByKeys} from '@/model/channels/channel_order';
import {findChannels, isArchivedChannel, isOpenChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord, ChannelView} from '@/model/channels/types';
import {buildDisplayableChannelListWithUnreadSection} from '@/model/sidebar/channel_sections';
import {getConfig} from '@/store/selectors/config';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUserId,
    getMyChannelMemberships,
    getUsers,
} from '@/store/selectors/current';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {
    getMyPreferences,
    getTeammateNameDisplaySetting,
    isCollapsedThreadsEnabled,
} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels, getUserStatuses} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';
import {getAllChannels, getChannelsInTeam, getMyChannelMember, getStoredChannel} from './channels';

/*
 * Lists of stored channels: those of the current team, also without a membership, and the direct and group channels,
 * which every team shows.
 */

const NO_IDS = new Set<string>();

/** The ids of the direct and group channels. */
export const getDirectChannelsSet = (state: GlobalState): Set<string> => getChannelsInTeam(state)[''] ?? NO_IDS;
export const getChannelSetInCurrentTeam = (state: GlobalState): Set<string> | undefined =>
    getChannelsInTeam(state)[getCurrentTeamId(state)];

export const getAllDirectChannelIds = createIdsSelector([getDirectChannelsSet], ids => [...ids]);
/** The direct and group channels. Stays the same object when a post arrives in another channel. */
export const getStoredConversations = createIdsSelector([getAllChannels, getAllDirectChannelIds], findChannels);
export const getChannelIdsInCurrentTeam = createIdsSelector([getChannelSetInCurrentTeam], (ids = NO_IDS) => [...ids]);
/** The ids of the current team's channels, and of the direct and group channels. */
export const getChannelIdsForCurrentTeam = createIdsSelector(
    [getChannelIdsInCurrentTeam, getAllDirectChannelIds],
    (ofTeam, direct) => [...ofTeam, ...direct],
);

export interface ChannelWithMember {
    channel: ChannelRecord;
    member: ChannelMemberRecord;
}

/** Returns a channel with the user's membership. Undefined if the user is not a member. */
export function getMyChannelWithMember(state: GlobalState, channelId: string): ChannelWithMember | undefined {
    const channel = getStoredChannel(state, channelId);
    const member = getMyChannelMember(state, channelId);
    return channel && member && {channel, member};
}

/** The user's channels among `getChannelIdsForCurrentTeam`, with the memberships. */
export const getMyChannelsWithMembers = createSelector(
    [getChannelIdsForCurrentTeam, getAllChannels, getMyChannelMemberships],
    (ids, channels, memberships) => {
        const mine: ChannelWithMember[] = [];
        for (const id of ids) {
            const channel = channels[id];
            const member = memberships[id];
            if (channel && member) {
                mine.push({channel, member});
            }
        }
        return mine;
    },
);

/** Sorted by name. Sorts again only when a channel is added, removed or renamed. */
const getSortedIdsInCurrentTeam = createIdsSelector(
    [
        createIdsSelector([getAllChannels, getChannelIdsInCurrentTeam], (channels, ids) =>
            getSortKeys(findChannels(channels, ids)),
        ),
        (state: GlobalState) => getCurrentUserLocale(state),
    ],
    sortByKeys,
);

/** The stored channels of the current team, sorted by name, also those that the user is not a member of. */
export const getChannelsInCurrentTeam = createIdsSelector([getAllChannels, getSortedIdsInCurrentTeam], findChannels);

/** The channels of a team by their name in URLs. The empty team id gives the direct and group channels. */
export const getChannelsNameMapInTeam = createSelector(
    [getAllChannels, (state: GlobalState, teamId: string) => getChannelsInTeam(state)[teamId]],
    (channels, ids = NO_IDS) => {
        // Without a prototype, so that a link to "constructor" finds no channel.
        const byName: ById<ChannelRecord> = Object.create(null);
        for (const channel of findChannels(channels, ids)) {
            byName[channel.name] = channel;
        }
        return byName;
    },
);

/** The users that direct and group channels are named after. */
const getKnownUsers = createSelector(
    [getCurrentUserId, getUsers, getUserStatuses, getUserIdsInChannels],
    (currentUserId, profiles, statuses, profilesInChannel): KnownUsers => ({
        currentUserId,
        profiles,
        statuses,
        profilesInChannel,
    }),
);

/** The direct and group channels, named after their members. */
export const getAllDirectChannels = createIdsSelector(
    [getAllChannels, getDirectChannelsSet, getKnownUsers, getTeammateNameDisplaySetting],
    (channels, ids, users, nameDisplay): ChannelView[] =>
        findChannels(channels, ids).map(channel => completeDirectChannelInfo(users, nameDisplay, channel)),
);

/** The user's channels in the current team, followed by the direct and group channels. Includes archived ones. */
export const getMyChannels = createIdsSelector(
    [getChannelsInCurrentTeam, getAllDirectChannels, getMyChannelMemberships],
    (ofTeam, direct, memberships): ChannelView[] => [...ofTeam, ...direct].filter(({id}) => id in memberships),
);

/**
 * The stored public channels of the current team that the user is not a member of. Includes archived ones, unless the
 * second argument is false.
 */
export const getOtherChannels = createIdsSelector(
    [
        getChannelsInCurrentTeam,
        getMyChannelMemberships,
        (_state: GlobalState, includeArchived = true) => includeArchived,
    ],
    (channels, memberships, includeArchived) =>
        channels.filter(
            channel =>
                isOpenChannel(channel) &&
                !(channel.id in memberships) &&
                (includeArchived || !isArchivedChannel(channel)),
        ),
);

/** The archived channels of the current team that the user is a member of. */
export const getArchivedChannels = createIdsSelector(
    [getChannelsInCurrentTeam, getMyChannelMemberships],
    (channels, memberships) => channels.filter(channel => isArchivedChannel(channel) && channel.id in memberships),
);

const getMyChannelsWithCurrent = createIdsSelector([getMyChannels, getCurrentChannelId], (channels, currentChannelId) =>
    channels.map(channel => (channel.id === currentChannelId ? {...channel, isCurrent: true} : channel)),
);

/**
 * The user's channels in lists: unread, favorite, public, private, and direct and group channels. Leaves out archived
 * channels and hidden conversations.
 */
export const getChannelsWithUnreadSection = createIdsSelector(
    [
        getKnownUsers,
        getMyChannelsWithCurrent,
        getMyChannelMemberships,
        getConfig,
        getMyPreferences,
        getTeammateNameDisplaySetting,
        getLastPostPerChannel,
        isCollapsedThreadsEnabled,
    ],
    (users, channels, memberships, config, preferences, teammateNameDisplay, lastPosts, collapsedThreads) =>
        buildDisplayableChannelListWithUnreadSection(channels, {
            users,
            memberships,
            config,
            preferences,
            teammateNameDisplay,
            lastPosts,
            collapsedThreads,
        }),
);
