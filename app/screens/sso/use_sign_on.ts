import {awaitCallback, type Callback} from '@platform/callback';
import {useEffect, useEffectEvent, useRef} from 'react';
import {CSRF, type SignOnTokens, TOKEN} from './tokens';

interface SignOn {
    loginUrl: string;
    /** Shows the provider's page. Returns the way to close it, if there is one. */
    open: (url: string) => (() => void) | undefined;
    /** The tokens are missing when the server sent the browser back without them. */
    onTokens: (tokens?: SignOnTokens) => Promise<void>;
}

/**
 * Sends the user to the provider, at once and with every call of the returned function, and waits for the server to
 * send the browser back. Only the last attempt counts.
 */
export function useSignOn({loginUrl, open, onTokens}: SignOn): () => void {
    const stopLast = useRef<() => void>(undefined);

    const start = () => {
        stopLast.current?.();
        const callback: Callback = awaitCallback(async query => {
            const token = query.get(TOKEN);
            const csrf = query.get(CSRF);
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

    const startAtOnce = useEffectEvent(start);
    useEffect(() => {
        startAtOnce();
        return () => stopLast.current?.();
    }, []);
    return start;
}
