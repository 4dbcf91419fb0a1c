/** A URL path whose values are encoded. `path` creates it, so that no value can change the route. */
export type Path = string & {readonly encoded: true};

/** Encodes a value for a URL. Replaces unpaired surrogates, for which `encodeURIComponent` throws. */
export const encode = (value: string | number | boolean) => encodeURIComponent(String(value).toWellFormed());

/**
 * Browsers resolve "." and ".." segments even if they are encoded. Encoded twice, they reach the server as an unknown
 * name, which gives a normal "not found" error.
 */
const encodeSegment = (value: string | number) =>
    value === '.' || value === '..' ? encode('%2E'.repeat(value.length)) : encode(value);

/** Builds a path from a template: path`/users/${id}` encodes the id. */
export const path = (texts: TemplateStringsArray, ...values: Array<string | number>): Path =>
    String.raw({raw: texts}, ...values.map(encodeSegment)) as Path;
