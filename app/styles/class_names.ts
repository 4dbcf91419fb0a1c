/** Joins class names and skips those that are false or empty. */
export const concatStyles = (...names: Array<string | false | null | undefined>): string =>
    names.filter(Boolean).join(' ');
