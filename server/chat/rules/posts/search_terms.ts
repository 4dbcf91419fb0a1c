import {foldCase} from '@/utils/fold_case';
import {isUnspaced} from './message_text';

const LETTER = /[\p{L}\p{M}\p{N}]/u;
const INNER_PUNCTUATION = /[\p{L}\p{M}\p{N}][^\p{L}\p{M}\p{N}]+[\p{L}\p{M}\p{N}]/u;

/** Whether a message contains a text with no letter before it and, unless it is only a word's beginning, none after. */
function containsWhole(message: string, text: string, isBeginning: boolean): boolean {
    const hasLetter = (index: number) => LETTER.test(message.charAt(index)) && !isUnspaced(message.charAt(index));
    for (let start = message.indexOf(text); start >= 0; start = message.indexOf(text, start + 1)) {
        if (!hasLetter(start - 1) && (isBeginning || !hasLetter(start + text.length))) {
            return true;
        }
    }
    return false;
}

/** Returns the parts of a message that match a term: a word, a phrase in quotes, or all words that begin like "term*". */
export function findMatches(term: string, message: string, words: ReadonlySet<string>): string[] {
    if (term.startsWith('"')) {
        // The second quotation mark may be missing.
        const phrase = term.replace(/^"|"$/g, '');
        return phrase && containsWhole(message, phrase, false) ? [phrase] : [];
    }
    if (isUnspaced(term)) {
        return message.includes(term) ? [term] : [];
    }
    const isBeginning = term.endsWith('*');
    const text = isBeginning ? term.slice(0, -1) : term;
    // Also finds "nginx.conf" in a path. But "@ada.k" and "@ada.k-lee" are different people.
    if (INNER_PUNCTUATION.test(text) && !text.startsWith('@')) {
        return containsWhole(message, text, isBeginning) ? [text] : [];
    }
    if (isBeginning) {
        return [...words].filter(word => word.startsWith(text));
    }
    return words.has(term) ? [term] : [];
}

/** Whether a message contains the text of a term. It can be a part of a word, so the term may still not match. */
export const containsTerm = (term: string, message: string): boolean => message.includes(term.replace(/^"|["*]$/g, ''));

/** Phones type curly quotation marks and apostrophes, other keyboards straight ones. */
export const normalize = (text: string): string => foldCase(text).replace(/[‘’]/g, "'").replace(/[“”„]/g, '"');
