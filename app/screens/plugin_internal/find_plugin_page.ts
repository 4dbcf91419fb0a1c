/**
 * The address of a plugin's page on the user's own server, and nothing for a link that leads elsewhere, however much it
 * looks like one. A link may name the server by the app's own scheme, or leave it out.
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
