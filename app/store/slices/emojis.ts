/*
 * Keeps the custom emoji by id, beside the set of names the server is known not to have. Both
 * slices answer the same receiving actions: one stores the records while the other takes their
 * names off the missing list. Handlers return the state they were given when nothing changes.
 */
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {EmojisState} from '@/store/state';
import {byId, drop, put, putAll} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';
import {onReceivedPosts} from './posts/handlers';

export interface EmojiTypes {
    RECEIVED_CUSTOM_EMOJI: {data: CustomEmojiRecord};
    RECEIVED_CUSTOM_EMOJIS: {data?: CustomEmojiRecord[]};
    /** The server has no custom emoji with this name. */
    CUSTOM_EMOJI_DOES_NOT_EXIST: {data: string};

    /* Unused: only app/unused dispatches these, if anything. */
    CLEAR_CUSTOM_EMOJIS: NoData;
    DELETED_CUSTOM_EMOJI: {data: {id: string}};
}

/** Custom emoji by id. */
export const customEmoji = slice<Record<string, CustomEmojiRecord>>(
    {},
    {
        RECEIVED_CUSTOM_EMOJI: (emojis, {data}) => put(emojis, data.id, data),
        // Missing data counts as an empty list, here and in the missing names, so both keep their
        // state.
        RECEIVED_CUSTOM_EMOJIS: (emojis, {data = []}) => putAll(emojis, data, byId),
        DELETED_CUSTOM_EMOJI: (emojis, {data}) => drop(emojis, data.id),
        CLEAR_CUSTOM_EMOJIS: () => ({}),
        ...onReceivedPosts((emojis, posts) => {
            // Copies inside posts may be older than the stored emoji, so only unknown ids are
            // taken. Posts without metadata or emoji add nothing.
            const received = posts.flatMap(({metadata}) => metadata?.emojis?.filter(({id}) => !(id in emojis)) ?? []);
            return received.length ? putAll(emojis, received, byId) : emojis;
        }),
    },
);

/** Removes the names of received emoji from the missing ones. */
function removeFound(names: Set<string>, found: CustomEmojiRecord[]): Set<string> {
    // Works on a copy, since the stored set must not be changed in place.
    const next = new Set(names);
    for (const {name} of found) {
        next.delete(name);
    }
    // Names are only ever deleted from the copy, so an equal size proves that nothing changed.
    return next.size === names.size ? names : next;
}

const nonExistentEmoji = slice<Set<string>>(new Set(), {
    CUSTOM_EMOJI_DOES_NOT_EXIST: (names, {data}) => (names.has(data) ? names : new Set([...names, data])),
    RECEIVED_CUSTOM_EMOJI: (names, {data}) => removeFound(names, [data]),
    RECEIVED_CUSTOM_EMOJIS: (names, {data = []}) => removeFound(names, data),
    CLEAR_CUSTOM_EMOJIS: () => new Set(),
});

export const emojis = combineReducers<EmojisState>({customEmoji, nonExistentEmoji});
