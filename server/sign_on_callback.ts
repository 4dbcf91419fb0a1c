import {html} from 'hono/html';
import {getContentSecurityPolicy} from './content_security_policy';

/** The page to which single sign-on returns. */
export const CALLBACK = '/callback.html';

const page = (query: string) => html`<!doctype html>
<html lang="en" data-query="${query}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Corvantis</title>
<script src="/callback.js"></script>
</html>`;

/**
 * Sends the callback page for its URL. The page removes the URL from the address bar at once, because it contains the
 * session's tokens.
 */
export async function sendCallbackPage(url: string, headers = new Headers()): Promise<Response> {
    headers.set('Content-Type', 'text/html; charset=UTF-8');
    headers.set('Content-Security-Policy', getContentSecurityPolicy());
    headers.set('Cache-Control', 'no-store');
    headers.set('Referrer-Policy', 'no-referrer');
    return new Response(String(await page(new URL(url).search)), {headers});
}

/**
 * Replaces a redirect to the callback page by the page itself, and returns other answers as they are. The redirect's
 * URL contains the session's tokens, which would otherwise stay in the browser's history.
 */
export async function replaceCallbackRedirect(answer: Response, requestUrl: string): Promise<Response> {
    const location = answer.headers.get('Location');
    const target = location && URL.canParse(location, requestUrl) ? new URL(location, requestUrl) : undefined;
    if (target?.pathname !== CALLBACK || target.host !== new URL(requestUrl).host) {
        return answer;
    }
    const headers = new Headers(answer.headers);
    for (const name of ['Location', 'Content-Encoding', 'Content-Length']) {
        headers.delete(name);
    }
    return sendCallbackPage(target.href, headers);
}
