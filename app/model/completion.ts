import {memoize} from '@/utils/memoize';

/*
 * Autocompletion: finds the word before the cursor that starts a mention, an emoji or a search filter, and replaces it.
 */

/** A text split at the cursor. */
export interface TextAtCursor {
    before: string;
    after: string;
}

export interface Completion {
    text: string;
    cursor: number;
    /** Whether to suggest the next word right after this completion. */
    suggestsNext?: boolean;
}

/* Each pattern matches a word at the end of a text and captures the search term: "see ~Town Sq" gives "Town Sq". */

/** Full names contain spaces, so the term may, too. "from: @ann" is a search filter, not a mention. */
export const AT_MENTION_REGEX = /(?<!\w|^from: ?)@([^@\r\n]*)$/;
/** Two tildes start strikethrough text. */
export const CHANNEL_MENTION_REGEX = /(?<![\w~])~([^~\r\n]*)$/;
export const EMOJI_REGEX = /(?<=^[+-]?|\s):([^:\s]*)$/;
export const AT_MENTION_SEARCH_REGEX = /\bfrom:\s*@?(\S*)$/i;
export const CHANNEL_MENTION_SEARCH_REGEX = /\b(?:in|channel):\s*(\S*)$/i;
export const DATE_MENTION_SEARCH_REGEX = /\b(?<flag>(?:on|before|after):)\s*(?<date>\S*)$/i;

/** Returns the search term in lower case. Empty right after the trigger, such as "@"; null without a trigger. */
export const getMatchTerm = (pattern: RegExp, text: string): string | null =>
    pattern.exec(text)?.[1]?.toLowerCase() ?? null;

/** Returns the search term after an "@" or, in a search, after "from:". The text ends at the cursor. */
export const getMatchTermForAtMention = (text: string, isSearch = false): string | null =>
    getMatchTerm(isSearch ? AT_MENTION_SEARCH_REGEX : AT_MENTION_REGEX, text);

/** Returns the search term after a "~" or, in a search, after "in:" or "channel:". The text ends at the cursor. */
export const getMatchTermForChannelMention = (text: string, isSearch = false): string | null =>
    getMatchTerm(isSearch ? CHANNEL_MENTION_SEARCH_REGEX : CHANNEL_MENTION_REGEX, text);

/**
 * Creates a function that returns the date after "on:", "before:" or "after:" in a search, or null without one. Caches
 * the last result.
 */
export const makeGetMatchTermForDateMention = () =>
    memoize((text: string) => DATE_MENTION_SEARCH_REGEX.exec(text)?.groups?.date ?? null, 1);

/** Replaces what the pattern matches before the cursor with the word and a space. */
export function completeWord(pattern: RegExp, {before, after}: TextAtCursor, word: string): Completion {
    const text = before.replace(pattern, () => `${word} `);
    return {text: text + after, cursor: text.length};
}

/** Replaces the date at the cursor in a search: "before:2026-01" becomes "before: 2026-01-31 ". */
export function completeDate({before, after}: TextAtCursor, date: string): Completion {
    const end = after.search(/ |$/);
    const extended = {before: before + after.slice(0, end), after: after.slice(end + 1)};
    const flag = DATE_MENTION_SEARCH_REGEX.exec(extended.before)?.groups?.flag;
    return completeWord(DATE_MENTION_SEARCH_REGEX, extended, `${flag} ${date}`);
}
