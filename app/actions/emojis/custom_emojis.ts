import type {Load} from '@/actions/loads';
import {type ActionResult, type AsyncAction, callServer, reportFailure} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {Client} from '@/client/client';
import {Emoji} from '@/model/emojis/emojis';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import {isNotFound} from '@/model/server_error';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getNeededCustomEmojis, getNeededEmojisInText, isCustomEmojiUnknown} from '@/store/selectors/emojis/emojis';

/*
 * This folder loads the server's custom emoji, and remembers recently used emoji. The system's own emoji are in
 * app/model/emojis.
 */

/** Loads the profiles of the emoji's creators, unless they are stored. Errors are ignored. */
export const loadProfilesForCustomEmojis =
    (emojis: CustomEmojiRecord[]): AsyncAction =>
    async dispatch => {
        await dispatch(getMissingProfilesByIds([...new Set(emojis.map(({creator_id}) => creator_id))]));
        return {data: true};
    };

/**
 * Runs a request for custom emoji and stores the result. With `loadUsers`, also loads the profiles of their creators.
 */
const fetchEmojiList =
    (call: (client: Client) => Promise<CustomEmojiRecord[]>, loadUsers = false): AsyncAction<CustomEmojiRecord[]> =>
    async dispatch => {
        const result = await dispatch(callServer(call));
        if (result.data) {
            dispatch({type: 'RECEIVED_CUSTOM_EMOJIS', data: result.data});
            if (loadUsers) {
                dispatch(loadProfilesForCustomEmojis(result.data));
            }
        }
        return result;
    };

/** Loads a page of the custom emoji and, with `loadUsers`, the profiles of their creators. */
export const getCustomEmojis = (
    page = 0,
    perPage: number = General.PAGE_SIZE_DEFAULT,
    sort: string = Emoji.SORT_BY_NAME,
    loadUsers = false,
) => fetchEmojiList(client => client.getCustomEmojis(page, perPage, sort), loadUsers);

/** Searches the server for custom emoji whose names begin with a text, and stores those that it finds. */
export const autocompleteCustomEmojis = (name: string) =>
    fetchEmojiList(client => client.autocompleteCustomEmoji(name));

/**
 * Searches the server for custom emoji whose names contain a text, and stores those that it finds. With `loadUsers`,
 * also loads the profiles of their creators.
 */
export const searchCustomEmojis = (term: string, options: object = {}, loadUsers = false) =>
    fetchEmojiList(client => client.searchCustomEmoji(term, options), loadUsers);

const fetchByName =
    (name: string): AsyncAction<CustomEmojiRecord> =>
    async dispatch => {
        const result = await dispatch(callServer(client => client.getCustomEmojiByName(name), {report: false}));
        if (result.error && !isNotFound(result.error)) {
            dispatch(reportFailure(result.error));
        }
        return result;
    };

function toActions(name: string, {data, error}: ActionResult<CustomEmojiRecord>): Action[] {
    if (data) {
        return [{type: 'RECEIVED_CUSTOM_EMOJI', data}];
    }
    return isNotFound(error) ? [{type: 'CUSTOM_EMOJI_DOES_NOT_EXIST', data: name}] : [];
}

/** Loads a custom emoji. A name that the server doesn't know is stored as missing, and the result is an error. */
export const getCustomEmojiByName =
    (name: string): AsyncAction<CustomEmojiRecord> =>
    async dispatch => {
        const result = await dispatch(fetchByName(name));
        toActions(name, result).forEach(dispatch);
        return result;
    };

/**
 * Looks up several emoji, and stores all answers in one update. The result is an error if the server did not answer for
 * one of the names.
 */
export const getCustomEmojisByName =
    (names: Iterable<string>): AsyncAction =>
    async dispatch => {
        const lookUp = async (name: string) => ({name, result: await dispatch(fetchByName(name))});
        const found = await Promise.all(Array.from(names, lookUp));
        const actions = found.flatMap(({name, result}) => toActions(name, result));
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_GET_EMOJIS_FOR_POSTS'));
        }
        const failed = found.find(({result}) => result.error && !isNotFound(result.error));
        return failed ? {error: failed.result.error} : {data: true};
    };

/**
 * Loads the custom emoji in a text, unless they are stored. Also asks the server once for the name of each built-in
 * emoji.
 */
export const getCustomEmojisInText =
    (text: string): AsyncAction =>
    (dispatch, getState) =>
        dispatch(getCustomEmojisByName(getNeededEmojisInText(getState(), text)));

/** Loads the custom emoji in the texts of posts, unless they are stored or come with the posts. */
export const getEmojisInPosts =
    (posts: PostRecord[]): AsyncAction =>
    (dispatch, getState) =>
        dispatch(getCustomEmojisByName(getNeededCustomEmojis(getState(), posts)));

/**
 * Loads a custom emoji. Resolves to true if the name is that of a built-in emoji, or if the emoji is stored already, or
 * stored as missing.
 */
export const getCustomEmojiForReaction =
    (name: string): AsyncAction<CustomEmojiRecord | true> =>
    async (dispatch, getState) => {
        if (!isCustomEmojiUnknown(getState(), name)) {
            return {data: true};
        }
        const table = await import('@/model/emojis/emoji_table').catch(() => undefined);
        return table?.getEmojiByName(name) ? {data: true} : dispatch(getCustomEmojiByName(name));
    };

/** Describes the load of a status's emoji, which may be a custom one. Use it with `useBackgroundLoad`. */
export const statusEmoji = (name: string): Load => ({key: `emoji ${name}`, run: getCustomEmojiForReaction(name)});

/** Stores that the emoji picker has loaded one more page of custom emoji. */
export const incrementEmojiPickerPage = (): ActionOf<'INCREMENT_EMOJI_PICKER_PAGE'> => ({
    type: 'INCREMENT_EMOJI_PICKER_PAGE',
});
