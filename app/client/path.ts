/** A route whose values are encoded, so that none of them can make it another route. */
export type Path = string & {readonly encoded: true};

/** Any text will do, also one that was cut through the middle of an emoji. */
export const encode = (value: string | number | boolean) => encodeURIComponent(String(value).toWellFormed());

/**
 * Browsers resolve "." and ".." against the route before them, encoded or not. Encoded twice they arrive as a name that
 * nothing has, and the server says so.
 */
const encodeSegment = (value: string | number) =>
    value === '.' || value === '..' ? encode('%2E'.repeat(value.length)) : encode(value);

export const path = (texts: TemplateStringsArray, ...values: Array<string | number>): Path =>
    String.raw({raw: texts}, ...values.map(encodeSegment)) as Path;
