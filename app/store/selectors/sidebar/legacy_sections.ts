import {getSortKeys, sortByKeys} from '@/model/channels/channel_order';
import {getUnreadChannelIds, type KeptChannel} from '@/store/selectors/channels/unread_counts';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getMyChannelMemberships} from '@/store/selectors/current';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {
    type GetChannels,
    getDirectChannels,
    getFavoriteChannels,
    getPrivateChannels,
    getPublicChannels,
    getUnreadChannels,
} from './sidebar_channels';

/*
 * Sorted lists of channel ids for the sections of the older sidebar. The newer one, which has categories, uses only the
 * list of the unread channels.
 */

type SectionArgs = [
    kept?: KeptChannel,
    unreadsAtTop?: boolean,
    favoritesAtTop?: boolean,
    /** "recent", or else by name. */
    sorting?: string,
];
export type GetIds = (state: GlobalState, ...args: SectionArgs) => string[];

/** Sorts again only when the sort keys have changed. Most new posts don't change the order. */
const sorted = (getChannels: GetChannels, defaultSorting = 'alpha', mentionsFirst = false): GetIds =>
    createIdsSelector(
        [
            createIdsSelector(
                [
                    getChannels,
                    getMyChannelMemberships,
                    getLastPostPerChannel,
                    (_state: GlobalState, ...[, , , sorting = defaultSorting]: SectionArgs) => sorting,
                    (_state: GlobalState, kept?: KeptChannel) => (kept?.hadMentions ? kept.id : undefined),
                    isCollapsedThreadsEnabled,
                ],
                (channels, memberships, lastPosts, sorting, keptMentionId, collapsedThreads) =>
                    getSortKeys(channels, {
                        memberships,
                        lastPosts,
                        sorting,
                        mentionsFirst,
                        keptMentionId,
                        collapsedThreads,
                    }),
            ),
            (state: GlobalState) => getCurrentUserLocale(state),
        ],
        sortByKeys,
    );

const getFavoriteIds = createIdsSelector([getFavoriteChannels], channels => channels.map(byId));

/** Removes the unread and the favourite channels from a list, if the sidebar has sections for them. */
export function filterChannels(
    unreadIds: string[],
    favoriteIds: string[],
    channelIds: string[],
    unreadsAtTop: boolean,
    favoritesAtTop: boolean,
): string[] {
    const idsAtTop = new Set([...(unreadsAtTop ? unreadIds : []), ...(favoritesAtTop ? favoriteIds : [])]);
    return channelIds.filter(id => !idsAtTop.has(id));
}

/** The channels of a section, without those that a section above it lists. */
const section = (getChannels: GetChannels): GetIds =>
    createIdsSelector(
        [
            getUnreadChannelIds,
            getFavoriteIds,
            sorted(getChannels),
            (_state: GlobalState, ...[, unreadsAtTop = true]: SectionArgs) => unreadsAtTop,
            (_state: GlobalState, ...[, , favoritesAtTop = true]: SectionArgs) => favoritesAtTop,
        ],
        filterChannels,
    );

/*
 * These leave out the unread and the favorite channels, unless an argument says that they have no section of their own.
 */
export const getSortedPublicChannelIds = section(getPublicChannels);
export const getSortedPrivateChannelIds = section(getPrivateChannels);
export const getSortedDirectChannelIds = section(getDirectChannels);
export const getAllSortedChannelIds = section(
    createIdsSelector([getPublicChannels, getPrivateChannels, getDirectChannels], (...lists) => lists.flat()),
);

const getSortedFavoriteIds = section(getFavoriteChannels);

/** Leaves out the unread channels, unless they have no section of their own. */
export const getSortedFavoriteChannelIds: GetIds = (state, kept, unreadsAtTop, _favoritesAtTop, sorting) =>
    getSortedFavoriteIds(state, kept, unreadsAtTop, false, sorting);

/** Lists the channels with mentions first. Sorts by activity unless an argument says otherwise. */
export const getSortedUnreadChannelIds = sorted(getUnreadChannels, 'recent', true);

const SECTIONS = {
    unreads: {name: 'UNREADS', getIds: getSortedUnreadChannelIds},
    favorite: {name: 'FAVORITE CHANNELS', getIds: getSortedFavoriteChannelIds},
    public: {name: 'PUBLIC CHANNELS', getIds: getSortedPublicChannelIds},
    private: {name: 'PRIVATE CHANNELS', getIds: getSortedPrivateChannelIds},
    direct: {name: 'DIRECT MESSAGES', getIds: getSortedDirectChannelIds},
    alpha: {name: 'CHANNELS', getIds: getAllSortedChannelIds},
    recent: {name: 'RECENT ACTIVITY', getIds: getAllSortedChannelIds},
};

type SectionType = keyof typeof SECTIONS;

export interface SidebarSection {
    type: SectionType;
    name: string;
    items: string[];
}

interface SectionOptions {
    /** "by_type", or else one section for all channels. */
    grouping?: string;
    sorting?: string;
    unreadsAtTop?: boolean;
    favoritesAtTop?: boolean;
}

function buildSections(
    state: GlobalState,
    kept?: KeptChannel,
    {grouping, sorting, unreadsAtTop = true, favoritesAtTop = true}: SectionOptions = {},
): SidebarSection[] {
    const allChannels: SectionType = sorting === 'recent' ? 'recent' : 'alpha';
    const types: SectionType[] = grouping === 'by_type' ? ['public', 'private', 'direct'] : [allChannels];
    if (favoritesAtTop) {
        types.unshift('favorite');
    }
    if (unreadsAtTop) {
        types.unshift('unreads');
    }
    return types.map(type => {
        const {name, getIds} = SECTIONS[type];
        return {type, name, items: getIds(state, kept, unreadsAtTop, favoritesAtTop, sorting)};
    });
}

/**
 * The sections of the sidebar with their channel ids, also those without channels. Stays the same object until a
 * section changes.
 */
export const getOrderedChannelIds = createIdsSelector([buildSections], sections => sections, {
    // The input is a new list each time.
    devModeChecks: {inputStabilityCheck: 'never'},
});
