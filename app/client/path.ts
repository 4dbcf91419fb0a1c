/** A URL path whose values are encoded, so that no value can change the route. Created by `path`. */
export type EncodedPath = string & {readonly encoded: true};

/** Encodes a value for a URL. Replaces unpaired surrogates, for which `encodeURIComponent` throws. */
export const encodeUrlValue = (value: string | number | boolean) => encodeURIComponent(String(value).toWellFormed());

/**
 * Browsers resolve "." and ".." segments even if they are encoded. Encoded twice, they reach the server as an unknown
 * name, which gives a normal "not found" error.
 */
const encodeSegment = (value: string | number) =>
    value === '.' || value === '..' ? encodeUrlValue('%2E'.repeat(value.length)) : encodeUrlValue(value);

/** Builds a path from a template: path`/users/${id}` encodes the id. */
export const path = (texts: TemplateStringsArray, ...values: Array<string | number>): EncodedPath =>
    String.raw({raw: texts}, ...values.map(encodeSegment)) as EncodedPath;
