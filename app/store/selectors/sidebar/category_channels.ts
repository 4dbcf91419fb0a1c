import {weakMapMemoize} from 'reselect';
import {getNameInLists} from '@/model/channels/channel_names';
import {type Place, placesByName, placesByRecency, sortPlaces} from '@/model/channels/channel_order';
import {findChannels, isConversation, isUnreadChannel} from '@/model/channels/channels';
import type {CategoryType, ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import {getPreferencesByCategory, Preferences} from '@/model/settings/preferences';
import {
    type Viewer,
    withinLimit,
    withoutArchived,
    withoutClosed,
    withoutUnread,
} from '@/model/sidebar/category_channels';
import {CategorySorting} from '@/model/sidebar/constants';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId, getMyChannelMemberships, getUsers} from '@/store/selectors/current';
import {createIdsSelector, createSelector, createTableSelector} from '@/store/selectors/memoize/create';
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

/* The way from all of a category's channels to those that it shows, step by step. */

type Select<Args extends unknown[] = []> = (
    state: GlobalState,
    channels: ChannelRecord[],
    ...args: Args
) => ChannelRecord[];

const channelsOf = (_state: GlobalState, channels: ChannelRecord[]) => channels;
const typeOf = (_state: GlobalState, _channels: ChannelRecord[], type: CategoryType) => type;

const getUnreadIds = createIdsSelector(
    [getAllChannels, getMyChannelMemberships, isCollapsedThreadsEnabled],
    (channels, memberships, collapsedThreads) =>
        findChannels(channels, Object.keys(memberships))
            .filter(channel => isUnreadChannel(memberships, channel, collapsedThreads))
            .map(byId),
);

const getViewer = createSelector(
    [getCurrentUserId, getUsers, getCurrentChannelId, getUnreadIds, getVisibleTeammate, getVisibleGroupIds],
    (userId, users, currentChannelId, unreadIds, teammateIds, groupIds): Viewer => ({
        userId,
        users,
        currentChannelId,
        unreadIds: new Set(unreadIds),
        wantedIds: new Set([...teammateIds, ...groupIds]),
    }),
);

/** When the user opened or last looked at channels, as far as preferences tell. */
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

export const makeFilterArchivedChannels = (): Select => createIdsSelector([channelsOf, getViewer], withoutArchived);

export const makeFilterManuallyClosedDMs = (): Select => createIdsSelector([channelsOf, getViewer], withoutClosed);

export const makeFilterAutoclosedDMs = (): Select<[CategoryType]> =>
    createIdsSelector(
        [
            channelsOf,
            typeOf,
            (state: GlobalState) =>
                getInt(state, Preferences.CATEGORY_SIDEBAR_SETTINGS, Preferences.LIMIT_VISIBLE_DMS_GMS, 20),
            getViewer,
            getMyChannelMemberships,
            getOpenedAt,
        ],
        withinLimit,
    );

export const makeFilterUnreadChannels = (): Select => createIdsSelector([channelsOf, getViewer], withoutUnread);

/** Sorts anew only when a channel's place may have changed, which it seldom does when a post arrives. */
function sortedBy(getPlaces: (state: GlobalState, channels: ChannelRecord[]) => Place[]): Select {
    const getIds = createSelector([getPlaces, (state: GlobalState) => getCurrentUserLocale(state)], sortPlaces);
    return createSelector([channelsOf, getIds], (channels, ids) =>
        findChannels(Object.fromEntries(channels.map(channel => [channel.id, channel])), ids),
    );
}

type GetName = (channel: ChannelRecord) => string;

const getDisplayName: GetName = channel => channel.display_name;

/** Direct and group channels are called by their members, as in the list itself. Whether these are there is all one. */
const getNaming = createSelector(
    [getCurrentUserId, getUsers, getUserIdsInChannels, getTeammateNameDisplaySetting],
    (currentUserId, profiles, profilesInChannel, nameDisplay): GetName =>
        weakMapMemoize(channel => getNameInLists({currentUserId, profiles, profilesInChannel}, nameDisplay, channel)),
);

const makeSortByName = (getNameOf: (state: GlobalState) => GetName): Select =>
    sortedBy(createTableSelector([channelsOf, getMyChannelMemberships, getNameOf], placesByName));

export const makeSortChannelsByName = () => makeSortByName(() => getDisplayName);
export const makeSortChannelsByNameWithDMs = () => makeSortByName(getNaming);
export const makeSortChannelsByRecency = () =>
    sortedBy(createTableSelector([channelsOf, getLastPostPerChannel], placesByRecency));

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
