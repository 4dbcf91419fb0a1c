/**
 * Converts a text to lower case for use within a sentence. In German, only the first letter changes, as nouns keep
 * their capitals.
 */
export const lowerCase = (text: string, locale: string): string =>
    locale === 'de' ? text.charAt(0).toLowerCase() + text.slice(1) : text.toLocaleLowerCase(locale);
