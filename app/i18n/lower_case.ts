/** Fits a text of the catalogs into a sentence. German nouns keep their capital, so only the first word loses it. */
export const lowerCase = (text: string, locale: string): string =>
    locale === 'de' ? text.charAt(0).toLowerCase() + text.slice(1) : text.toLocaleLowerCase(locale);
