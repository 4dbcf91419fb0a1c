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

const POLL_MS = 250;
/** Leaves a redirect that comes with the cookie the time to reach the app. */
const NEW_COOKIE_DELAY_MS = 1000;

/**
 * Calls back once, a second after a cookie of the server at the URL has got a new value. Returns a function that stops
 * this.
 */
export function awaitNewCookie(url: string, name: string, onChange: (value: string) => void): () => void {
    const before = getCookie(url, name);
    let timer = setInterval(async () => {
        const value = await getCookie(url, name);
        if (value && value !== (await before)) {
            clearInterval(timer);
            timer = setTimeout(onChange, NEW_COOKIE_DELAY_MS, value);
        }
    }, POLL_MS);
    return () => clearInterval(timer);
}

/** Deletes the cookies that scripts can read. The server deletes the others when the user signs out. */
export async function clearCookies(): Promise<void> {
    for (const cookie of document.cookie.split('; ')) {
        const [name] = cookie.split('=', 1);
        // biome-ignore lint/suspicious/noDocumentCookie: `cookieStore` exists only on pages opened with https
        document.cookie = `${name}=; Max-Age=0; Path=/`;
    }
}
