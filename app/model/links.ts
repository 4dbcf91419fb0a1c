/**
 * Writes the scheme, which is all text before the first colon, in lower case, as other code compares it
 * case-sensitively: `HTTPS://A.org` gives `https://A.org`.
 */
export const normalizeProtocol = (url: string): string => url.replace(/^[^:]*(?=:)/, scheme => scheme.toLowerCase());

/**
 * Writes a URL in a link's text in the standard form: `HTTPS://A.org` gives `https://a.org/`, and `WWW.a.org` gives
 * `www.a.org`.
 */
export function normalizeLinkText(text: string): string {
    const withDot = text.replace(/^www\W/i, 'www.');
    return isValidUrl(withDot) && URL.canParse(withDot) ? new URL(withDot).href : withDot;
}

const HOST = /^[^\s/?#:@]+\.[^\s/?#:@]+(?::\d+)?(?:[/?#]|$)/;

/** Adds "http://" to a link that starts with a host, as people write them: `[Plan](www.example.org/plan)`. */
export const addProtocol = (url: string): string => (HOST.test(url) ? `http://${url}` : url);

/** Removes "https://", or another scheme with "//". */
export const removeProtocol = (url = ''): string => url.replace(/^(?:\w+:)?\/\//, '');

/** Removes slashes at both ends, and all spaces. */
export const stripTrailingSlashes = (url = ''): string => url.replaceAll(' ', '').replace(/^\/+|\/+$/g, '');

/** Whether the text starts with "http://" or "https://". Does not check the rest. */
export const isValidUrl = (text = ''): boolean => /^https?:\/\//i.test(text);

/** Encodes a mail address for a "mailto:" link. Some mail programs require a plain "@". */
export const encodeMailAddress = (address: string): string => encodeURIComponent(address).replace('%40', '@');

/**
 * Returns the word before the first colon: `see http://a.org` gives `http`. The look-behind keeps the search fast in
 * long texts without a colon.
 */
export const getScheme = (url: string): string | undefined => /(?<![a-z\d+.-])[a-z\d+.-]+(?=:)/i.exec(url)?.[0];
