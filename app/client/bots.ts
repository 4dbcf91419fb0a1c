import type {BotRecord} from '@/model/users/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';

export const bots = (api: ClientCore) => ({
    getBot: (userId: string) => api.get<BotRecord>(path`/bots/${userId}`),
    getBots: (page = 0, per_page = PER_PAGE_DEFAULT) => api.get<BotRecord[]>(path`/bots`, {page, per_page}),
    getBotsIncludeDeleted: (page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get<BotRecord[]>(path`/bots`, {include_deleted: true, page, per_page}),
});
