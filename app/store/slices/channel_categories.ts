import type {ChannelCategoryRecord} from '@/model/channels/types';
import type {ChannelCategoriesState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, mapValues, merge, put, putAll, removeItem, sameContent} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface ChannelCategoryTypes {
    RECEIVED_CATEGORY: {data: ChannelCategoryRecord};
    RECEIVED_CATEGORIES: {data: ChannelCategoryRecord[]};
    /** Also removes the team's categories that are missing in `order`. */
    RECEIVED_CATEGORY_ORDER: {data: {teamId: string; order: string[]}};

    /* Unused: only app/unused dispatches these, if anything. */
    /** Removes a category, given by its id, from the order of its team. The next order removes the record. */
    CATEGORY_DELETED: {data: string};
}

type Categories = ChannelCategoriesState['byId'];

/** Merges received categories into the stored ones, which keep their collapsed flag that way. */
const mergeCategories = (categories: Categories, received: ChannelCategoryRecord[]): Categories =>
    received.reduce((next, category) => {
        const stored = next[category.id];
        const merged = {...stored, ...category};
        return sameContent(stored, merged) ? next : put(next, category.id, merged);
    }, categories);

const idsInTeam = (categories: Categories, teamId: string): string[] =>
    Object.keys(categories).filter(id => categories[id]?.team_id === teamId);

/** The categories of the sidebar, and their order in each team. */
export const channelCategories = combineReducers<ChannelCategoriesState>({
    byId: slice<Categories>(
        {},
        {
            RECEIVED_CATEGORIES: (categories, {data}) => mergeCategories(categories, data),
            RECEIVED_CATEGORY: (categories, {data}) => mergeCategories(categories, [data]),
            // An order from another device can belong to a team whose categories are not loaded.
            RECEIVED_CATEGORY_ORDER: (categories, {data: {teamId, order}}) => {
                if (!idsInTeam(categories, teamId).length) {
                    return categories;
                }
                const others = Object.entries(categories).filter(
                    ([, category]) => category && category.team_id !== teamId,
                );
                const next = Object.fromEntries([...others, ...order.map(id => [id, categories[id]])]);
                return sameContent(Object.keys(categories), Object.keys(next)) ? categories : next;
            },
            LEAVE_CHANNEL: (categories, {data}) =>
                mapValues(
                    categories,
                    category => category && merge(category, {channel_ids: removeItem(category.channel_ids, data.id)}),
                ),
            LEAVE_TEAM: (categories, {data}) =>
                data ? drop(categories, ...idsInTeam(categories, data.id)) : categories,
        },
    ),
    orderByTeam: slice<ById<string[]>>(
        {},
        {
            RECEIVED_CATEGORY_ORDER: (teams, {data}) => putAll(teams, [data.order], () => data.teamId),
            CATEGORY_DELETED: (teams, {data}) => mapValues(teams, order => removeItem(order, data)),
            LEAVE_TEAM: (teams, {data}) => (data ? drop(teams, data.id) : teams),
        },
    ),
});
