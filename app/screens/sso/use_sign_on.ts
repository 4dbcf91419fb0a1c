import {awaitCallback, type Callback} from '@platform/callback';
import {useEffect, useEffectEvent, useRef} from 'react';
import {CSRF_NAME, type SignOnTokens, TOKEN_NAME} from './tokens';

interface SignOn {
    loginUrl: string;
    /** Opens the page of the provider. Returns a function that closes it, if possible. */
    open: (url: string) => (() => void) | undefined;
    /** Called without tokens if the redirect has none. */
    onTokens: (tokens?: SignOnTokens) => Promise<void>;
}

/**
 * Opens the page of the provider and waits until the server redirects to the app. The returned function starts again
 * and cancels the last attempt.
 */
export function useSignOn({loginUrl, open, onTokens}: SignOn): () => void {
    const stopLast = useRef<() => void>(undefined);

    const start = () => {
        stopLast.current?.();
        const callback: Callback = awaitCallback(async query => {
            const token = query.get(TOKEN_NAME);
            const csrf = query.get(CSRF_NAME);
            await onTokens(token && csrf ? {token, csrf} : undefined);
            callback.stop();
        });
        const url = new URL(loginUrl);
        url.searchParams.set('redirect_to', callback.url);
        const close = open(url.href);
        stopLast.current = () => {
            callback.stop();
            close?.();
        };
    };

    const startFirst = useEffectEvent(start);
    useEffect(() => {
        startFirst();
        return () => stopLast.current?.();
    }, []);
    return start;
}
