import {Files} from '@/model/files/constants';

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

const IMAGE_ENDING = new RegExp(`[.=](?:${Files.IMAGE_TYPES.join('|')})$`);

/** Whether a link ends with the lower-case ending of an image format, before any "?". */
export const isImageLink = (link: string): boolean => IMAGE_ENDING.test(link.replace(/\?.*/s, ''));

const YOUTUBE_VIDEO =
    /https?:\/\/(?:www\.|m\.)?(?:youtube\.com\/(?:v\/|embed\/|watch(?:\/|.*v=)|user\/[^/]+\/u\/\d\/)|youtu\.be\/)/;

/** Whether the link leads to a video on YouTube, and not to another page there. */
export const isYoutubeLink = (link: string): boolean => YOUTUBE_VIDEO.test(link);

const YOUTUBE_IDS = [
    /youtube\.com\/watch\?\S*\bv=([\w-]{6,11})/,
    /youtube\.com\/embed\/([\w-]{6,11})/,
    /youtu\.be\/([\w-]{6,11})/,
];

/** Returns the id of a linked YouTube video. Empty for other links, and for rare forms such as `youtube.com/v/…`. */
export const getYouTubeVideoId = (link: string): string =>
    YOUTUBE_IDS.map(pattern => pattern.exec(link)?.[1]).find(Boolean) ?? '';

const VIDEO_START = /[?&\\](?:t|start|time_continue)=(?:(\d+)h)?(?:(\d+)m)?(\d+)s?/;

/** Returns the start time of a linked video in seconds: `?t=1m30s` gives 90. 0 if the link has none. */
export function getVideoStart(link: string): number {
    const [hours = 0, minutes = 0, seconds = 0] = (VIDEO_START.exec(link) ?? [])
        .slice(1)
        .map(part => Number(part ?? 0));
    return 3600 * hours + 60 * minutes + seconds;
}
