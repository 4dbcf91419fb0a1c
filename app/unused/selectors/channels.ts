import {isArchivedChannel, isDefault, isFavoriteChannel, isGroupChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord, ChannelView} from '@/model/channels/types';
import {findPost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getAllDirectChannels, getChannelsNameMapInTeam} from '@/store/selectors/channels/channel_lists';
import {canManageMembers} from '@/store/selectors/channels/channel_permissions';
import {getAllChannels, getChannel, getStoredChannel} from '@/store/selectors/channels/channels';
import {getDefaultChannelForTeams} from '@/store/selectors/channels/default_channel';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUserId,
    getMyChannelMemberships,
    getUsers,
} from '@/store/selectors/current';
import {getAllPosts} from '@/store/selectors/posts/posts';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';

/** The loaded memberships of all users, by channel id and user id. */
export const getChannelMembersInChannels = (state: GlobalState): ById<ById<ChannelMemberRecord>> =>
    state.entities.channels.membersInChannel;

/** The group channels, which are conversations of several users. Not related to groups of users. */
export const getGroupChannels = createIdsSelector([getAllDirectChannels], channels => channels.filter(isGroupChannel));

/** The group channels with the profiles of their other members. */
export const getChannelsWithUserProfiles = createIdsSelector(
    [getGroupChannels, getUserIdsInChannels, getUsers, getCurrentUserId],
    (channels, members, users, currentUserId): ChannelView[] =>
        channels.map(channel => ({
            ...channel,
            profiles: [...(members[channel.id] ?? [])].flatMap(id =>
                id === currentUserId ? [] : (users.get(id) ?? []),
            ),
        })),
);

/**
 * Returns the display name that the server has sent for a channel, or an empty text if the channel is not stored. For
 * direct channels, this is not the name of the other user.
 */
export const getChannelNameForSearchAutocomplete = (state: GlobalState, channelId: string): string =>
    getStoredChannel(state, channelId)?.display_name ?? '';

export const getChannelsNameMapInCurrentTeam = (state: GlobalState): ById<ChannelRecord> =>
    getChannelsNameMapInTeam(state, getCurrentTeamId(state));

/** Creates a selector for one channel by `{id}`. */
export const makeGetChannel =
    () =>
    (state: GlobalState, {id}: {id: string}) =>
        getChannel(state, id);

/**
 * Creates a selector for the channels with the given ids. Unknown ids give `undefined`. Unlike `makeGetChannel`, it
 * doesn't name direct and group channels after their members.
 */
export const makeGetChannelsForIds = () =>
    createIdsSelector(
        [getAllChannels, (_state: GlobalState, ids?: string[]) => ids],
        (stored, ids = []): Array<ChannelRecord | undefined> => ids.map(id => stored[id]),
    );

/**
 * Creates a selector that keeps the ids of posts for which the predicate is true. Drops posts that are not stored, or
 * whose channel is not.
 */
export function filterPostIds(predicate: (channel: ChannelRecord, post: PostRecord) => boolean) {
    if (typeof predicate !== 'function') {
        throw new TypeError(`${predicate} is not a function`);
    }
    return createIdsSelector(
        [getAllPosts, getAllChannels, (_state: GlobalState, postIds: string[]) => postIds],
        (posts, stored, postIds) =>
            postIds.filter(id => {
                const post = findPost(posts, id);
                const channel = stored[post?.channel_id ?? ''];
                return post !== undefined && channel !== undefined && predicate(channel, post);
            }),
    );
}

/**
 * Whether the user is permitted to add or remove members in at least one of their channels in the current team. Default
 * and archived channels count, too.
 */
export const canManageAnyChannelMembersInCurrentTeam = (state: GlobalState): boolean =>
    Object.keys(getMyChannelMemberships(state)).some(id => {
        const channel = getStoredChannel(state, id);
        return channel?.team_id === getCurrentTeamId(state) && canManageMembers(state, channel);
    });

/** The default channel of the current team. */
export const getDefaultChannel = (state: GlobalState): ChannelRecord | undefined =>
    getDefaultChannelForTeams(state)[getCurrentTeamId(state)];

/** The loaded memberships of the current channel by user id. Undefined if there are none. */
export const getMembersInCurrentChannel = (state: GlobalState): ById<ChannelMemberRecord> | undefined =>
    getChannelMembersInChannels(state)[getCurrentChannelId(state)];

export const isCurrentChannelFavorite = (state: GlobalState): boolean =>
    isFavoriteChannel(getMyPreferences(state), getCurrentChannelId(state));

/** False while the channel is not loaded. */
const isCurrentChannel = (test: (channel: ChannelRecord) => boolean) => (state: GlobalState) => {
    const channel = getStoredChannel(state, getCurrentChannelId(state));
    return channel !== undefined && test(channel);
};

export const isCurrentChannelArchived = isCurrentChannel(isArchivedChannel);
/** Whether the current channel is the team's main channel, which all members join automatically. */
export const isCurrentChannelDefault = isCurrentChannel(isDefault);
