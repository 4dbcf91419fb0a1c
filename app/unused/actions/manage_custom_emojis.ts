/*
 * Each operation asks the server first and changes the stored emoji only after it has succeeded,
 * so a failure leaves the store's emoji as they were. Loading and creating a single emoji pass the
 * server's answer on to the store, while replacing all of them and deleting one dispatch their
 * actions by hand.
 */
import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {Emoji} from '@/model/emojis/emojis';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import {General} from '@/model/general';
import {batchActions} from '@/store/actions';

/* Operations for managing a server's custom emoji. They also update the stored emoji. */

/** Replaces the stored custom emoji by all of the server's, once every page has arrived. */
export const getAllCustomEmojis =
    (perPage: number = General.PAGE_SIZE_MAXIMUM): AsyncAction =>
    async dispatch => {
        const {data, error} = await dispatch(
            callServer(async client => {
                const emojis: CustomEmojiRecord[] = [];
                // Goes on as long as all pages so far were full. With `perPage` 2 and 5 emoji, the
                // length is 0, 2 and 4 before pages 0, 1 and 2, then 5 instead of 6, which ends
                // the loop. With 4 emoji, page 2 comes back empty and the length stays 4, which
                // ends it too.
                for (let page = 0; emojis.length === page * perPage; page += 1) {
                    emojis.push(...(await client.getCustomEmojis(page, perPage, Emoji.SORT_BY_NAME)));
                }
                return emojis;
            }),
        );
        // If any page fails, the pages before it are dropped as well, and the old emoji stay
        // stored.
        if (!data) {
            return {error};
        }
        // The order matters: clearing after the new list was received would remove it again.
        dispatch(batchActions([{type: 'CLEAR_CUSTOM_EMOJIS'}, {type: 'RECEIVED_CUSTOM_EMOJIS', data}]));
        return {data: true};
    };

export const getCustomEmoji = (emojiId: string) =>
    bindClientFunc<CustomEmojiRecord>({
        clientFunc: client => client.getCustomEmoji(emojiId),
        onSuccess: 'RECEIVED_CUSTOM_EMOJI',
    });

export const createCustomEmoji = (emoji: Partial<CustomEmojiRecord>, image: Blob) =>
    bindClientFunc<CustomEmojiRecord>({
        clientFunc: client => client.createCustomEmoji(emoji, image),
        onSuccess: 'RECEIVED_CUSTOM_EMOJI',
    });

export const deleteCustomEmoji =
    (emojiId: string): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(callServer(client => client.deleteCustomEmoji(emojiId)));
        if (error) {
            return {error};
        }
        // Just the id is needed to remove the emoji from the store.
        dispatch({type: 'DELETED_CUSTOM_EMOJI', data: {id: emojiId}});
        return {data: true};
    };
