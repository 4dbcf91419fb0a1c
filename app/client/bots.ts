import type {BotRecord} from '@/model/users/types';
import * as a from './answers';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';

const bot = a.record<BotRecord>({user_id: a.id});

export const bots = (api: ClientCore) => ({
    getBot: (userId: string) => api.get(bot, path`/bots/${userId}`),
    getBots: (page = 0, per_page = PER_PAGE_DEFAULT) => api.get(a.list(bot), path`/bots`, {page, per_page}),
    getBotsIncludeDeleted: (page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(a.list(bot), path`/bots`, {include_deleted: true, page, per_page}),
});
