/*
 * A message can be any text, and is read often. So each pattern below has to be linear: it may not read the same part of
 * a message again from many starting points.
 */

/**
 * Removes the code from a message, because it contains no mentions and links. Code ends at the next backticks of the
 * same number as at its beginning.
 */
function removeCode(message: string): string {
    const backticks: string[] = message.match(/`+/g) ?? [];
    // Splitting at a group, which returns both in one list, takes several times as long.
    const [first = '', ...others] = message.split(/`+/);
    const lastIndexes = new Map(backticks.map(({length}, index) => [length, index]));
    let text = first;
    for (let index = 0; index < backticks.length; index++) {
        const delimiter = backticks[index] ?? '';
        if (lastIndexes.get(delimiter.length) === index) {
            text += delimiter;
        } else {
            index = backticks.indexOf(delimiter, index + 1);
            text += ' ';
        }
        text += others[index];
    }
    return text;
}

let last = {message: '', text: ''};

/** Returns the message without its code. Keeps the last result, because several functions read the same message. */
function withoutCode(message: string): string {
    if (message !== last.message) {
        last = {message, text: removeCode(message)};
    }
    return last.text;
}

/** Scripts without spaces between words. Korean has spaces, but none before the endings of words. */
const UNSPACED_SCRIPTS = ['Han', 'Hiragana', 'Katakana', 'Hangul', 'Thai', 'Lao', 'Khmer', 'Myanmar']
    .map(name => `\\p{Script=${name}}`)
    .join('');
const UNSPACED_LETTER = new RegExp(`[${UNSPACED_SCRIPTS}]`, 'u');

/** Whether a term has to be searched for inside of words, too. */
export const isUnspaced = (term: string): boolean => UNSPACED_LETTER.test(term);

/** Separates words. "maya's" and "mayaさん" contain the word "maya". */
const SEPARATORS = new RegExp(`(?:[^\\p{L}\\p{M}\\p{N}_]|[${UNSPACED_SCRIPTS}])+`, 'u');

/**
 * Returns the words of a text in every form that can be searched for or mentioned: "(well-known)" gives "(well-known)",
 * "well-known", "well" and "known", and "@sam's" gives "@sam", too.
 */
export function splitWords(text: string): Set<string> {
    const words = new Set<string>(text.match(/\B@[a-z0-9_.-]*[a-z0-9_]/gi));
    for (const chunk of text.split(/\s+/)) {
        const [word = ''] = /[\p{L}\p{N}@#](?:.*[\p{L}\p{M}\p{N}])?/u.exec(chunk) ?? [];
        const parts = word.startsWith('@') ? [word.slice(1)] : word.split(SEPARATORS);
        for (const found of [chunk, word, ...parts]) {
            words.add(found);
        }
    }
    words.delete('');
    return words;
}

/* The functions below ignore the code in a message. */

/** Returns the words that can mention somebody. */
export const findWords = (message: string): Set<string> => splitWords(withoutCode(message));

/** Returns the hashtags of a message in one text, with spaces between them. */
export const findHashtags = (message: string): string =>
    (withoutCode(message).match(/(?<!\S)#\p{L}[\p{L}\p{M}\p{N}_.-]*[\p{L}\p{M}\p{N}]/gu) ?? []).join(' ');

const findAll = (message: string, pattern: RegExp): string[] =>
    Array.from(withoutCode(message).matchAll(pattern), match => match[1] ?? '');

/** Returns the names between colons, also those that no emoji has, such as "30" in "10:30:45". */
export const findEmojiNames = (message: string): string[] => findAll(message, /:([a-z0-9_+-]+):/gi);

/** Returns the names of the channels that a message links to, such as "off-topic" for "~off-topic". */
export const findChannelNames = (message: string): string[] => findAll(message, /(?<![\w~/])~([a-z0-9_-]+)/g);

/** Matches a picture in markdown. No part can contain the beginning of another picture. */
const PICTURE = /!\[[^[\]]*\]\(([^\s()]+)(?:\s[^()]*)?\)/g;

/** Returns the URLs of the pictures that a message embeds with markdown. */
export const findPictureUrls = (message: string): string[] => findAll(message, PICTURE);

/** Returns the link that gets a preview below the message. Pictures in the text are shown there, and don't count. */
export const findFirstLink = (message: string): string | undefined =>
    findAll(message.replace(PICTURE, ' '), /(https?:\/\/[^\s<>()"]*[^\s<>().,;:!?'"*_~\\])/gi)[0];
