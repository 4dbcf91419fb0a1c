/** What names are looked up in. */
interface Names {
    has: (name: string) => boolean;
}

const namesIn = (text: string): string[] => Array.from(text.matchAll(/:([\w-]+):/g), ([, name = '']) => name);

/** The names between colons that are neither among the known emoji nor among those that do not exist. */
export const parseNeededCustomEmojisFromText = (text: string, known: Names, missing: Names): Set<string> =>
    new Set(namesIn(text).filter(name => !known.has(name) && !missing.has(name)));

/** The system's emoji, as far as what people write is looked up in them. */
export interface EmojiTable {
    Emojis: ReadonlyArray<{short_name?: string; name?: string}>;
    /** By code points: lower-case hexadecimal numbers joined by "-". */
    EmojiIndicesByUnicode: ReadonlyMap<string, number>;
    EmojiIndicesByAlias: ReadonlyMap<string, number>;
}

/** Finds each emoji that stands in a text as a picture. */
const EMOJI_PATTERN = /\p{RGI_Emoji}/gv;

const codePointsOf = (picture: string): string =>
    Array.from(picture, character => character.codePointAt(0)?.toString(16)).join('-');

/** The characters that an emoji's code points stand for. */
export const toCharacters = (image: string): string =>
    String.fromCodePoint(...image.split('-').map(codePoint => Number.parseInt(codePoint, 16)));

/** The names of the system's emoji in a message: first those that stand there as pictures, then those between colons. */
export function findSystemEmojis(
    text: string,
    {Emojis, EmojiIndicesByUnicode, EmojiIndicesByAlias}: EmojiTable,
): string[] {
    const pictures = (text.match(EMOJI_PATTERN) ?? []).map(picture => EmojiIndicesByUnicode.get(codePointsOf(picture)));
    const aliases = namesIn(text).map(name => EmojiIndicesByAlias.get(name));
    return [...pictures, ...aliases].flatMap(index => {
        const emoji = Emojis[index ?? -1];
        return emoji?.short_name ?? emoji?.name ?? [];
    });
}

/** Whether a message may hold some of the system's emoji: only then is their table worth fetching. */
export const mayHoldEmojis = (text: string): boolean => namesIn(text).length > 0 || text.search(EMOJI_PATTERN) >= 0;

/** More of them are drawn no larger than text. */
const MOST_JUMBO_EMOJIS = 4;

/** Whether a message is nothing but emoji. Names count as soon as the table is there that tells what they stand for. */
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
    return {isEmojiOnly, isJumboEmoji: isEmojiOnly && count <= MOST_JUMBO_EMOJIS};
}

/** Names that begin with what is searched for come first, then those that hold it. */
export function compareEmojis(a: string, b: string, term = ''): number {
    const rank = (name: string) => {
        const position = name.toLowerCase().indexOf(term);
        return position < 0 ? 2 : Math.min(position, 1);
    };
    return rank(a) - rank(b) || Number(a > b) - Number(a < b);
}
