/*
 * Checks how emoji are found in a text, when a message counts as emoji only, and how names are
 * ranked, with small tables in place of the full one.
 */
import {expect, it} from 'vitest';
import {compareEmojis, findSystemEmojis, hasEmojisOnly} from './emojis';

it('finds emoji characters first, then names between colons', () => {
    const table = {
        Emojis: [{short_name: '+1'}, {name: 'logo'}, {short_name: 'woman_astronaut'}],
        EmojiIndicesByUnicode: new Map([
            ['1f44d', 0],
            ['1f469-200d-1f680', 2],
        ]),
        EmojiIndicesByAlias: new Map([
            ['thumbsup', 0],
            ['logo', 1],
        ]),
    };
    // "🍕" and ":party:" have no index, so they drop out of the result. "logo" comes from `name`,
    // because its entry has no `short_name`.
    expect(findSystemEmojis('See :logo: 👩‍🚀 :party: 👍 🍕', table)).toEqual(['woman_astronaut', '+1', 'logo']);
});

it.each([
    ['🎉', true, true],
    [' :tada: 👩‍🚀\n:sprig: ', true, true],
    ['🎉🎉🎉🎉🎉', true, false],
    ['🎉 Done', false, false],
    [':nope:', false, false],
    ['12:30', false, false],
    [' ', false, false],
])('decides whether %j holds only emoji', (message, isEmojiOnly, isJumboEmoji) => {
    const table = {EmojiIndicesByAlias: new Map([['tada', 0]])};
    // Five emoji exceed the limit of four for jumbo size. A blank message has a count of 0, so it
    // isn't emoji only.
    expect(hasEmojisOnly(message, new Set(['sprig']), table)).toEqual({isEmojiOnly, isJumboEmoji});
});

it.each([
    ['art', ['art', 'artist', 'apple_cart', 'bee']],
    ['thumbs', ['thumbsup', 'thumbsdown']],
    [undefined, ['apple_cart', 'art', 'artist', 'bee']],
])('sorts the names found for %j', (term, names) => {
    // Reversed first, so that the sort has work to do.
    expect(names.toReversed().sort((a, b) => compareEmojis(a, b, term))).toEqual(names);
});
