import {awaitCallback} from '@platform/callback';
import {request} from '@platform/http';
import {emptyFunction} from '@/utils/empty_function';

/** Adds the URL to which the server shall redirect at the end of a sign-on. */
export function addCallback(loginUrl: string, callbackUrl: string): string {
    const url = new URL(loginUrl);
    url.searchParams.set('redirect_to', callbackUrl);
    return url.href;
}

/** Whether the server redirects to a page at the end of a sign-on. Some servers accept only the scheme of an app. */
export async function supportsCallback(loginUrl: string): Promise<boolean> {
    const callback = awaitCallback(emptyFunction);
    callback.stop();
    const answer = await request(addCallback(loginUrl, callback.url), {redirect: 'manual'}).catch(() => undefined);
    return !answer || answer.status < 400;
}
