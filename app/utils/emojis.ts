import type {CustomEmojiRecord} from '@/store/types/emoji';

/** What names are looked up in. */
interface Names {
    has: (name: string) => boolean;
}

export const isCustomEmoji = (emoji: object): emoji is CustomEmojiRecord => 'id' in emoji;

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

const codePointsOf = (picture: string): string =>
    Array.from(picture, character => character.codePointAt(0)?.toString(16)).join('-');

/** The names of the system's emoji in a message: first those that stand there as pictures, then those between colons. */
export function findSystemEmojis(
    text: string,
    {Emojis, EmojiIndicesByUnicode, EmojiIndicesByAlias}: EmojiTable,
): string[] {
    const pictures = (text.match(/\p{RGI_Emoji}/gv) ?? []).map(picture =>
        EmojiIndicesByUnicode.get(codePointsOf(picture)),
    );
    const aliases = namesIn(text).map(name => EmojiIndicesByAlias.get(name));
    return [...pictures, ...aliases].flatMap(index => {
        const emoji = Emojis[index ?? -1];
        return emoji?.short_name ?? emoji?.name ?? [];
    });
}
