import {compareEmojis} from './emojis';

/** People may write the name as it stands in a message, between colons. */
export const filterEmojiSearchInput = (text: string): string => text.toLowerCase().replace(/^:|:$/g, '');

/** How far a name that holds these characters in this order runs from the first to the last; the shortest such run. */
function findRun(name: string, characters: string): number {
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

/** The names that hold what is searched for, or would with a few characters more. The best come first. */
export function searchEmojis(names: readonly string[], term: string): string[] {
    const characters = term.replace(/[\s_-]/g, '');
    if (!characters) {
        return [];
    }
    const longest = characters.length + Math.ceil(characters.length / 4);
    return names
        .filter(name => findRun(name.toLowerCase(), characters) <= longest)
        .sort((a, b) => compareEmojis(a, b, term));
}
