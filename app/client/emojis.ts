import type {CustomEmojiRecord} from '@/model/emojis/types';
import * as a from './answers';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';

export const emojis = (api: ClientCore) => ({
    createCustomEmoji: (emoji: Partial<CustomEmojiRecord>, image: Blob) => {
        const form = new FormData();
        form.append('image', image);
        form.append('emoji', JSON.stringify(emoji));
        return api.track('api_emoji_custom_add').post(a.emoji, path`/emoji`, form);
    },
    getCustomEmoji: (emojiId: string) => api.get(a.emoji, path`/emoji/${emojiId}`),
    getCustomEmojiByName: (name: string) => api.get(a.emoji, path`/emoji/name/${name}`),
    getCustomEmojis: (page = 0, per_page = PER_PAGE_DEFAULT, sort = '') =>
        api.get(a.list(a.emoji), path`/emoji`, {page, per_page, sort}),
    deleteCustomEmoji: (emojiId: string) =>
        api.track('api_emoji_custom_delete').delete(a.done, path`/emoji/${emojiId}`),
    searchCustomEmoji: (term: string, options: object = {}) =>
        api.post(a.list(a.emoji), path`/emoji/search`, {term, ...options}),
    autocompleteCustomEmoji: (name: string) => api.get(a.list(a.emoji), path`/emoji/autocomplete`, {name}),
    getCustomEmojiImageUrl: (emojiId: string) => api.getBaseRoute() + path`/emoji/${emojiId}/image`,
});
