import {useEffect, useEffectEvent} from 'react';
import type {SignOn} from '@/actions/session/start_sign_on';
import {findSignOnError, type SignOnPages} from './find_sign_on_error';
import {SsoBrowserFlow, type SsoFlowProps} from './sso_browser_flow';

const POLL_MS = 250;

interface Props extends SsoFlowProps, SignOnPages {
    signOn: SignOn;
    setLoginError: (error: string) => void;
}

/**
 * Like `SsoBrowserFlow`, but for servers that don't redirect back to the app. Reads the pages in the window of the
 * sign-on. If one has the server's error, closes the window and shows the error.
 */
export function SsoWebViewFlow({signOn, setLoginError, loginError, onRestart, ...pages}: Props) {
    const checkPage = useEffectEvent(() => {
        const error = findSignOnError(signOn.view?.read(), pages);
        if (error) {
            signOn.stop();
            setLoginError(error);
        }
    });
    useEffect(() => {
        const timer = setInterval(() => checkPage(), POLL_MS);
        return () => clearInterval(timer);
    }, []);
    return <SsoBrowserFlow loginError={loginError} onRestart={onRestart} />;
}
