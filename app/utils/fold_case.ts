/**
 * Converts a text to lower case for a comparison. The Turkish letters "İ" and "ı" become "i", because `toLowerCase` would
 * keep them apart: "istanbul" would not match "İstanbul". "é" can be stored as one character or as two.
 */
export const foldCase = (text: string): string =>
    text
        .normalize()
        .toLowerCase()
        .replace(/i\u0307|ı/g, 'i');

/**
 * The characters that a search for names ignores or replaces: accents, the vowel signs of Hebrew and Arabic, the marks of
 * `isolate`, and the letters of `SAME_LETTERS`.
 */
const VARIANTS = /[\u0300-\u036f\u0591-\u05bd\u05bf-\u05c7\u064b-\u065f\u0670\u2068\u2069ıيىكة]/g;

/** Letters that Turkish, Arabic and Persian keyboards write differently. */
const SAME_LETTERS: Readonly<Record<string, string>> = {ı: 'i', ي: 'ی', ى: 'ی', ك: 'ک', ة: 'ه'};

/**
 * Converts a name for a search, which ignores case and accents: "muller" finds "Müller", and "احمد" finds "أحمد".
 */
export const foldName = (name: string): string =>
    name
        .normalize('NFD')
        .toLowerCase()
        .replace(VARIANTS, character => SAME_LETTERS[character] ?? '');
