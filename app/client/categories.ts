import type {ChannelCategoryRecord, OrderedChannelCategories} from '@/model/channels/types';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';

type NewCategory = Pick<ChannelCategoryRecord, 'team_id' | 'user_id' | 'display_name' | 'channel_ids'>;

/** The sidebar's categories are always the signed-in user's own, whoever is named. */
export const categories = (api: ClientCore) => ({
    getChannelCategoriesRoute: (_userId: string, teamId: string) =>
        api.getBaseRoute() + path`/users/me/teams/${teamId}/channels/categories`,
    getChannelCategories: (_userId: string, teamId: string) =>
        api.get<OrderedChannelCategories>(path`/users/me/teams/${teamId}/channels/categories`),
    getChannelCategory: (_userId: string, teamId: string, categoryId: string) =>
        api.get<ChannelCategoryRecord>(path`/users/me/teams/${teamId}/channels/categories/${categoryId}`),
    createChannelCategory: (_userId: string, teamId: string, category: NewCategory) =>
        api.post<ChannelCategoryRecord>(path`/users/me/teams/${teamId}/channels/categories`, category),
    updateChannelCategory: (_userId: string, teamId: string, category: ChannelCategoryRecord) =>
        api.put<ChannelCategoryRecord>(path`/users/me/teams/${teamId}/channels/categories/${category.id}`, category),
    updateChannelCategories: (_userId: string, teamId: string, changed: ChannelCategoryRecord[]) =>
        api.put<ChannelCategoryRecord[]>(path`/users/me/teams/${teamId}/channels/categories`, changed),
    updateChannelCategoryOrder: (_userId: string, teamId: string, order: string[]) =>
        api.put<string[]>(path`/users/me/teams/${teamId}/channels/categories/order`, order),
    deleteChannelCategory: (_userId: string, teamId: string, categoryId: string) =>
        api.delete<Acknowledgement>(path`/users/me/teams/${teamId}/channels/categories/${categoryId}`),
});
