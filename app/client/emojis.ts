/*
 * Builds the custom emoji requests on the shared core, which sends them and checks the responses
 * by shape. Creating and deleting are also reported to the analytics.
 */
import type {CustomEmojiRecord} from '@/model/emojis/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {emojiShape, noData} from './response_shapes';
import {list} from './shape';

/**
 * Operations for custom emoji. `searchCustomEmoji` finds a term anywhere in the names, `autocompleteCustomEmoji` only
 * at their start.
 */
export const EmojisMixin = (api: ClientCore) => ({
    createCustomEmoji: (emoji: Partial<CustomEmojiRecord>, image: Blob) => {
        const form = new FormData();
        form.append('image', image);
        // The emoji's fields travel as one JSON string beside the image, because `send` passes a
        // `FormData` body on without stringifying it.
        form.append('emoji', JSON.stringify(emoji));
        return api.track('api_emoji_custom_add').post(emojiShape, path`/emoji`, form);
    },
    getCustomEmoji: (emojiId: string) => api.get(emojiShape, path`/emoji/${emojiId}`),
    getCustomEmojiByName: (name: string) => api.get(emojiShape, path`/emoji/name/${name}`),
    getCustomEmojis: (page = 0, per_page = PER_PAGE_DEFAULT, sort = '') =>
        api.get(list(emojiShape), path`/emoji`, {page, per_page, sort}),
    deleteCustomEmoji: (emojiId: string) =>
        api.track('api_emoji_custom_delete').delete(noData, path`/emoji/${emojiId}`),
    // A `term` in `options` would replace the argument, as it is spread last.
    searchCustomEmoji: (term: string, options: object = {}) =>
        api.post(list(emojiShape), path`/emoji/search`, {term, ...options}),
    autocompleteCustomEmoji: (name: string) => api.get(list(emojiShape), path`/emoji/autocomplete`, {name}),
    // Sends no request. The URL holds the current server address, so one built before `setUrl`
    // goes stale.
    getCustomEmojiImageUrl: (emojiId: string) => api.getBaseRoute() + path`/emoji/${emojiId}/image`,
});
