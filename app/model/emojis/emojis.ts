/** The order in which the server lists custom emoji. */
export const Emoji = {SORT_BY_NAME: 'name'} as const;

/** A set of names, or a map with names as keys. */
interface Names {
    has: (name: string) => boolean;
}

/**
 * Matches a code such as ":tada:" in a text, but not in "root:x:0:0", "index.js:100:12" or "index.js:100:". "Thanks:tada:"
 * has an emoji, but a number directly after a letter or digit is plain text.
 */
export const EMOJI_CODE = String.raw`(?<![a-z\d](?=:\d+:)):(?<emojiName>[\w+-]+):(?!\w)`;

const EMOJI_CODES = new RegExp(EMOJI_CODE, 'gi');

/** The names between colons, without those with a "+". */
const getNames = (text: string): string[] =>
    Array.from(text.matchAll(EMOJI_CODES), ([code]) => code.slice(1, -1)).filter(name => !name.includes('+'));

/** The names between colons that are neither `known` nor `missing`, also those of the system's emoji. */
export const parseNeededCustomEmojisFromText = (text: string, known: Names, missing: Names): Set<string> =>
    new Set(getNames(text).filter(name => !known.has(name) && !missing.has(name)));

/** Converts the name of an emoji to words for screen readers. */
export const toSpokenName = (emojiName: string): string => emojiName.replaceAll('_', ' ');

/** The parts of the system's emoji table that messages are looked up in. */
export interface EmojiTable {
    Emojis: ReadonlyArray<{short_name?: string; name?: string}>;
    /** The keys are code points: lower-case hexadecimal numbers joined by "-". */
    EmojiIndicesByUnicode: ReadonlyMap<string, number>;
    EmojiIndicesByAlias: ReadonlyMap<string, number>;
}

/** Matches emoji characters, as opposed to names between colons. */
const EMOJI_PATTERN = /\p{RGI_Emoji}/gv;

const toCodePoints = (characters: string): string =>
    Array.from(characters, character => character.codePointAt(0)?.toString(16)).join('-');

/** Converts the code points of an emoji to text: "1f44d" gives "👍". */
export const toCharacters = (image: string): string =>
    String.fromCodePoint(...image.split('-').map(codePoint => Number.parseInt(codePoint, 16)));

/**
 * The names of the system's emoji in a message: first those of emoji characters, then those between colons. Leaves out
 * names with a "+" between colons, such as ":+1:".
 */
export function findSystemEmojis(
    text: string,
    {Emojis, EmojiIndicesByUnicode, EmojiIndicesByAlias}: EmojiTable,
): string[] {
    const characters = text.match(EMOJI_PATTERN) ?? [];
    const unicodes = characters.map(emoji => EmojiIndicesByUnicode.get(toCodePoints(emoji)));
    const aliases = getNames(text).map(name => EmojiIndicesByAlias.get(name));
    return [...unicodes, ...aliases].flatMap(index => {
        const emoji = Emojis[index ?? -1];
        return emoji?.short_name ?? emoji?.name ?? [];
    });
}

/** Whether `findSystemEmojis` may find any. Callers check this before they load the large emoji table. */
export const mayContainEmojis = (text: string): boolean => getNames(text).length > 0 || text.search(EMOJI_PATTERN) >= 0;

/** Messages with more emoji show them at text size. */
const MAX_JUMBO_EMOJIS = 4;

/**
 * Whether a message holds only emoji (`isEmojiOnly`), and few enough to show them large (`isJumboEmoji`). Names of the
 * system's emoji count once their table is loaded.
 */
export function hasEmojisOnly(
    message: string,
    customEmojis: Names,
    table?: Pick<EmojiTable, 'EmojiIndicesByAlias'> | null,
): {isEmojiOnly: boolean; isJumboEmoji: boolean} {
    let count = 0;
    const takeOut = () => {
        count += 1;
        return ' ';
    };
    const rest = message
        .replace(/:([\w+-]+):/g, (text, name) =>
            table?.EmojiIndicesByAlias.has(name) || customEmojis.has(name) ? takeOut() : text,
        )
        .replace(EMOJI_PATTERN, takeOut);
    const isEmojiOnly = count > 0 && !rest.trim();
    return {isEmojiOnly, isJumboEmoji: isEmojiOnly && count <= MAX_JUMBO_EMOJIS};
}

/**
 * Compares two names: those that start with the lower-case term come first, then those that contain it, then the
 * others. Of equal ones, shorter names come first, because they are the usual ones: "thumbsup" before "thumbsdown".
 * Without a term, the names are in alphabetical order.
 */
export function compareEmojis(a: string, b: string, term = ''): number {
    const rank = (name: string) => {
        const position = name.toLowerCase().indexOf(term);
        return position < 0 ? 2 : Math.min(position, 1);
    };
    return rank(a) - rank(b) || (term && a.length - b.length) || Number(a > b) - Number(a < b);
}
