/** Returns a cookie of the server at the URL. Undefined if scripts can't read it, such as those of other hosts. */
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

/** Deletes the cookies that scripts can read. The server deletes the others when the user signs out. */
export async function clearCookies(): Promise<void> {
    for (const cookie of document.cookie.split('; ')) {
        const [name] = cookie.split('=', 1);
        // biome-ignore lint/suspicious/noDocumentCookie: `cookieStore` exists only on pages opened with https
        document.cookie = `${name}=; Max-Age=0; Path=/`;
    }
}
