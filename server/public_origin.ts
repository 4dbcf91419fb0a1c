import type {IncomingHttpHeaders} from 'node:http';

const getFirst = (header: string | string[] = '') => String(header).split(',')[0]?.trim();

/**
 * Returns the origin at which a browser has opened the app, according to the request's headers. Each proxy appends to
 * them, so the first entry counts. Anybody can send these headers: use the result only to answer this request. Returns an
 * empty text for an invalid host.
 */
export function getPublicOrigin({host, ...headers}: IncomingHttpHeaders): string {
    const scheme = getFirst(headers['x-forwarded-proto']) === 'https' ? 'https' : 'http';
    const names = [getFirst(headers['x-forwarded-host']), host];
    const name = names.find(each => each && URL.canParse(`${scheme}://${each}`));
    return name ? new URL(`${scheme}://${name}`).origin : '';
}

/**
 * Whether the page that sent an "Origin" header belongs to the URL's origin. Accepts https for http as well, because
 * some proxies don't forward the scheme.
 */
export function isSameOrigin(origin: string, url: string): boolean {
    if (!URL.canParse(url)) {
        return false;
    }
    const own = new URL(url);
    if (origin.startsWith('https:')) {
        own.protocol = 'https:';
    }
    return origin === own.origin;
}
