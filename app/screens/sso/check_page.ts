import type {WatchedPage} from '@platform/web_view';
import {parseJson} from '@/utils/json';
import {isRecord} from '@/utils/records';
import {CSRF_NAME, type SignOnTokens, TOKEN_NAME} from './tokens';

export interface SignOn {
    serverUrl: string;
    /** The path of the page on the server where the sign-on ends. */
    completeUrlPath: string;
    ssoType: string;
}

/** Returns the address of the server if the page is the last one of a sign-on. */
function getCompletedServerUrl(pageUrl: string, {serverUrl, completeUrlPath, ssoType}: SignOn): string | undefined {
    const {origin, pathname, search} = new URL(pageUrl);
    const base = new URL(serverUrl).pathname.replace(/\/+$/, '');
    // SAML starts at the same path, but with a query.
    const isDone = pathname === base + completeUrlPath && !(ssoType === 'SAML' && search);
    return isDone ? origin + base : undefined;
}

function parseErrorMessage(text: string): string | undefined {
    const response = parseJson<{id?: unknown; message?: unknown; status_code?: unknown}>(text);
    const isError = isRecord(response) && response.id && response.message && response.status_code !== 200;
    return isError ? String(response.message) : undefined;
}

type Result = {tokens: SignOnTokens; error?: undefined} | {tokens?: undefined; error: string};

/**
 * Returns the result of the sign-on, or undefined until it has ended. The error is empty if the browser hides the
 * session cookie from the app.
 */
export async function checkPage(
    page: WatchedPage | undefined,
    signOn: SignOn,
    getCookie: (url: string, name: string) => Promise<string | undefined>,
): Promise<Result | undefined> {
    const url = page && getCompletedServerUrl(page.url, signOn);
    if (!url) {
        return undefined;
    }
    const error = parseErrorMessage(page.text);
    if (error) {
        return {error};
    }
    const [token, csrf] = await Promise.all([getCookie(url, TOKEN_NAME), getCookie(url, CSRF_NAME)]);
    if (token) {
        return {tokens: {token, csrf: csrf ?? '', url}};
    }
    return csrf ? {error: ''} : undefined;
}
