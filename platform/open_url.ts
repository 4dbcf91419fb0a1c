/** Links with these schemes could run scripts with the user's session, or replace the app. */
const BLOCKED_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'blob:', 'file:', 'about:'];

/** Opens a URL in a new window, or in the app for its scheme. Throws if it is invalid or unsafe, such as "javascript:" URLs. */
export async function openURL(url: string): Promise<void> {
    const {href, protocol} = new URL(url);
    if (BLOCKED_SCHEMES.includes(protocol)) {
        throw new Error(`Links of the kind "${protocol}" are not opened`);
    }
    // A new window would stay open and empty if another app opens the link.
    const target = protocol === 'http:' || protocol === 'https:' ? '_blank' : '_self';
    window.open(href, target, 'noopener,noreferrer');
}
