import {encodeUrlValue} from './path';

/** Parameter name to value. Undefined values are left out. */
export type Query = Record<string, string | number | boolean | undefined>;

/** Encodes the parameters, with a "?" in front. Empty if there are none. */
export function buildQueryString(parameters: Query): string {
    const pairs = Object.entries(parameters).flatMap(([name, value]) =>
        value === undefined ? [] : `${name}=${encodeUrlValue(value)}`,
    );
    return pairs.length ? `?${pairs.join('&')}` : '';
}
