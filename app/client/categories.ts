import type {ChannelCategoryRecord} from '@/model/channels/types';
import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

type NewCategory = Pick<ChannelCategoryRecord, 'team_id' | 'user_id' | 'display_name' | 'channel_ids'>;

/**
 * The URLs always contain "me". The user ids are parameters only so that the signatures match those of other
 * operations.
 */
export const categories = (api: ClientCore) => ({
    getChannelCategoriesRoute: (_userId: string, teamId: string) =>
        api.getBaseRoute() + path`/users/me/teams/${teamId}/channels/categories`,
    getChannelCategories: (_userId: string, teamId: string) =>
        api.get(a.categories, path`/users/me/teams/${teamId}/channels/categories`),
    getChannelCategory: (_userId: string, teamId: string, categoryId: string) =>
        api.get(a.category, path`/users/me/teams/${teamId}/channels/categories/${categoryId}`),
    createChannelCategory: (_userId: string, teamId: string, category: NewCategory) =>
        api.post(a.category, path`/users/me/teams/${teamId}/channels/categories`, category),
    updateChannelCategory: (_userId: string, teamId: string, category: ChannelCategoryRecord) =>
        api.put(a.category, path`/users/me/teams/${teamId}/channels/categories/${category.id}`, category),
    updateChannelCategories: (_userId: string, teamId: string, changed: ChannelCategoryRecord[]) =>
        api.put(a.list(a.category), path`/users/me/teams/${teamId}/channels/categories`, changed),
    updateChannelCategoryOrder: (_userId: string, teamId: string, order: string[]) =>
        api.put(a.list(a.id), path`/users/me/teams/${teamId}/channels/categories/order`, order),
    deleteChannelCategory: (_userId: string, teamId: string, categoryId: string) =>
        api.delete(a.done, path`/users/me/teams/${teamId}/channels/categories/${categoryId}`),
});
