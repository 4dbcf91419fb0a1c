/** Puts the separator of the reader's language between the entries of a list. */
export const joinList = (entries: readonly string[], locale: string): string =>
    entries.join(/^(ja|zh)/.test(locale) ? '、' : ', ');
