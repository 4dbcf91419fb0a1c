/**
 * Returns the URL of a plugin page, or undefined if the link leads anywhere but to a plugin of the given server. The
 * link can be a full URL, one with the scheme of the app, or a path.
 */
export function findPluginPage(link: string, serverUrl: string): string | undefined {
    if (!URL.canParse(serverUrl)) {
        return undefined;
    }
    const {origin, protocol, pathname} = new URL(serverUrl);
    const base = pathname.replace(/\/$/, '');
    const address = link.startsWith('/') ? origin + base + link : link.replace(/^(?:https?|halvane):/i, protocol);
    const page = URL.canParse(address) ? new URL(address) : undefined;
    return page?.origin === origin && page.pathname.startsWith(`${base}/plugins/`) ? page.href : undefined;
}
