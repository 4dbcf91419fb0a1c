/*
 * Looks up users and channels for mentions and turns them into suggestion rows. suggestUsers and
 * suggestChannels each search for one term, while suggestMentions picks between them by the first
 * character of the last word in a longer text.
 */
import {autocompleteChannels} from '@/actions/channels/browse_channels';
import {autocompleteUsers} from '@/actions/users/profiles';
import type {CommandSuggestion} from '@/model/integrations';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import type {CommandPlace} from './command_place';
import {channelRows, userRows} from './suggestion_rows';

type Suggest = (term: string, place: CommandPlace) => Thunk<Promise<CommandSuggestion[]>>;

export const suggestUsers: Suggest =
    (term, {channelId}) =>
    async (dispatch, getState) => {
        const {data} = await dispatch(autocompleteUsers(term, getCurrentTeamId(getState()), channelId));
        return userRows([...(data?.users ?? []), ...(data?.out_of_channel ?? [])]);
    };

export const suggestChannels: Suggest =
    (term, {teamId}) =>
    async dispatch => {
        const {data} = await dispatch(autocompleteChannels(teamId, term));
        return channelRows(data ?? []);
    };

/** Whom or what the last word of a text may mention; nothing for a word that mentions nothing. */
export const suggestMentions =
    (text: string, place: CommandPlace, delimiter: string): Thunk<Promise<CommandSuggestion[]>> =>
    async dispatch => {
        const wordStart = text.lastIndexOf(' ') + 1;
        const word = text.slice(wordStart);
        // Two tildes, as in Markdown strikethrough, do not start a channel mention.
        const suggest = word.startsWith('@') ? suggestUsers : /^~(?!~)/.test(word) && suggestChannels;
        const rows = suggest ? await dispatch(suggest(word.slice(1), place)) : [];
        // The value stays open, so that the user can write on.
        return rows.map(row => ({...row, Complete: delimiter + text.slice(0, wordStart) + row.Complete}));
    };
