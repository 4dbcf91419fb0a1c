import {type AsyncAction, callServer, reportFailure} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import {isMissing} from '@/model/server_error';
import {Emoji} from '@/model/server_words';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {
    getCustomEmojisByName,
    getMissingEmojiNames,
    getNeededCustomEmojis,
    getNeededEmojisInText,
} from '@/store/selectors/emojis/emojis';

const fetchList =
    (call: (client: Client) => Promise<CustomEmojiRecord[]>): AsyncAction<CustomEmojiRecord[]> =>
    async dispatch => {
        const result = await dispatch(callServer(call));
        if (result.data) {
            dispatch({type: 'RECEIVED_CUSTOM_EMOJIS', data: result.data});
        }
        return result;
    };

export const getCustomEmojis = (page = 0, perPage: number = General.PAGE_SIZE_DEFAULT) =>
    fetchList(client => client.getCustomEmojis(page, perPage, Emoji.SORT_BY_NAME));

export const autocompleteCustomEmojis = (name: string) => fetchList(client => client.autocompleteCustomEmoji(name));

/** All in one store update. A name that the server does not know is remembered, so that it is not asked for again. */
const getByName =
    (names: Iterable<string>): AsyncAction =>
    async dispatch => {
        const find = async (name: string): Promise<Action[]> => {
            const {data, error} = await dispatch(
                callServer(client => client.getCustomEmojiByName(name), {report: false}),
            );
            if (data) {
                return [{type: 'RECEIVED_CUSTOM_EMOJI', data}];
            }
            if (isMissing(error)) {
                return [{type: 'CUSTOM_EMOJI_DOES_NOT_EXIST', data: name}];
            }
            dispatch(reportFailure(error));
            return [];
        };
        const found = (await Promise.all(Array.from(names, find))).flat();
        if (found.length) {
            dispatch(batchActions(found, 'BATCH_GET_EMOJIS_FOR_POSTS'));
        }
        return {data: true};
    };

/* Custom emoji that are named somewhere, as far as the store lacks them. */

export const getCustomEmojisInText =
    (text: string): AsyncAction =>
    (dispatch, getState) =>
        dispatch(getByName(getNeededEmojisInText(getState(), text)));

export const getEmojisInPosts =
    (posts: PostRecord[]): AsyncAction =>
    (dispatch, getState) =>
        dispatch(getByName(getNeededCustomEmojis(getState(), posts)));

export const getCustomEmojiForReaction =
    (name: string): AsyncAction =>
    async (dispatch, getState) => {
        const isSettled = getMissingEmojiNames(getState()).has(name) || getCustomEmojisByName(getState()).has(name);
        return isSettled ? {data: true} : dispatch(getByName([name]));
    };

export const incrementEmojiPickerPage = (): ActionOf<'INCREMENT_EMOJI_PICKER_PAGE'> => ({
    type: 'INCREMENT_EMOJI_PICKER_PAGE',
});
