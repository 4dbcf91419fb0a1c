import {html} from 'hono/html';
import {pagePolicy} from './page_policy';

/** The page by which single sign-on comes back to the app. */
const CALLBACK = '/callback.html';

const page = (query: string) => html`<!doctype html>
<html lang="en" data-query="${query}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Corvantis</title>
<script src="/callback.js"></script>
</html>`;

/**
 * A chat server ends a sign-on by sending the browser to the app with the session in the address, where the browser's
 * history would keep it. The page that the browser is being sent to is therefore the answer itself, and brings the
 * session along.
 */
export async function handBackToApp(answer: Response, asked: string): Promise<Response> {
    const location = answer.headers.get('Location');
    const target = location && URL.canParse(location, asked) ? new URL(location, asked) : undefined;
    if (target?.pathname !== CALLBACK || target.host !== new URL(asked).host) {
        return answer;
    }
    const headers = new Headers(answer.headers);
    headers.delete('Location');
    headers.delete('Content-Length');
    headers.set('Content-Type', 'text/html; charset=UTF-8');
    headers.set('Content-Security-Policy', pagePolicy());
    return new Response(String(await page(target.search)), {headers});
}
