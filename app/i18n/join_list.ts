/** Joins the items of a list with the separator of the locale. */
export const joinList = (entries: readonly string[], locale: string): string =>
    entries.join(/^(ja|zh)/.test(locale) ? '、' : ', ');
