/*
 * Builds the sidebar's sections in layers of memoized selectors. A list of channels is first
 * reduced to what decides its order, then sorted into ids, then stripped of the ids that a higher
 * section shows. `buildSections` picks the sections and asks each for its ids with the same
 * arguments, which travel unchanged down to the innermost selectors. The lists therefore agree on
 * which channels are unread or favourite.
 */
import {placesOf, sortPlaces} from '@/model/channels/channel_order';
import {getUnreadChannelIds, type KeptChannel} from '@/store/selectors/channels/unreads';
import {getMyChannelMemberships} from '@/store/selectors/current';
import {createIdsSelector, createListsSelector, createTableSelector} from '@/store/selectors/memoize/create';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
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

/* The sidebar's lists of channel ids, sorted and in sections. */

type SectionArgs = [
    kept?: KeptChannel,
    unreadsAtTop?: boolean,
    favoritesAtTop?: boolean,
    /** "recent"; any other is by name. */
    sorting?: string,
];
type GetIds = (state: GlobalState, ...args: SectionArgs) => string[];

/** With each post a channel changes, and seldom its place: only when that may have changed is the list sorted anew. */
const sorted = (getChannels: GetChannels, usualSorting = 'alpha', mentionsFirst = false): GetIds =>
    createListsSelector(
        [
            createListsSelector(
                [
                    getChannels,
                    getMyChannelMemberships,
                    getLastPostPerChannel,
                    (_state: GlobalState, ...[, , , sorting = usualSorting]: SectionArgs) => sorting,
                    () => mentionsFirst,
                ],
                placesOf,
            ),
            (state: GlobalState) => getCurrentUserLocale(state),
        ],
        sortPlaces,
    );

/**
 * Unsorted, because `filterChannels` only tests membership. The sorted favourites can't serve
 * here: they are built with `section`, which itself needs this list.
 */
const getFavoriteIds = createIdsSelector([getFavoriteChannels], channels => channels.map(byId));

/**
 * Keeps the order of `channelIds`, so filtering can follow sorting. For channels a, f, u with u
 * unread and f favourite, both flags give [a], and `withoutUnreads` alone gives [a, f].
 */
function filterChannels(
    unreadIds: string[],
    favoriteIds: string[],
    channelIds: string[],
    withoutUnreads: boolean,
    withoutFavorites: boolean,
): string[] {
    const left = new Set([...(withoutUnreads ? unreadIds : []), ...(withoutFavorites ? favoriteIds : [])]);
    return channelIds.filter(id => !left.has(id));
}

/** The channels of a section that stand in no section above it. */
const section = (getChannels: GetChannels): GetIds =>
    createListsSelector(
        [
            getUnreadChannelIds,
            getFavoriteIds,
            sorted(getChannels),
            (_state: GlobalState, ...[, unreadsAtTop = true]: SectionArgs) => unreadsAtTop,
            (_state: GlobalState, ...[, , favoritesAtTop = true]: SectionArgs) => favoritesAtTop,
        ],
        filterChannels,
    );

const getListedChannels = createIdsSelector([getPublicChannels, getPrivateChannels, getDirectChannels], (...lists) =>
    lists.flat(),
);
/**
 * One selector serves both `alpha` and `recent`, since these differ in heading only and the order
 * comes from the `sorting` argument.
 */
const getListedIds = section(getListedChannels);

const getSortedFavoriteIds = section(getFavoriteChannels);

/**
 * Passes false for favourites, or the section would remove its own channels and always be empty.
 * Unread favourites still move up, unless `unreadsAtTop` is false.
 */
export const getSortedFavoriteChannelIds: GetIds = (state, kept, unreadsAtTop, _favoritesAtTop, sorting) =>
    getSortedFavoriteIds(state, kept, unreadsAtTop, false, sorting);

/**
 * Doesn't go through `section`, as nothing stands above it. Without a `sorting` argument this list
 * is by activity while the others are by name.
 */
export const getSortedUnreadChannelIds = sorted(getUnreadChannels, 'recent', true);

/**
 * The selectors are created once, when the module loads. Creating them inside `buildSections`
 * would give each call an empty memo and sort everything again.
 */
const SECTIONS = {
    unreads: {name: 'UNREADS', getIds: getSortedUnreadChannelIds},
    favorite: {name: 'FAVORITE CHANNELS', getIds: getSortedFavoriteChannelIds},
    public: {name: 'PUBLIC CHANNELS', getIds: section(getPublicChannels)},
    private: {name: 'PRIVATE CHANNELS', getIds: section(getPrivateChannels)},
    direct: {name: 'DIRECT MESSAGES', getIds: section(getDirectChannels)},
    alpha: {name: 'CHANNELS', getIds: getListedIds},
    recent: {name: 'RECENT ACTIVITY', getIds: getListedIds},
};

type SectionType = keyof typeof SECTIONS;

export interface SidebarSection {
    type: SectionType;
    name: string;
    items: string[];
}

/**
 * Returns new objects on each call. Callers should read `getOrderedChannelIds`, which keeps the
 * previous result while the contents are equal.
 */
function buildSections(
    state: GlobalState,
    kept?: KeptChannel,
    grouping?: string,
    sorting?: string,
    unreadsAtTop = true,
    favoritesAtTop = true,
): SidebarSection[] {
    const together: SectionType = sorting === 'recent' ? 'recent' : 'alpha';
    const types: SectionType[] = grouping === 'by_type' ? ['public', 'private', 'direct'] : [together];
    // Favourites are put in front first and unreads second, so the unreads end up on top: unreads,
    // favorite, public, private, direct. The filters rely on this order, because favourites give
    // up their unread channels to the section above.
    if (favoritesAtTop) {
        types.unshift('favorite');
    }
    if (unreadsAtTop) {
        types.unshift('unreads');
    }
    return types.map(type => {
        const {name, getIds} = SECTIONS[type];
        // The flags that chose the sections must also reach each list. If a list were told of a
        // section that isn't shown, the channels it gave up would appear nowhere.
        return {type, name, items: getIds(state, kept, unreadsAtTop, favoritesAtTop, sorting)};
    });
}

/** The same sections as long as each holds the same channels. */
export const getOrderedChannelIds = createTableSelector([buildSections], sections => sections);
