/** A cookie that the server at the address set. A page is shown only those of its own host. */
export async function getCookie(url: string, name: string): Promise<string | undefined> {
    if (new URL(url).hostname !== globalThis.location?.hostname) {
        return undefined;
    }
    const start = `${name}=`;
    return document.cookie
        .split('; ')
        .find(cookie => cookie.startsWith(start))
        ?.slice(start.length);
}

/** Those that the server keeps to itself go with its answer to the sign-out. */
export async function clearCookies(): Promise<void> {
    for (const cookie of document.cookie.split('; ')) {
        const [name] = cookie.split('=', 1);
        // biome-ignore lint/suspicious/noDocumentCookie: the newer way is closed to pages without a secure address
        document.cookie = `${name}=; Max-Age=0; Path=/`;
    }
}
