import {awaitCallback, type Callback} from '@platform/callback';
import {awaitNewCookie} from '@platform/cookies';
import {TOKEN_IN_COOKIE} from '@platform/credentials';
import {useEffect, useEffectEvent, useRef} from 'react';
import {CSRF_NAME, type SignOnTokens, TOKEN_NAME} from './tokens';

interface SignOn {
    loginUrl: string;
    /**
     * Opens the page of the provider. The server can redirect to the `callbackUrl` at the end. Returns a function that
     * closes the page, if possible.
     */
    open: (callbackUrl: string) => (() => void) | undefined;
    /** Called without tokens if the redirect has none. */
    onTokens: (tokens?: SignOnTokens) => Promise<void>;
}

/**
 * Opens the page of the provider and waits until the server has created a session. The session's token comes with a
 * redirect to the app, or else stays in a cookie that the browser sends. The returned function starts again and cancels
 * the last attempt.
 */
export function useSignOn({loginUrl, open, onTokens}: SignOn): () => void {
    const stopLast = useRef<() => void>(undefined);

    const start = () => {
        stopLast.current?.();
        const finish = async (tokens?: SignOnTokens) => {
            stopWatching();
            await onTokens(tokens);
            stop();
        };
        const callback: Callback = awaitCallback(query => {
            const token = query.get(TOKEN_NAME);
            const csrf = query.get(CSRF_NAME);
            finish(token && csrf ? {token, csrf} : undefined);
        });
        const stopWatching = awaitNewCookie(loginUrl, CSRF_NAME, csrf => finish({token: TOKEN_IN_COOKIE, csrf}));
        const close = open(callback.url);
        const stop = () => {
            stopWatching();
            callback.stop();
            close?.();
        };
        stopLast.current = stop;
    };

    const startFirst = useEffectEvent(start);
    useEffect(() => {
        startFirst();
        return () => stopLast.current?.();
    }, []);
    return start;
}
