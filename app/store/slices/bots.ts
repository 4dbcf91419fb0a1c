import type {BotRecord} from '@/model/users/types';
import type {ById} from '@/utils/records';
import {put, putAll} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface BotTypes {
    RECEIVED_BOT_ACCOUNT: {data: BotRecord};

    /* Unused: only app/unused dispatches these, if anything. */
    RECEIVED_BOT_ACCOUNTS: {data: BotRecord[]};
}

/** The bot accounts by user id. Received ones are added to those already stored. */
export const bots = combineReducers({
    accounts: slice<ById<BotRecord>>(
        {},
        {
            RECEIVED_BOT_ACCOUNTS: (accounts, {data}) => putAll(accounts, data, bot => bot.user_id),
            RECEIVED_BOT_ACCOUNT: (accounts, {data}) => put(accounts, data.user_id, data),
        },
    ),
});
