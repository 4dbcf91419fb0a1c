/**
 * Converts a text to lower case for a comparison. The Turkish letters "İ" and "ı" become "i", because `toLowerCase` would
 * keep them apart: "istanbul" would not match "İstanbul". "é" can be stored as one character or as two.
 */
export const foldCase = (text: string): string =>
    text
        .normalize()
        .toLowerCase()
        .replace(/i\u0307|ı/g, 'i');

/** Accents, the vowel signs of Hebrew and Arabic, and the marks of `isolate`. */
const MARKS = /[\u0300-\u036f\u0591-\u05bd\u05bf-\u05c7\u064b-\u065f\u0670\u2068\u2069]/g;

/** Letters that Arabic and Persian keyboards write differently. */
const SAME_LETTERS: Readonly<Record<string, string>> = {ي: 'ی', ى: 'ی', ك: 'ک', ة: 'ه'};

/**
 * Converts a name for a search, which ignores case and accents: "muller" finds "Müller", and "احمد" finds "أحمد".
 */
export const foldName = (name: string): string =>
    foldCase(name)
        .normalize('NFD')
        .replace(MARKS, '')
        .replace(/[يىكة]/g, letter => SAME_LETTERS[letter] ?? letter);
