import type {CustomEmojiRecord} from '@/model/emojis/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';

export const emojis = (api: ClientCore) => ({
    createCustomEmoji: (emoji: Partial<CustomEmojiRecord>, image: Blob) => {
        const form = new FormData();
        form.append('image', image);
        form.append('emoji', JSON.stringify(emoji));
        return api.track('api_emoji_custom_add').post<CustomEmojiRecord>(path`/emoji`, form);
    },
    getCustomEmoji: (emojiId: string) => api.get<CustomEmojiRecord>(path`/emoji/${emojiId}`),
    getCustomEmojiByName: (name: string) => api.get<CustomEmojiRecord>(path`/emoji/name/${name}`),
    getCustomEmojis: (page = 0, per_page = PER_PAGE_DEFAULT, sort = '') =>
        api.get<CustomEmojiRecord[]>(path`/emoji`, {page, per_page, sort}),
    deleteCustomEmoji: (emojiId: string) =>
        api.track('api_emoji_custom_delete').delete<Acknowledgement>(path`/emoji/${emojiId}`),
    searchCustomEmoji: (term: string, options: object = {}) =>
        api.post<CustomEmojiRecord[]>(path`/emoji/search`, {term, ...options}),
    autocompleteCustomEmoji: (name: string) => api.get<CustomEmojiRecord[]>(path`/emoji/autocomplete`, {name}),
    getCustomEmojiImageUrl: (emojiId: string) => api.getBaseRoute() + path`/emoji/${emojiId}/image`,
});
