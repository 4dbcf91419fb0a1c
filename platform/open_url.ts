/** Links with these schemes could run scripts with the user's session, or replace the app. */
const BLOCKED_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'blob:', 'file:', 'about:'];

/**
 * Opens a web page in a new window, and other URLs, such as "mailto:", in the app for their scheme. Throws if the URL
 * is invalid or has an unsafe scheme, such as "javascript:".
 */
export async function openURL(url: string): Promise<void> {
    const {href, protocol} = new URL(url);
    if (BLOCKED_SCHEMES.includes(protocol)) {
        throw new Error(`Links of the kind "${protocol}" are not opened`);
    }
    // A new window would stay open and empty if another app opens the link.
    const target = protocol === 'http:' || protocol === 'https:' ? '_blank' : '_self';
    window.open(href, target, 'noopener,noreferrer');
}
