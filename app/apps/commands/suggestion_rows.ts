/*
 * Turns plain data, users and channels into suggestion rows in which the five text properties have
 * a value. An empty search result becomes a single message row without a Complete text.
 */
import type {ChannelRecord} from '@/model/channels/types';
import type {CommandSuggestion} from '@/model/integrations';
import type {UserRecord} from '@/model/users/types';

/** Takes the place of a row's picture where the row tells of a fault. */
export const ERROR_ICON = 'error';

/**
 * The defaults replace undefined only. Further properties, such as the type and item of mention
 * rows, pass through `kind`.
 */
export const row = ({
    Complete = '',
    Suggestion = '',
    Hint = '',
    Description = '',
    IconData = '',
    ...kind
}: Partial<CommandSuggestion>): CommandSuggestion => ({Complete, Suggestion, Hint, Description, IconData, ...kind});

export const userRows = (users: UserRecord[]): CommandSuggestion[] =>
    users.length
        ? users.map(({id, username}) => row({Complete: `@${username}`, type: 'user', item: id}))
        : [row({Description: 'No user found'})];

export const channelRows = (channels: ChannelRecord[]): CommandSuggestion[] =>
    channels.length
        ? channels.map(({id, name}) => row({Complete: `~${name}`, type: 'channel', item: id}))
        : [row({Description: 'No channel found'})];
