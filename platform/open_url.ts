import {openWebView} from './web_view';

/** Links with these schemes could run scripts with the user's session, or replace the app. */
const BLOCKED_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'blob:', 'file:', 'about:'];

/** Whether a URL has an unsafe scheme, such as "javascript:". */
export const isUnsafeURL = (url: string): boolean =>
    URL.canParse(url) && BLOCKED_SCHEMES.includes(new URL(url).protocol);

/**
 * Opens a web page in a new window, and other URLs, such as "mailto:", in the app for their scheme. Throws if the URL
 * is invalid or unsafe.
 *
 * Browsers block windows that open too long after the user's tap. Use `afterRequest` then: it resolves to false if the
 * browser has blocked the page, which can't be seen otherwise.
 */
export async function openURL(url: string, {afterRequest = false} = {}): Promise<boolean> {
    const {href, protocol} = new URL(url);
    if (isUnsafeURL(url)) {
        throw new Error(`Links of the kind "${protocol}" are not opened`);
    }
    const isPage = protocol === 'http:' || protocol === 'https:';
    if (isPage && afterRequest) {
        const view = openWebView();
        view?.open(href);
        return view !== undefined;
    }
    // A new window would stay open and empty if another app opens the link.
    window.open(href, isPage ? '_blank' : '_self', 'noopener,noreferrer');
    return true;
}
