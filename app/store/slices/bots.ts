import {put, putAll} from '../records';
import {combine, slice} from '../slice';
import type {BotRecord} from '../types/general';
import type {ById} from '../types/state';

export const bots = combine({
    accounts: slice<ById<BotRecord>>(
        {},
        {
            RECEIVED_BOT_ACCOUNTS: (accounts, {data}) => putAll(accounts, data, bot => bot.user_id),
            RECEIVED_BOT_ACCOUNT: (accounts, {data}) => put(accounts, data.user_id, data),
        },
    ),
});
