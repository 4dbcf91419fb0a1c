import {compareEmojis} from './emojis';

/** Converts a typed name to lower case, and removes the colons around it. */
export const filterEmojiSearchInput = (text: string): string => text.toLowerCase().replace(/^:|:$/g, '');

/** The length of the shortest part of a name that contains the characters in their order, or infinity. */
function getMatchLength(name: string, characters: string): number {
    let shortest = Number.POSITIVE_INFINITY;
    for (let start = name.indexOf(characters.charAt(0)); start >= 0; ) {
        let end = start;
        for (const character of characters.slice(1)) {
            end = name.indexOf(character, end + 1);
            if (end < 0) {
                return shortest;
            }
        }
        shortest = Math.min(shortest, end + 1 - start);
        start = name.indexOf(characters.charAt(0), start + 1);
    }
    return shortest;
}

/**
 * Finds emoji names by a fuzzy search: the characters of the lower-case term may have a few others between them. The
 * best matches come first.
 */
export function searchEmojis(names: readonly string[], term: string): string[] {
    const characters = term.replace(/[\s_-]/g, '');
    if (!characters) {
        return [];
    }
    const longest = characters.length + Math.ceil(characters.length / 4);
    return names
        .filter(name => getMatchLength(name.toLowerCase(), characters) <= longest)
        .sort((a, b) => compareEmojis(a, b, term));
}
