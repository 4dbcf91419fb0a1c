import type {KeptChannel} from '@/store/selectors/channels/unread_counts';
import {
    type GetIds,
    getAllSortedChannelIds,
    getSortedDirectChannelIds,
    getSortedFavoriteChannelIds,
    getSortedPrivateChannelIds,
    getSortedPublicChannelIds,
    getSortedUnreadChannelIds,
} from '@/store/selectors/sidebar/legacy_sections';
import type {GlobalState} from '@/store/state';

/* The sections of the sidebar, including channels that other sections list as well. */

const withUnreads =
    (getIds: GetIds): GetIds =>
    (state, kept, _unreadsAtTop, favoritesAtTop, sorting) =>
        getIds(state, kept, false, favoritesAtTop, sorting);

const withUnreadsAndFavorites =
    (getIds: GetIds): GetIds =>
    (state, kept, _unreadsAtTop, _favoritesAtTop, sorting) =>
        getIds(state, kept, false, false, sorting);

/* These include the unread and the favorite channels. */
export const getPublicChannelIds = withUnreadsAndFavorites(getSortedPublicChannelIds);
export const getPrivateChannelIds = withUnreadsAndFavorites(getSortedPrivateChannelIds);
export const getDirectChannelIds = withUnreadsAndFavorites(getSortedDirectChannelIds);
export const getAllChannelIds = withUnreadsAndFavorites(getAllSortedChannelIds);
export const getFavoriteChannelIds = withUnreadsAndFavorites(getSortedFavoriteChannelIds);

/* These include the unread channels. The favorite ones are left out if they have a section of their own. */
export const getSortedPublicChannelWithUnreadsIds = withUnreads(getSortedPublicChannelIds);
export const getSortedPrivateChannelWithUnreadsIds = withUnreads(getSortedPrivateChannelIds);
export const getSortedDirectChannelWithUnreadsIds = withUnreads(getSortedDirectChannelIds);
export const getSortedFavoriteChannelWithUnreadsIds = getFavoriteChannelIds;

/** The ids of the unread channels, those with mentions first, by name or, if `sorting` is "recent", by activity. */
export const getMapAndSortedUnreadChannelIds = (state: GlobalState, kept?: KeptChannel, sorting = 'alpha'): string[] =>
    getSortedUnreadChannelIds(state, kept, true, true, sorting);
