/*
 * Checks that the two emoji slices work together on the same actions, and that emoji found in
 * posts only fill gaps.
 */
import {expect, it} from 'vitest';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {PostRecord} from '@/model/posts/types';
import {emojis} from './emojis';

const emoji = (id: string, name: string): CustomEmojiRecord => ({id, name, creator_id: 'u'});

it('removes a received emoji from the missing names', () => {
    // The reducer starts from undefined, so clearing yields an empty state before both names are
    // marked missing.
    const missing = ['party', 'parrot'].reduce(
        (state, data) => emojis(state, {type: 'CUSTOM_EMOJI_DOES_NOT_EXIST', data}),
        emojis(undefined, {type: 'CLEAR_CUSTOM_EMOJIS'}),
    );
    const found = emojis(missing, {type: 'RECEIVED_CUSTOM_EMOJIS', data: [emoji('1', 'party')]});
    expect([...found.nonExistentEmoji]).toEqual(['parrot']);
    // An action without data must return the very same state object, hence toBe and not toEqual.
    expect(emojis(found, {type: 'RECEIVED_CUSTOM_EMOJIS'})).toBe(found);
});

it('stores the emoji of posts, without replacing stored ones', () => {
    const stored = emojis(undefined, {type: 'RECEIVED_CUSTOM_EMOJI', data: emoji('1', 'party')});
    // Emoji 1 differs in name from the stored one, which shows whose copy wins, while 2 is new.
    const post = {id: 'p', metadata: {emojis: [emoji('1', 'old'), emoji('2', 'parrot')]}} as PostRecord;
    const {customEmoji} = emojis(stored, {type: 'RECEIVED_POSTS', data: {posts: {p: post}}});
    expect(customEmoji).toEqual({1: emoji('1', 'party'), 2: emoji('2', 'parrot')});
});
