import type {WatchedPage} from '@platform/web_view';
import {parseJson} from '@/utils/json';
import {isRecord} from '@/utils/records';

export interface SignOnPages {
    serverUrl: string;
    /** The path of the page on the server where the sign-on ends. */
    completeUrlPath: string;
    ssoType: string;
}

/** Whether the page is the last one of a sign-on. */
function isLastPage(pageUrl: string, {serverUrl, completeUrlPath, ssoType}: SignOnPages): boolean {
    const {origin, pathname, search} = new URL(pageUrl);
    // SAML starts at the same path, but with a query.
    return origin + pathname === serverUrl + completeUrlPath && !(ssoType === 'SAML' && search);
}

/** Returns the server's message if the sign-on has failed. */
export function findSignOnError(page: WatchedPage | undefined, signOn: SignOnPages): string | undefined {
    const response =
        page && isLastPage(page.url, signOn)
            ? parseJson<{id?: unknown; message?: unknown; status_code?: unknown}>(page.text)
            : undefined;
    const isError = isRecord(response) && response.id && response.message && response.status_code !== 200;
    return isError ? String(response.message) : undefined;
}
