/*
 * Loads, looks up, creates and deletes the server's custom emoji and puts the outcome into the
 * store. Lists go through one shared helper, while lookups by name treat a 404 as an answer and
 * store the name as missing. The lookups for texts, posts and reactions first consult the store,
 * so that names already settled there cause no request.
 */
import {type AsyncAction, bindClientFunc, quietCall, reportFailure, serverCall} from '@/actions/frame';
import {getMissingProfilesByIds} from '@/actions/users/users';
import type {Client} from '@/client/client';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import {ServerRequestError} from '@/model/server_error';
import {Emoji} from '@/model/server_words';
import {type Action, batchActions} from '@/store/actions';
import {
    getMissingEmojiNames,
    getNeededCustomEmojis,
    getNeededEmojisInText,
    getCustomEmojisByName as getStoredEmojisByName,
} from '@/store/selectors/emojis';
import type {Thunk} from '@/store/store';

/**
 * Only a 404 proves that the server lacks a name. Other failures, such as a lost connection, say
 * nothing about it and must not mark the name as missing.
 */
const isUnknown = (error: unknown): boolean => error instanceof ServerRequestError && error.status_code === 404;

export const loadProfilesForCustomEmojis =
    (emojis: CustomEmojiRecord[]): AsyncAction =>
    async dispatch => {
        // The set asks for each creator once: three emoji by two users give two IDs.
        await dispatch(getMissingProfilesByIds([...new Set(emojis.map(emoji => emoji.creator_id))]));
        return {data: true};
    };

/**
 * Stores the list only if the request succeeded, and hands the result to the caller either way, so
 * an error leaves the store unchanged.
 */
const fetchList =
    (call: (client: Client) => Promise<CustomEmojiRecord[]>, loadUsers = false): AsyncAction<CustomEmojiRecord[]> =>
    async dispatch => {
        const result = await dispatch(serverCall(call));
        if (result.data) {
            if (loadUsers) {
                // Not awaited, so the caller gets the emoji without waiting for the profiles.
                dispatch(loadProfilesForCustomEmojis(result.data));
            }
            dispatch({type: 'RECEIVED_CUSTOM_EMOJIS', data: result.data});
        }
        return result;
    };

export const getCustomEmojis = (
    page = 0,
    perPage: number = General.PAGE_SIZE_DEFAULT,
    sort = Emoji.SORT_BY_NAME,
    loadUsers = false,
) => fetchList(client => client.getCustomEmojis(page, perPage, sort), loadUsers);

export const autocompleteCustomEmojis = (name: string) => fetchList(client => client.autocompleteCustomEmoji(name));

export const searchCustomEmojis = (term: string, options: object = {}, loadUsers = false) =>
    fetchList(client => client.searchCustomEmoji(term, options), loadUsers);

/** Begins anew with all that the server has. */
export const getAllCustomEmojis =
    (perPage: number = General.PAGE_SIZE_MAXIMUM): AsyncAction =>
    async dispatch => {
        // One call spans all pages, so a failure on any page fails the whole listing and no
        // partial list gets through.
        const {data, error} = await dispatch(
            serverCall(async client => {
                const all: CustomEmojiRecord[] = [];
                // Goes on while every page so far was full. With 200 per page and 450 emoji, the
                // length is 200, 400, then 450, which is not 3 * 200, so the loop ends. With
                // exactly 400, a third, empty page ends it. This needs a `perPage` above zero that
                // the server grants in full, because a shorter page counts as the last.
                for (let page = 0; all.length === page * perPage; page++) {
                    all.push(...(await client.getCustomEmojis(page, perPage, Emoji.SORT_BY_NAME)));
                }
                return all;
            }),
        );
        // The old list is still in the store here, because it is cleared only once the new one is
        // complete.
        if (!data) {
            return {error};
        }
        // The clearing must come first, or it would remove the new list too. Batching both spares
        // the screens a moment without emoji.
        dispatch(batchActions([{type: 'CLEAR_CUSTOM_EMOJIS'}, {type: 'RECEIVED_CUSTOM_EMOJIS', data}]));
        return {data: true};
    };

