/** What these address is read as a page, and its scripts would run as the app's own. */
const SCRIPT_CAPABLE = ['javascript:', 'vbscript:', 'data:', 'blob:', 'file:'];

/** Hands an address to the browser, or to the app that its scheme belongs to. Fails for a text that is no address. */
export async function openURL(url: string): Promise<void> {
    const {href, protocol} = new URL(url);
    if (SCRIPT_CAPABLE.includes(protocol)) {
        throw new Error(`Links of the kind "${protocol}" are not opened`);
    }
    // A window of its own would stay behind empty when another app takes the link.
    const target = protocol === 'http:' || protocol === 'https:' ? '_blank' : '_self';
    window.open(href, target, 'noopener,noreferrer');
}
