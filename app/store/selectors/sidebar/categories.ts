import {findChannels, isFavoriteChannel} from '@/model/channels/channels';
import type {CategoryType, ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import {CategoryTypes} from '@/model/sidebar/constants';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {makeFilterAndSortChannelsForCategory} from './category_channels';
import {shouldShowLegacySidebar} from './should_show_legacy_sidebar';

/* The categories of the sidebar and the channels that each of them shows. */

type Category = ChannelCategoryRecord;

export const getAllCategoriesByIds = (state: GlobalState) => state.entities.channelCategories.byId;

export const getCategory = (state: GlobalState, categoryId: string): Category | undefined =>
    getAllCategoriesByIds(state)[categoryId];

/** The stored categories of all teams that pass a test. Those of one team are in the order of its sidebar. */
export const getCategoriesWhere = (state: GlobalState, test: (category: Category) => boolean): Category[] =>
    Object.values(getAllCategoriesByIds(state))
        .filter(category => category !== undefined)
        .filter(test);

export const getCategoryWhere = (state: GlobalState, test: (category: Category) => boolean): Category | undefined =>
    getCategoriesWhere(state, test)[0];

export const getCategoryInTeamByType = (
    state: GlobalState,
    teamId: string,
    categoryType: CategoryType,
): Category | undefined => getCategoryWhere(state, ({team_id, type}) => team_id === teamId && type === categoryType);

/**
 * Whether the channel is a favorite in the current team. Each team has its own favorites among the conversations, but the
 * preference is shared.
 */
export function isFavoriteInCurrentTeam(state: GlobalState, channelId: string): boolean {
    const favorites = shouldShowLegacySidebar(state)
        ? undefined
        : getCategoryInTeamByType(state, getCurrentTeamId(state), CategoryTypes.FAVORITES);
    return favorites
        ? favorites.channel_ids.includes(channelId)
        : isFavoriteChannel(getMyPreferences(state), channelId);
}

type ForCategory<Result> = (state: GlobalState, category: Category) => Result;

export const makeGetChannelsForCategory = (): ForCategory<ChannelRecord[]> => {
    const getStored = createIdsSelector([getAllChannels, (_state: GlobalState, ids: string[]) => ids], findChannels);
    const filterAndSort = makeFilterAndSortChannelsForCategory();
    return (state, category) => filterAndSort(state, getStored(state, category.channel_ids), category);
};

/** Creates a selector for the ids of the channels that a category shows, in their order. */
export const makeGetChannelIdsForCategory = (): ForCategory<string[]> =>
    createIdsSelector([makeGetChannelsForCategory()], channels => channels.map(byId));

/** One selector for all categories, which memoises the last result of each. */
export function forEachCategory<Result>(make: () => ForCategory<Result>): ForCategory<Result> {
    const selectors = new Map<string, ForCategory<Result>>();
    return (state, category) => {
        const select = selectors.get(category.id) ?? make();
        selectors.set(category.id, select);
        return select(state, category);
    };
}

const getShownCategory = forEachCategory(() =>
    createSelector(
        [(_state: GlobalState, category: Category) => category, makeGetChannelIdsForCategory()],
        (category, channel_ids): Category => ({...category, channel_ids}),
    ),
);

/** The current team's categories, each with only the channels that it shows. */
export const getCategoriesWithFilteredChannelIds = createIdsSelector(
    [
        (state: GlobalState) => {
            const teamId = getCurrentTeamId(state);
            return getCategoriesWhere(state, ({team_id}) => team_id === teamId).map(category =>
                getShownCategory(state, category),
            );
        },
    ],
    categories => categories,
    // The input is a new list each time. The selector returns the previous one while the content is the same.
    {devModeChecks: {inputStabilityCheck: 'never'}},
);
