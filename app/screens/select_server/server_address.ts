import {stripTrailingSlashes} from '@/model/links';

const parse = (text: string) => (URL.canParse(text) ? new URL(text) : undefined);

/**
 * Reduces a typed server address to its scheme, host and path. Replaces http by https, unless `keepHttp` is set.
 * Returns an empty text for an invalid address.
 */
export function sanitizeUrl(text: string, keepHttp = false): string {
    const compact = text.replaceAll(' ', '');
    const typed = parse(compact);
    const url = typed?.host && typed.protocol !== 'file:' ? typed : parse(`https://${stripTrailingSlashes(compact)}`);
    if (!url) {
        return '';
    }
    const scheme = url.protocol === 'http:' && !keepHttp ? 'https:' : url.protocol;
    return stripTrailingSlashes(`${scheme}//${url.host}${url.pathname}`);
}

/** Whether plain http can be tried. An address with https must not be contacted without it. */
export const allowsPlainHttp = (address: string): boolean => !/^\s*https:/i.test(address);
