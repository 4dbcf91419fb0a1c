/** A message without its code, in which nobody is mentioned and nothing is linked. */
const withoutCode = (message: string): string => message.replace(/(`+)[\s\S]*?\1/g, ' ');

/** The words of a text, each also without the punctuation around it and in its parts; "@sam's" holds "@sam". */
export function wordsIn(message: string): Set<string> {
    const text = withoutCode(message);
    const words = new Set<string>(text.match(/\B@[a-z0-9_.-]*[a-z0-9_]/gi));
    for (const chunk of text.split(/\s+/)) {
        const word = chunk.replace(/^[^\p{L}\p{N}@#]+|[^\p{L}\p{N}]+$/gu, '');
        const parts = word.startsWith('@') ? [word.slice(1)] : word.split(/[^\p{L}\p{N}_]+/u);
        for (const found of [chunk, word, ...parts]) {
            words.add(found);
        }
    }
    words.delete('');
    return words;
}

export const hashtagsIn = (message: string): string =>
    (withoutCode(message).match(/(?<!\S)#\p{L}[\p{L}\p{N}_.-]*[\p{L}\p{N}]/gu) ?? []).join(' ');

const allOf = (message: string, pattern: RegExp): string[] =>
    Array.from(withoutCode(message).matchAll(pattern), match => match[1] ?? '');

export const emojiNamesIn = (message: string): string[] => allOf(message, /:([a-z0-9_+-]+):/gi);

export const channelNamesIn = (message: string): string[] => allOf(message, /(?<!\S)~([a-z0-9_-]+)/g);

const PICTURE = /!\[[^\]]*\]\(([^\s)]+)[^)]*\)/g;

export const picturesIn = (message: string): string[] => allOf(message, PICTURE);

/** The link that a message is shown with; pictures in the text are shown where they stand. */
export const firstLinkIn = (message: string): string | undefined =>
    allOf(message.replace(PICTURE, ' '), /(https?:\/\/[^\s<>()]*[^\s<>().,;:!?'"*_])/gi)[0];
