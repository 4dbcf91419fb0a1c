/** Fits a text of the catalogs into a sentence. German keeps the capitals of nouns and of "Sie". */
export const lowerCase = (text: string, locale: string): string =>
    locale === 'de' ? text : text.toLocaleLowerCase(locale);
