/** What these address is read as a page of the app's own, in its place or with its rights. */
const OWN_PAGES = ['javascript:', 'vbscript:', 'data:', 'blob:', 'file:', 'about:'];

/** Hands an address to the browser, or to the app that its scheme belongs to. Fails for a text that is no address. */
export async function openURL(url: string): Promise<void> {
    const {href, protocol} = new URL(url);
    if (OWN_PAGES.includes(protocol)) {
        throw new Error(`Links of the kind "${protocol}" are not opened`);
    }
    // A window of its own would stay behind empty when another app takes the link.
    const target = protocol === 'http:' || protocol === 'https:' ? '_blank' : '_self';
    window.open(href, target, 'noopener,noreferrer');
}