export const getCustomEmoji = (emojiId: string) =>
    bindClientFunc<CustomEmojiRecord>({
        clientFunc: client => client.getCustomEmoji(emojiId),
        onSuccess: 'RECEIVED_CUSTOM_EMOJI',
    });

/** A name that the server does not know is remembered, so that it is not asked for again. */
export const getCustomEmojiByName =
    (name: string): AsyncAction<CustomEmojiRecord> =>
    async dispatch => {
        // A missing name is an expected answer here, so this method itself decides below which
        // errors to report.
        const result = await dispatch(quietCall(client => client.getCustomEmojiByName(name)));
        if (result.data) {
            dispatch({type: 'RECEIVED_CUSTOM_EMOJI', data: result.data});
        } else if (isUnknown(result.error)) {
            dispatch({type: 'CUSTOM_EMOJI_DOES_NOT_EXIST', data: name});
        } else {
            dispatch(reportFailure(result.error));
        }
        // The caller still gets the error for a missing name, although that name is now settled in
        // the store.
        return result;
    };

/**
 * Looks up the names in parallel, with a store update for each answer. The result is a success
 * even if lookups failed, so callers can't learn from it which emoji were found.
 */
export const getCustomEmojisByName =
    (names: Iterable<string> = []): AsyncAction =>
    async dispatch => {
        await Promise.all(Array.from(names, name => dispatch(getCustomEmojiByName(name))));
        return {data: true};
    };

export const getCustomEmojisInText =
    (text: string): AsyncAction =>
    (dispatch, getState) =>
        dispatch(getCustomEmojisByName(getNeededEmojisInText(getState(), text)));

export const getCustomEmojiForReaction =
    (name: string): AsyncAction<CustomEmojiRecord | true> =>
    async (dispatch, getState) => {
        // A name counts as settled if its emoji is stored or is known to be missing. The result is
        // then `true` instead of a record, so callers must not rely on getting the emoji itself.
        const isSettled = getMissingEmojiNames(getState()).has(name) || getStoredEmojisByName(getState()).has(name);
        return isSettled ? {data: true} : dispatch(getCustomEmojiByName(name));
    };

/** Fetches the custom emoji that posts name and the store lacks, all in one store update. */
export const getEmojisInPosts =
    (posts: PostRecord[]): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // Returns the actions instead of dispatching them, so that a long list of posts does not
        // update the store once for each emoji.
        const find = async (name: string): Promise<Action[]> => {
            const {data, error} = await dispatch(quietCall(client => client.getCustomEmojiByName(name)));
            if (data) {
                return [{type: 'RECEIVED_CUSTOM_EMOJI', data}];
            }
            // Any other error yields no action and is not reported. The name is not marked as
            // missing, so a later call can ask for it again.
            return isUnknown(error) ? [{type: 'CUSTOM_EMOJI_DOES_NOT_EXIST', data: name}] : [];
        };
        const found = await Promise.all(Array.from(getNeededCustomEmojis(getState(), posts), find));
        // When nothing was needed or no lookup gave an answer, the store is left alone.
        if (found.flat().length) {
            dispatch(batchActions(found.flat(), 'BATCH_GET_EMOJIS_FOR_POSTS'));
        }
    };

export const createCustomEmoji = (emoji: Partial<CustomEmojiRecord>, image: Blob) =>
    bindClientFunc<CustomEmojiRecord>({
        clientFunc: client => client.createCustomEmoji(emoji, image),
        onSuccess: 'RECEIVED_CUSTOM_EMOJI',
    });

export const deleteCustomEmoji =
    (emojiId: string): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(serverCall(client => client.deleteCustomEmoji(emojiId)));
        if (error) {
            return {error};
        }
        // Reached only after the server has confirmed the deletion, so a failed request keeps the
        // emoji in the store.
        dispatch({type: 'DELETED_CUSTOM_EMOJI', data: {id: emojiId}});
        return {data: true};
    };

/**
 * Only advances the stored page and loads nothing itself.
 */
export const incrementEmojiPickerPage = (): AsyncAction => async dispatch => {
    dispatch({type: 'INCREMENT_EMOJI_PICKER_PAGE'});
    return {data: true};
};
