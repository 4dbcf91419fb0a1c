import {stripTrailingSlashes} from '@/model/links';

const parse = (text: string) => (URL.canParse(text) ? new URL(text) : undefined);

/**
 * Scheme, host and path of what was typed as a server's address: with https unless plain http is to stay, and empty
 * when it can't be an address.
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

/** Whoever typed "https" is not to be connected without it. */
export const mayDoWithoutHttps = (address: string): boolean => !/^\s*https:/i.test(address);
