import type {WatchedPage} from '@platform/web_view';
import {parseJson} from '@/utils/json';
import {isRecord} from '@/utils/records';
import {CSRF, type SignOnTokens, TOKEN} from './tokens';

export interface SignOn {
    serverUrl: string;
    completeUrlPath: string;
    ssoType: string;
}

/** The server's address, when the page is the one with which the server ends a sign-on. */
function completedAt(pageUrl: string, {serverUrl, completeUrlPath, ssoType}: SignOn): string | undefined {
    const {origin, pathname, search} = new URL(pageUrl);
    const base = new URL(serverUrl).pathname.replace(/\/+$/, '');
    // A sign-on with SAML begins at the same path, and with a query.
    const isDone = pathname === base + completeUrlPath && !(ssoType === 'SAML' && search);
    return isDone ? origin + base : undefined;
}

function refusalIn(text: string): string | undefined {
    const answer = parseJson<{id?: unknown; message?: unknown; status_code?: unknown}>(text);
    const isRefusal = isRecord(answer) && answer.id && answer.message && answer.status_code !== 200;
    return isRefusal ? String(answer.message) : undefined;
}

type Outcome = {tokens: SignOnTokens; refusal?: undefined} | {tokens?: undefined; refusal: string};

/** How the sign-on went, once the page tells. The refusal is empty when the browser keeps the session from the app. */
export async function checkPage(
    page: WatchedPage | undefined,
    signOn: SignOn,
    getCookie: (url: string, name: string) => Promise<string | undefined>,
): Promise<Outcome | undefined> {
    const url = page && completedAt(page.url, signOn);
    if (!url) {
        return undefined;
    }
    const refusal = refusalIn(page.text);
    if (refusal) {
        return {refusal};
    }
    const [token, csrf] = await Promise.all([getCookie(url, TOKEN), getCookie(url, CSRF)]);
    if (token) {
        return {tokens: {token, csrf: csrf ?? '', url}};
    }
    return csrf ? {refusal: ''} : undefined;
}
