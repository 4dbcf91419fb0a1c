import {weakMapMemoize} from 'reselect';
import {getNameInLists} from '@/model/channels/channel_names';
import {getSortKeysByName, getSortKeysByRecency, type SortKeys, sortByKeys} from '@/model/channels/channel_order';
import {findChannels, getUserIdFromChannelName, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {CategoryType, ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import {isUnreadChannel} from '@/model/channels/unread_counts';
import {getPreferencesByCategory, Preferences} from '@/model/settings/preferences';
import {
    type GetViewedAt,
    limitConversations,
    removeArchived,
    removeClosed,
    removeUnread,
    type Viewer,
} from '@/model/sidebar/category_channels';
import {CategorySorting, CategoryTypes} from '@/model/sidebar/constants';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId, getCurrentUserId, getMyChannelMemberships, getUsers} from '@/store/selectors/current';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {
    getInt,
    getMyPreferences,
    getTeammateNameDisplaySetting,
    getVisibleGroupIds,
    getVisibleTeammate,
    isCollapsedThreadsEnabled,
} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';

/* The steps that turn all channels of a sidebar category into those that it shows. Each function creates a selector. */

type Select<Args extends unknown[] = []> = (
    state: GlobalState,
    channels: ChannelRecord[],
    ...args: Args
) => ChannelRecord[];

const channelsOf = (_state: GlobalState, channels: ChannelRecord[]) => channels;

const getUnreadIds = createIdsSelector(
    [getAllChannels, getMyChannelMemberships, isCollapsedThreadsEnabled],
    (channels, memberships, collapsedThreads) =>
        findChannels(channels, Object.keys(memberships))
            .filter(channel => isUnreadChannel(memberships, channel, collapsedThreads))
            .map(byId),
);

export const getViewer = createSelector(
    [getCurrentUserId, getUsers, getCurrentChannelId, getUnreadIds, getVisibleTeammate, getVisibleGroupIds],
    (userId, users, currentChannelId, unreadIds, teammateIds, groupIds): Viewer => ({
        userId,
        users,
        currentChannelId,
        unreadIds: new Set(unreadIds),
        wantedIds: new Set([...teammateIds, ...groupIds]),
    }),
);

/** Channel id to when the user opened or last viewed it, by the preferences. */
const getOpenedAt = createSelector([getMyPreferences], preferences => {
    const times = new Map<string, number>();
    for (const category of [
        Preferences.CATEGORY_CHANNEL_OPEN_TIME,
        Preferences.CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME,
    ]) {
        for (const [channelId, {value}] of getPreferencesByCategory(preferences, category)) {
            times.set(channelId, Math.max(times.get(channelId) ?? 0, Number.parseInt(value, 10) || 0));
        }
    }
    return times;
});

/** Drops archived channels, except for the current one. */
export const makeFilterArchivedChannels = (): Select => createIdsSelector([channelsOf, getViewer], removeArchived);

/** Drops conversations that the user has closed, unless they are unread or current. */
export const makeFilterManuallyClosedDMs = (): Select => createIdsSelector([channelsOf, getViewer], removeClosed);

const getLastViewedAt = createSelector(
    [getMyChannelMemberships, getOpenedAt],
    (memberships, openedAt): GetViewedAt =>
        id =>
            memberships[id] && Math.max(memberships[id].last_viewed_at || 0, openedAt.get(id) ?? 0),
);

const DEFAULT_CONVERSATION_LIMIT = 20;

const getConversationLimit = (state: GlobalState): number =>
    getInt(state, Preferences.CATEGORY_SIDEBAR_SETTINGS, Preferences.LIMIT_VISIBLE_DMS_GMS, DEFAULT_CONVERSATION_LIMIT);

/**
 * The conversations whose members are not loaded, of as many as the sidebar shows. Categories leave out a direct channel
 * with an unknown teammate.
 */
export function getConversationsWithoutMembers(state: GlobalState, channels: ChannelRecord[]): ChannelRecord[] {
    const viewer = getViewer(state);
    const getViewedAt = getLastViewedAt(state);
    const members = getUserIdsInChannels(state);
    const hasMembers = (channel: ChannelRecord) =>
        isDirectChannel(channel)
            ? viewer.users.get(getUserIdFromChannelName(viewer.userId, channel.name)) !== undefined
            : (members[channel.id]?.size ?? 0) > 1;
    return removeClosed(channels.filter(isConversation), viewer)
        .toSorted((a, b) => (getViewedAt(b.id) ?? 0) - (getViewedAt(a.id) ?? 0))
        .slice(0, getConversationLimit(state))
        .filter(channel => !hasMembers(channel));
}

/** Applies a filter to the category of direct messages alone. */
export const inDirectMessages =
    (filter: Select): Select<[CategoryType]> =>
    (state, channels, type) =>
        type === CategoryTypes.DIRECT_MESSAGES ? filter(state, channels) : channels;

/**
 * Limits the category of direct messages to the number of conversations that the user has chosen, or to that of the
 * unread ones if it is higher. Drops read ones whose teammate is not loaded, or was deactivated after the last view.
 */
export const makeFilterAutoclosedDMs = () =>
    inDirectMessages(
        createIdsSelector([channelsOf, getConversationLimit, getViewer, getLastViewedAt], limitConversations),
    );

/** Drops unread channels, which the sidebar lists in a group of their own. */
export const makeFilterUnreadChannels = (): Select => createIdsSelector([channelsOf, getViewer], removeUnread);

/** Sorts again only when the sort keys have changed. Most new posts don't change the order. */
function sortedBy(getKeys: (state: GlobalState, channels: ChannelRecord[]) => SortKeys[]): Select {
    const getIds = createSelector([getKeys, (state: GlobalState) => getCurrentUserLocale(state)], sortByKeys);
    return createSelector([channelsOf, getIds], (channels, ids) =>
        findChannels(Object.fromEntries(channels.map(channel => [channel.id, channel])), ids),
    );
}

type GetName = (channel: ChannelRecord) => string;

const getDisplayName: GetName = channel => channel.display_name;

/** Names direct and group channels after their members, as the sidebar does. */
const getNaming = createSelector(
    [getCurrentUserId, getUsers, getUserIdsInChannels, getTeammateNameDisplaySetting],
    (currentUserId, profiles, profilesInChannel, nameDisplay): GetName =>
        weakMapMemoize(channel => getNameInLists({currentUserId, profiles, profilesInChannel}, nameDisplay, channel)),
);

const makeSortByName = (getNameOf: (state: GlobalState) => GetName): Select =>
    sortedBy(createIdsSelector([channelsOf, getMyChannelMemberships, getNameOf], getSortKeysByName));

/** Sorts by display name, with muted channels last. */
export const makeSortChannelsByName = () => makeSortByName(() => getDisplayName);
/** Like `makeSortChannelsByName`, but sorts direct and group channels by the names of their members. */
export const makeSortChannelsByNameWithDMs = () => makeSortByName(getNaming);
/** Sorts by latest activity. Muted channels are not put last. */
export const makeSortChannelsByRecency = () =>
    sortedBy(createIdsSelector([channelsOf, getLastPostPerChannel], getSortKeysByRecency));

/** Sorts by the setting of the category. Keeps the given order if the user sorts it by hand. */
export const makeSortChannels = (): Select<[ChannelCategoryRecord]> => {
    const byName = makeSortChannelsByName();
    const byNameWithDMs = makeSortChannelsByNameWithDMs();
    const byRecency = makeSortChannelsByRecency();
    return (state, channels, {sorting}) => {
        switch (sorting) {
            case CategorySorting.Recency:
                return byRecency(state, channels);
            case CategorySorting.Alphabetical:
            case CategorySorting.Default:
                return channels.some(isConversation) ? byNameWithDMs(state, channels) : byName(state, channels);
            default:
                return channels;
        }
    };
};

/** Applies these steps to the channels of a category. */
export const makeFilterAndSortChannelsForCategory = (): Select<[ChannelCategoryRecord]> => {
    const filterArchived = makeFilterArchivedChannels();
    const filterClosed = makeFilterManuallyClosedDMs();
    const limit = makeFilterAutoclosedDMs();
    const sort = makeSortChannels();
    const filterUnread = makeFilterUnreadChannels();
    return (state, channels, category) => {
        const open = filterClosed(state, filterArchived(state, channels));
        return filterUnread(state, sort(state, limit(state, open, category.type), category));
    };
};
