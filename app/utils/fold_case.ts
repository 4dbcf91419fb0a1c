/**
 * Converts a text to lower case for a search. The Turkish letters "İ" and "ı" become "i", because `toLowerCase` would
 * keep them apart: "istanbul" would not find "İstanbul". "é" can be stored as one character or as two.
 */
export const foldCase = (text: string): string =>
    text
        .normalize()
        .toLowerCase()
        .replace(/i\u0307|ı/g, 'i');
