import {autocompleteChannels} from '@/actions/channels/browse_channels';
import {autocompleteUsers} from '@/actions/users/profiles';
import {COMMAND_SUGGESTION_CHANNEL, COMMAND_SUGGESTION_USER} from '@/model/apps/constants';
import type {ChannelRecord} from '@/model/channels/types';
import type {CommandSuggestion} from '@/model/integrations';
import type {UserRecord} from '@/model/users/types';
import type {Thunk} from '@/store/store';
import type {CommandPlace} from './command_place';
import {createSuggestion} from './create_suggestion';

/** Turns found users into suggestions, or into a row that says that there are none. */
export function getUserSuggestions(found?: {users?: UserRecord[]; out_of_channel?: UserRecord[]}): CommandSuggestion[] {
    const users = [...(found?.users ?? []), ...(found?.out_of_channel ?? [])];
    return users.length
        ? users.map(({id, username}) =>
              createSuggestion({Complete: `@${username}`, type: COMMAND_SUGGESTION_USER, item: id}),
          )
        : [createSuggestion({Description: 'No user found'})];
}

/** Turns found channels into suggestions, or into a row that says that there are none. */
export const getChannelSuggestions = (channels: ChannelRecord[] = []): CommandSuggestion[] =>
    channels.length
        ? channels.map(({id, name}) =>
              createSuggestion({Complete: `~${name}`, type: COMMAND_SUGGESTION_CHANNEL, item: id}),
          )
        : [createSuggestion({Description: 'No channel found'})];

type Search = (term: string, place: CommandPlace) => Thunk<Promise<CommandSuggestion[]>>;

/** Asks the server for users. If it finds none or fails, the only row says that there are none. */
export const suggestUsers: Search =
    (term, {channelId, teamId}) =>
    async dispatch => {
        const {data} = await dispatch(autocompleteUsers(term, teamId, channelId));
        return getUserSuggestions(data);
    };

/** Like `suggestUsers`, for channels. */
export const suggestChannels: Search =
    (term, {teamId}) =>
    async dispatch => {
        const {data} = await dispatch(autocompleteChannels(teamId, term));
        return getChannelSuggestions(data);
    };

/**
 * Suggests users or channels for a mention at the end of a text. Empty if the last word is no mention. Each suggestion
 * replaces the whole text, with the quote or backtick before it (`delimiter`).
 */
export const inTextMentionSuggestions =
    (text: string, place: CommandPlace, delimiter = ''): Thunk<Promise<CommandSuggestion[]>> =>
    async dispatch => {
        const wordStart = text.lastIndexOf(' ') + 1;
        const word = text.slice(wordStart);
        const search = word.startsWith('@') ? suggestUsers : /^~(?!~)/.test(word) && suggestChannels;
        const suggestions = search ? await dispatch(search(word.slice(1), place)) : [];
        // The closing delimiter is left out, so that the user can continue the value.
        return suggestions.map(suggestion => ({
            ...suggestion,
            Complete: delimiter + text.slice(0, wordStart) + suggestion.Complete,
        }));
    };
