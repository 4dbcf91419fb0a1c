/*
 * Maps each operation on the sidebar categories of a team to one request, with the shape of its
 * answer. The paths always contain `me` in place of a user id, and the team comes from the second
 * parameter.
 */
import type {ChannelCategoryRecord} from '@/model/channels/types';
import type {ClientCore} from './core';
import {path} from './path';
import {categoryListShape, categoryShape, noData} from './response_shapes';
import {id, list} from './shape';

/**
 * Has no `id`, unlike the full record that an update needs for its path.
 */
type NewCategory = Pick<ChannelCategoryRecord, 'team_id' | 'user_id' | 'display_name' | 'channel_ids'>;

/**
 * Operations for the signed-in user's sidebar categories. The user ids are ignored; they are parameters only so that
 * the signatures match those of other operations.
 */
export const CategoriesMixin = (api: ClientCore) => ({
    // Includes the base route, whereas the operations below pass only the path after it.
    getChannelCategoriesRoute: (_userId: string, teamId: string) =>
        api.getBaseRoute() + path`/users/me/teams/${teamId}/channels/categories`,
    getChannelCategories: (_userId: string, teamId: string) =>
        api.get(categoryListShape, path`/users/me/teams/${teamId}/channels/categories`),
    getChannelCategory: (_userId: string, teamId: string, categoryId: string) =>
        api.get(categoryShape, path`/users/me/teams/${teamId}/channels/categories/${categoryId}`),
    createChannelCategory: (_userId: string, teamId: string, category: NewCategory) =>
        api.post(categoryShape, path`/users/me/teams/${teamId}/channels/categories`, category),
    // The id in the path is taken from the record itself, so path and body always name the same
    // category.
    updateChannelCategory: (_userId: string, teamId: string, category: ChannelCategoryRecord) =>
        api.put(categoryShape, path`/users/me/teams/${teamId}/channels/categories/${category.id}`, category),
    // The path names no category, so each record in the body has to identify itself.
    updateChannelCategories: (_userId: string, teamId: string, changed: ChannelCategoryRecord[]) =>
        api.put(list(categoryShape), path`/users/me/teams/${teamId}/channels/categories`, changed),
    // Sends ids only and gets a list of ids back, not category records.
    updateChannelCategoryOrder: (_userId: string, teamId: string, order: string[]) =>
        api.put(list(id), path`/users/me/teams/${teamId}/channels/categories/order`, order),
    deleteChannelCategory: (_userId: string, teamId: string, categoryId: string) =>
        api.delete(noData, path`/users/me/teams/${teamId}/channels/categories/${categoryId}`),
});
