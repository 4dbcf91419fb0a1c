/* Words that can be completed while somebody writes them, and what takes their place. */

/** A text, parted where the cursor stands. */
export interface Written {
    before: string;
    after: string;
}

export interface Completion {
    text: string;
    cursor: number;
    /** The next word is to be suggested at once. */
    goesOn?: boolean;
}

/* Each matches a word at the end of a text. What it captures is the part that narrows the suggestions down. */

/** Names may hold spaces. "from: @" is how a search begins. */
export const AT_MENTION_REGEX = /(?<!\w|^from: ?)@([^@\r\n]*)$/;
/** Two tildes strike a text through. */
export const CHANNEL_MENTION_REGEX = /(?<![\w~])~([^~\r\n]*)$/;
export const EMOJI_REGEX = /(?<=^[+-]?|\s):([^:\s]*)$/;
export const AT_MENTION_SEARCH_REGEX = /\bfrom:\s*@?(\S*)$/i;
export const CHANNEL_MENTION_SEARCH_REGEX = /\b(?:in|channel):\s*(\S*)$/i;
export const DATE_MENTION_SEARCH_REGEX = /\b((?:on|before|after):)\s*\S*$/i;

/** In lower case. Empty right after the mark that asks for suggestions, null where there is none. */
export const getMatchTerm = (pattern: RegExp, text: string): string | null =>
    pattern.exec(text)?.[1]?.toLowerCase() ?? null;

/** Puts something else, and a space, in the word's place. */
export function completeWord(pattern: RegExp, {before, after}: Written, word: string): Completion {
    const text = before.replace(pattern, () => `${word} `);
    return {text: text + after, cursor: text.length};
}

/** Also takes the place of what stands between the cursor and the next space. */
export function completeDate({before, after}: Written, date: string): Completion {
    const end = after.search(/ |$/);
    const written = {before: before + after.slice(0, end), after: after.slice(end + 1)};
    const [, flag] = DATE_MENTION_SEARCH_REGEX.exec(written.before) ?? [];
    return completeWord(DATE_MENTION_SEARCH_REGEX, written, `${flag} ${date}`);
}
