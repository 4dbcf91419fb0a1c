/*
 * Passes one set of reactions through grouping, sorting and the collection of user ids.
 */
import {expect, it} from 'vitest';
import {getReactionsByName, getSortedReactionsForHeader, getUniqueUserIds} from './reactions';

const reactions = Object.fromEntries(
    ['ada eyes', 'ada smile', 'ben smile', 'ada 100', 'ben 100', 'cleo constructor'].map(key => {
        const [user_id = '', emoji_name = ''] = key.split(' ');
        return [key, {user_id, emoji_name, post_id: 'p'}];
    }),
);

it('groups reactions in order, and sorts the groups by size', () => {
    const byName = getReactionsByName(reactions);
    // "100" and "constructor" would cause trouble as keys of a plain object: the first would move
    // to the front, the second is inherited. A `Map` avoids both.
    expect([...byName.keys()]).toEqual(['eyes', 'smile', '100', 'constructor']);
    // Groups of equal size are in order of name.
    expect(getSortedReactionsForHeader(byName).map(({name, count}) => [name, count])).toEqual([
        ['all_emojis', 6],
        ['100', 2],
        ['smile', 2],
        ['constructor', 1],
        ['eyes', 1],
    ]);
    expect(getUniqueUserIds(reactions)).toEqual(['ada', 'ben', 'cleo']);
});
