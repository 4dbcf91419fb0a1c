import {awaitCallback} from '@platform/callback';
import {awaitNewCookie} from '@platform/cookies';
import {TOKEN_IN_COOKIE} from '@platform/credentials';
import {request} from '@platform/http';
import {getCachedConfig} from '@platform/managed_config';
import {openWebView, type WebView} from '@platform/web_view';
import type {ClientConfig} from '@/model/server';
import {providers, type SsoType} from '@/model/users/sign_on_providers';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';
import {isMinimumServerVersion} from '@/utils/version';

/** The tokens of the session that a sign-on has created. */
export interface SignOnTokens {
    token: string;
    csrf: string;
}

/** The names of the cookies, and of the query parameters in a callback. */
const TOKEN_NAME = 'HVAUTHTOKEN';
const CSRF_NAME = 'HVCSRF';

/** A sign-on in a window with the pages of the provider. */
export interface SignOn {
    /** Undefined if the browser has blocked the window. */
    view?: WebView;
    /** Whether the server redirects to the app at the end. */
    hasCallback: Promise<boolean>;
    /** Resolves when the server has created a session, without tokens if the redirect has none. */
    tokens: Promise<SignOnTokens | undefined>;
    /** Closes the window and stops waiting. */
    stop: () => void;
}

const mayHaveCallback = ({Version}: ClientConfig) =>
    isMinimumServerVersion(Version, 5, 33) && getCachedConfig().inAppSessionAuth !== 'true';

/** Adds the URL to which the server shall redirect at the end of a sign-on. */
function addCallback(loginUrl: string, callbackUrl: string): string {
    const url = new URL(loginUrl);
    url.searchParams.set('redirect_to', callbackUrl);
    return url.href;
}

/** Whether the server accepts the URL with the callback. Some servers redirect only to the scheme of an app. */
async function isAccepted(url: string): Promise<boolean> {
    const answer = await request(url, {redirect: 'manual'}).catch(() => undefined);
    return !answer || answer.status < 400;
}

/**
 * Opens the page of the provider and waits until the server has created a session. The session's token comes with a
 * redirect to the app, or else stays in a cookie that the browser sends.
 *
 * Has to be called directly by a tap, because browsers block windows that open later. The window stays empty until the
 * server has said whether it redirects, unless that is known from an earlier attempt. All this happens outside of the
 * screen, because browsers slow down the app while the new window hides it.
 */
export const startSignOn =
    (ssoType: SsoType, isCallbackAccepted?: boolean): Thunk<SignOn> =>
    (_dispatch, getState) => {
        const state = getState();
        const loginUrl = state.views.selectServer.serverUrl + providers[ssoType].entryPath;
        const {promise: tokens, resolve} = Promise.withResolvers<SignOnTokens | undefined>();
        const callback = awaitCallback(query => {
            const token = query.get(TOKEN_NAME);
            const csrf = query.get(CSRF_NAME);
            resolve(token && csrf ? {token, csrf} : undefined);
        });
        const stopWatching = awaitNewCookie(loginUrl, CSRF_NAME, csrf => resolve({token: TOKEN_IN_COOKIE, csrf}));
        const callbackUrl = addCallback(loginUrl, callback.url);
        const getUrl = (hasCallback: boolean) => (hasCallback ? callbackUrl : loginUrl);

        const known = mayHaveCallback(getConfig(state)) ? isCallbackAccepted : false;
        const view = openWebView(known === undefined ? undefined : getUrl(known));
        const askServer = async () => {
            const hasCallback = await isAccepted(callbackUrl);
            view?.open(getUrl(hasCallback));
            return hasCallback;
        };
        return {
            view,
            hasCallback: known === undefined ? askServer() : Promise.resolve(known),
            tokens,
            stop() {
                stopWatching();
                callback.stop();
                view?.close();
            },
        };
    };
