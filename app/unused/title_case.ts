/** Starts each word with a capital and writes the rest in lower case: "hello wORLD" becomes "Hello World". */
export const toTitleCase = (text: string): string =>
    text.replace(/[\p{L}\p{N}_]\S*/gu, word => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase());
