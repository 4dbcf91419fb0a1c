/*
 * Selects the channels that the sidebar lists, starting from the user's memberships, preferences
 * and unread ids. Each exported list first picks its channels in an inner selector and then passes
 * them through `withSidebarNames`, so only the chosen ones are named. Conversations take two
 * steps: the ones the user chose, then those among them that haven't closed. Favourites build on
 * that result, so a conversation hidden there is hidden among the favourites too.
 */
import {completeDirectChannelDisplayName} from '@/model/channels/channel_names';
import {
    findChannels,
    getDirectChannelName,
    getUserIdFromChannelName,
    isArchivedChannel,
    isDirectChannel,
    isOpenChannel,
    isPrivateChannel,
} from '@/model/channels/channels';
import type {ChannelRecord, ChannelView} from '@/model/channels/types';
import {isAutoClosed} from '@/model/sidebar/conversations';
import {getMyChannelsWithMembers, getStoredConversations} from '@/store/selectors/channels/channel_lists';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getUnreadChannelIds, type KeptChannel} from '@/store/selectors/channels/unread_counts';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUser,
    getCurrentUserId,
    getMyChannelMemberships,
    getUsers,
} from '@/store/selectors/current';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {
    getFavoritesPreferences,
    getMyPreferences,
    getTeammateNameDisplaySetting,
    getVisibleGroupIds,
    getVisibleTeammate,
} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';

/*
 * The user's channels in the current team and conversations, by kind and unsorted. They include the favourite and the
 * unread ones, which `legacy_sections.ts` moves to sections of their own.
 */

export type GetChannels = (state: GlobalState, kept?: KeptChannel) => ChannelRecord[];

/** Gives the channels the names that the sidebar shows. Empty until the current user is known. */
export const withSidebarNames = (getChannels: GetChannels) =>
    createIdsSelector(
        [getChannels, getCurrentUser, getUsers, getUserIdsInChannels, getTeammateNameDisplaySetting],
        (channels, currentUser, users, members, nameDisplay): ChannelView[] =>
            currentUser
                ? channels.map(channel =>
                      completeDirectChannelDisplayName(
                          {currentUserId: currentUser.id, profiles: users, profilesInChannel: members},
                          nameDisplay,
                          channel,
                      ),
                  )
                : [],
    );

/**
 * Each call creates selectors with a memo of their own, so the public and the private list don't
 * displace each other's results.
 */
const myChannels = (isListed: (channel: ChannelRecord) => boolean) =>
    withSidebarNames(
        createIdsSelector([getMyChannelsWithMembers], mine => mine.map(({channel}) => channel).filter(isListed)),
    );

/* These include archived channels. `getChannelRow` hides them. */
export const getPublicChannels = myChannels(isOpenChannel);
export const getPrivateChannels = myChannels(isPrivateChannel);

/** The unread channels of the current team, unread conversations and the `kept` channel, without archived ones. */
export const getUnreadChannels = withSidebarNames(
    createIdsSelector([getAllChannels, getUnreadChannelIds], (channels, ids) =>
        findChannels(channels, ids).filter(channel => !isArchivedChannel(channel)),
    ),
);

/**
 * Finds the stored channels for two kinds of preference. Groups are chosen by channel id, but
 * direct channels by the teammate's user id, so those must be looked up by the name made from both
 * users' ids. For `me` and `ann` that is `ann__me`.
 */
const getChosenConversations = createIdsSelector(
    [getStoredConversations, getVisibleGroupIds, getVisibleTeammate, getCurrentUserId],
    (channels, groupIds, teammateIds, currentUserId) => {
        // The two maps spare a search through all conversations for each preference.
        const ofIds = new Map(channels.map(channel => [channel.id, channel]));
        const ofNames = new Map(channels.map(channel => [channel.name, channel]));
        // Groups come first, then direct channels, each in the order of its preferences. A
        // preference may name a conversation that isn't stored. Its lookup gives undefined, which
        // the filter drops before later code reads the channel's fields.
        return [
            ...groupIds.map(id => ofIds.get(id)),
            ...teammateIds.map(id => ofNames.get(getDirectChannelName(currentUserId, id))),
        ].filter(channel => channel !== undefined);
    },
);

/** The conversations that the user has opened, without those that closed by themselves. */
export const getDirectChannels = withSidebarNames(
    createIdsSelector(
        [
            getChosenConversations,
            getUsers,
            getCurrentUserId,
            getConfig,
            getMyPreferences,
            getLastPostPerChannel,
            getCurrentChannelId,
            getServerVersion,
        ],
        (channels, users, currentUserId, config, preferences, lastPosts, currentChannelId, serverVersion) => {
            // The time is read once, so all channels are judged against the same moment. It is no
            // input of the selector: the list is computed again when one of the inputs changes,
            // not because time has passed.
            const view = {config, preferences, currentChannelId, now: Date.now(), serverVersion};
            return channels.filter(channel => {
                const lastPostAt = lastPosts[channel.id]?.create_at;
                // Group channels have no teammate whose deactivation would close them.
                const teammate = users.get(getUserIdFromChannelName(currentUserId, channel.name));
                // Both times may be undefined: `lastPostAt` when no last post is known, and
                // `deactivatedAt` for groups and for teammates whose profile isn't loaded.
                return !isAutoClosed(channel, {lastPostAt, deactivatedAt: teammate?.delete_at}, view);
            });
        },
    ),
);

/** The favorite channels of the current team, and the favorites among `getDirectChannels`. */
export const getFavoriteChannels = withSidebarNames(
    createIdsSelector(
        [
            getFavoritesPreferences,
            getAllChannels,
            getMyChannelMemberships,
            getDirectChannels,
            getUsers,
            getCurrentUserId,
            getCurrentTeamId,
            getCurrentChannelId,
        ],
        (favorites, channels, memberships, conversations, users, currentUserId, currentTeamId, currentChannelId) => {
            // Holds what `getDirectChannels` kept, so marking a conversation as favourite doesn't
            // bring it back once it has closed.
            const shown = new Set(conversations.map(byId));
            // A direct channel also needs its teammate's profile to be loaded. A group passes by
            // being in `shown`, and a team's channel by belonging to the current team, so
            // favourites from another team stay out until the user switches to it.
            const isShown = (channel: ChannelRecord): boolean =>
                isDirectChannel(channel)
                    ? shown.has(channel.id) && users.has(getUserIdFromChannelName(currentUserId, channel.name))
                    : shown.has(channel.id) || channel.team_id === currentTeamId;
            // A favourite preference can outlast the membership, so membership is tested first. An
            // archived favourite stays only while it is open and drops out when the user moves to
            // another channel, which is why the current channel is an input.
            return findChannels(channels, favorites).filter(
                channel =>
                    channel.id in memberships &&
                    isShown(channel) &&
                    (!isArchivedChannel(channel) || channel.id === currentChannelId),
            );
        },
    ),
);
