import type {BotRecord} from '@/model/users/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {id, list, record} from './shape';

const bot = record<BotRecord>({user_id: id});

/** Operations that load bot accounts: a single one, or a page with or without the deleted ones. */
export const BotsMixin = (api: ClientCore) => ({
    getBot: (userId: string) => api.get(bot, path`/bots/${userId}`),
    getBots: (page = 0, per_page = PER_PAGE_DEFAULT) => api.get(list(bot), path`/bots`, {page, per_page}),
    getBotsIncludeDeleted: (page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(bot), path`/bots`, {include_deleted: true, page, per_page}),
});
