/** Joins class names, without those that do not apply. */
export const concatStyles = (...names: Array<string | false | null | undefined>): string =>
    names.filter(Boolean).join(' ');
