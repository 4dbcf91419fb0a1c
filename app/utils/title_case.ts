/**
 * Capitalizes words that end at whitespace: "foo-BAR baz" gives "Foo-bar Baz".
 */
export const toTitleCase = (text: string): string =>
    text.replace(/\w\S*/g, word => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase());
